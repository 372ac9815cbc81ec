#pragma once

#include <string>

#include "game/Prelude.h"

namespace game {

struct RedeemCodeData;

class RedeemCodeUploadManager : public Component {
public:
    // Writes a gift's record at that path of the online database, without waiting for it.
    static void UploadCode(const std::string& path, const RedeemCodeData& data);
};

}  // namespace game
