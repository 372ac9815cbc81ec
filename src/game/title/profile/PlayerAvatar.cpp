#include "game/title/profile/PlayerAvatar.h"

#include <deque>

#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

PlayerAvatar::AvatarType PlayerAvatar::GetAvatarTypeByIndex(int index) {
    constexpr int FIRST_ENEMY_INDEX = 10'000;
    if (index == PHOTO_INDEX) return AvatarType::Custom;
    if (index >= 0 && index < PartyManager::instance->heroDatabase->datas.Size()) return AvatarType::Hero;
    if (index >= FIRST_EVENT_INDEX && index - FIRST_EVENT_INDEX < std::ssize(SPECIAL_AVATAR_ADDRESSABLE_KEYS)) return AvatarType::Event;
    return index >= FIRST_ENEMY_INDEX ? AvatarType::Enemy : AvatarType::None;
}

// A list shows a hundred photos, whose files arrive together: each frame has time to read one of them.
static std::deque<std::function<void()>> unread;
static const FrameHook readOne(Stage::Answers, 1, [] {
    if (unread.empty()) return;
    const std::function<void()> read = std::move(unread.front());
    unread.pop_front();
    World::Try("a photo", read);
});
static const FrameHook forgetPhotos(Stage::Shutdown, 0, [] { unread.clear(); });

static void LoadPhoto(const std::string& userID, PlayerAvatar::Callback cb) {
    constexpr int MOST_BYTES = 65'536;
    using Type = PlayerAvatar::AvatarType;
    const auto read = [userID, cb] { cb(PlayerAvatar::BytesToSprite(PlayerAvatar::cachedUserIcons[userID]), Type::Custom); };
    if (PlayerAvatar::cachedUserIcons.contains(userID)) return userID == FirebaseLoginManager::userID ? read() : unread.push_back(read);
    FirebaseUtility::LoadImageFromStorage("UserIcons/" + userID + ".jpg", MOST_BYTES, [userID, cb, read](const std::string& bytes) {
        if (bytes.empty()) return cb(nullptr, Type::None);
        PlayerAvatar::cachedUserIcons[userID] = bytes;
        unread.push_back(read);
    });
}

void PlayerAvatar::LoadPlayerAvatar(int index, const std::string& userID, Callback cb) {
    const AvatarType type = GetAvatarTypeByIndex(index);
    const auto& heroes = PartyManager::instance->heroDatabase->datas;
    if (type == AvatarType::Custom) LoadPhoto(userID, std::move(cb));
    else if (type == AvatarType::Event) cb(Picture::Named(SPECIAL_AVATAR_ADDRESSABLE_KEYS[index - FIRST_EVENT_INDEX]), type);
    else if (type == AvatarType::Hero && heroes.Has(std::max(index, 1)))
        cb(Picture::Named("Icon_" + heroes[std::max(index, 1)]->Name), type);
    else cb(nullptr, AvatarType::None);
}

void PlayerAvatar::AvatarImageHandle(int index, const std::string& userID, const Ref<Image>& IconImage, const Ref<Rect>& IconRect) {
    static std::unordered_map<std::uint64_t, int> awaited;  // the latest request, by image
    static int requests = 0;
    const int request = awaited[IconImage.Number()] = ++requests;
    IconImage->object->SetActive(false);
    LoadPlayerAvatar(index, userID, [=](const std::shared_ptr<Picture>& picture, AvatarType type) {
        const auto latest = awaited.find(IconImage.Number());
        if (latest == awaited.end() || latest->second != request) return;
        awaited.erase(latest);
        if (!IconImage) return;
        IconImage->picture = picture;
        IconImage->object->SetActive(true);
        const bool isHero = type == AvatarType::Hero;  // whose face fills the frame
        IconRect->object->SetLocalScale(isHero ? glm::vec3(1.5f, 1.5f, 1) : glm::vec3(1));
        IconRect->SetPosition({0, isHero ? -0.1f * IconRect->Size().y : 5});
    });
}

void PlayerAvatar::ShowEverywhere() {
    const int avatar = Save().pl_iconIndex;
    for (const std::string& event : IAPManager::instance->RankingEventKeys) {
        if (RankingEventManager::myScoreData) RankingEventManager::myScoreData->avaterIndex = avatar;
        for (int hero = 0; hero < PartyManager::instance->heroDatabase->datas.Size(); ++hero)
            RankingEventManager::UpdateAvatorIndex(event, avatar, hero);
    }
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->SetUpPlayerAvatar();
}

std::shared_ptr<Picture> PlayerAvatar::BytesToSprite(const std::string& bytes) {
    constexpr int LARGEST_SIDE = 256;  // pixels; other players' files are not trusted, and a few bytes of other forms become many pixels
    const bool isJpeg = bytes.starts_with("\xff\xd8");
    return isJpeg ? Picture::FromFile(bytes, LARGEST_SIDE) : nullptr;
}

}  // namespace game
