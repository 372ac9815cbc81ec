// The developers' tools that others ask for, until they are built.
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/tools/RedeemCodeUploadManager.h"
#include "services/Services.h"

namespace game {

void RedeemCodeUploadManager::UploadCode(const std::string& path, const RedeemCodeData& data) {
    Value record;
    Fields::Writer(record).Write(data);
    services::Get().database->Write(path, std::move(record));
}

}  // namespace game
