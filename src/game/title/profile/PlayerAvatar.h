#pragma once

#include "game/combat/enemies/Enemy.h"
#include "game/combat/units/Hero.h"

namespace game {

// Turns the number of a player's avatar into its picture.
class PlayerAvatar {
public:
    enum class AvatarType { None, Hero, Custom, Event, Enemy };
    using Callback = std::function<void(const std::shared_ptr<Picture>& picture, AvatarType type)>;

    static constexpr int PHOTO_INDEX = -1;  // heroes are their IDs, 0 stands for the first
    static constexpr int FIRST_EVENT_INDEX = 100;
    static constexpr std::array SPECIAL_AVATAR_ADDRESSABLE_KEYS{"TestIcon"};  // of the events' avatars
    static constexpr std::array AVATAR_INDEXES{1, 2, 4, 5, 6, 7, 8};          // that the profile offers

    static inline std::unordered_map<std::string, std::string> cachedUserIcons;  // photos' files by user

    static AvatarType GetAvatarTypeByIndex(int index);

    // At once or later; never for a photo that can't be downloaded.
    static void LoadPlayerAvatar(int index, const std::string& userID, Callback cb);

    // The image is hidden until the picture is there. Of several requests for one image the latest counts.
    static void AvatarImageHandle(int index, const std::string& userID, const Ref<Image>& IconImage, const Ref<Rect>& IconRect);

    // The player has a new one: it goes to his entries on the leaderboards, and to the title's bar.
    static void ShowEverywhere();

    // None for what is no JPEG, or larger than any photo that the game takes.
    static std::shared_ptr<Picture> BytesToSprite(const std::string& bytes);
};

}  // namespace game
