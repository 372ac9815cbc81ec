#pragma once

#include <string>
#include <string_view>

#include "game/Prelude.h"

namespace game {

// Video files that were downloaded, in the data folder.
class DBLocal : public Component {
public:
    static Ref<DBLocal> Instance();  // made at the first use

    // Only plain file names are accepted; others count as missing.
    std::string GetVideo(const std::string& fileName, const std::string& folder) const;  // whole path; empty: no such file
    void SaveVideoByte(const std::string& fileName, std::string_view bytes, const std::string& folder);
    void DeleteVideo(const std::string& fileName, const std::string& folder);

    void OnCreate() override;

private:
    static inline Ref<DBLocal> _instance;
};

}  // namespace game
