// The banners of pick-ups. The device keeps a few of each kind in numbered slots; a preference tells which one a slot holds.
#include "game/progression/draws/LuckyDrawData.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

namespace {
constexpr int BANNER_SLOTS = 4;
constexpr std::int64_t MOST_BANNER_BYTES = 1'048'576;
constexpr int LIMITED_BANNERS = 1000;  // added to the item's ID

struct BannerSlot {
    std::string preference, file;
};

BannerSlot SlotOf(LuckyDrawPool::Type type, int slot) {
    const std::string number = slot > 0 ? ToText(slot) : "";
    if (type == LuckyDrawPool::Type::Minion) return {"PickUpMinion" + number, "/mi" + number + ".dat"};
    return {"PickUpEquipment" + number, "/eq" + number + ".dat"};
}
}  // namespace

int LuckyDrawData::BannerNumber() const { return PoolType == LuckyDrawPool::Type::Minion ? ID : EquipmentBGID; }

void LuckyDrawData::LoadImageData(std::function<void()> cb) {
    if (PoolType == LuckyDrawPool::Type::Minion) return SetUpImageFromStorage(std::move(cb));
    if (PoolType != LuckyDrawPool::Type::Equipment) return;
    const std::string key = "EQIcon_" + ToText(ID);
    Log::Info("pickupdata load image data: " + key);
    if (!Picture::Exists(key)) return SetUpImageFromStorage(std::move(cb));  // an item of a later version
    Content::Load<Picture>(key, nullptr, [self = shared_from_this(), cb = std::move(cb)](ContentHandle icon) {
        self->previewImage = icon.Get<Picture>();
        icon.Release();
        self->SetUpImageFromStorage(cb);
    });
}

void LuckyDrawData::SetUpImageFromStorage(std::function<void()> cb) {
    const bool isMinion = PoolType == LuckyDrawPool::Type::Minion;
    if (!isMinion && EventLimit) EquipmentBGID = ID + LIMITED_BANNERS;
    for (int number = 0; number < BANNER_SLOTS; ++number) {
        const BannerSlot slot = SlotOf(PoolType, number);
        const bool holdsIt = NewPlayerPrefs::HasKey(slot.preference) && NewPlayerPrefs::GetInt(slot.preference) == BannerNumber();
        if (holdsIt && LoadLocalImage(slot.file)) return cb();
    }
    const std::string path =
        Format(isMinion ? "MinionPickUpImage/MPickUp_{0}.png" : "EquipmentPickUpImage/EquipBG_{0}.png", BannerNumber());
    FirebaseUtility::LoadImageFromStorage(path, MOST_BANNER_BYTES, [self = shared_from_this(), path, cb](const std::string& bytes) {
        if (!self->LoadImage(bytes)) return Log::Error(path + " is no picture");
        self->KeepBanner(bytes);
        cb();
    });
}

void LuckyDrawData::KeepBanner(const std::string& bytes) const {
    const Ref<ShopViewController> shop = ShopViewController::instance;
    const BannerSlot slot = SlotOf(PoolType, shop ? shop->pickUpPoolLoadedImageCount.Get(PoolType) : 0);
    try {
        Files::Write(Files::DataFolder() + slot.file, bytes);
    } catch (const std::exception& error) {
        return Log::Error(std::string("A banner can't be kept: ") + error.what());
    }
    NewPlayerPrefs::SetInt(slot.preference, BannerNumber());
    PlayerSaveDataManager::instance->SaveData();
}

bool LuckyDrawData::LoadLocalImage(const std::string& subPath) {
    try {
        return LoadImage(Files::Read(Files::DataFolder() + subPath));
    } catch (const std::exception&) {
        return false;  // it is downloaded again
    }
}

bool LuckyDrawData::LoadImage(const std::string& bytes) {
    const std::shared_ptr<Picture> banner = Picture::FromFile(bytes);
    if (banner) previewInfoImage = banner;
    return banner != nullptr;
}

}  // namespace game
