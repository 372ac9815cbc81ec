#pragma once

#include <functional>
#include <memory>

#include "game/data/rewards/RewardKinds.h"

namespace game {

class RewardNews;

// A reward of any kind. What the values mean depends on the kind.
struct BundleContent {
    enum class ContentType {
        Coin,  // firstValue: the amount, as for all currencies and items below
        Gem,
        Hero,       // ID
        Minion,     // ID; always one card
        Equipment,  // definition ID, rarity, number of items
        EnhancementStone,
        Ruby,              // equipment tokens
        Amethyst,          // minion tokens
        SpecificPoolDraw,  // pool, number of draws; pool -100 and -101: the current pick-ups
        Message,           // only shown
        Pose,              // pose, hero; hero 100 and above: the pose for everybody
        MinionUpgradeItem,
        EpicMinionUpgradeItem,
        Emerald,
    };

    ContentType contentType = ContentType::Coin;
    int firstValue = 0;
    int secondValue = 0;
    int thirdValue = 1;
    bool getNew = false;  // the last Apply gave something that the player never had

    BundleContent() = default;
    BundleContent(ContentType type, int first, int second = 0) : contentType(type), firstValue(first), secondValue(second) {}

    bool HasDetail() const;  // minions and items have a card; looks and all else have none
    void ShowDetail() const;

    bool CanBeGiven() const;  // false: an operator has mistyped it, or means a later version
    // Gives it to the player. What is new is shown at once, or kept back as news: of a login event, until its own pop-up has gone.
    void Apply(const std::shared_ptr<RewardNews>& loginEvent);
    void Apply(bool displayNewLater, bool drawImmediately);
    // Draws that were given while the shop couldn't make them come among the title's pop-ups.
    static void OfferOwedDraws();

    void Describe(Fields& f);

private:
    void ApplyHero(bool displayNewLater);
    void ApplyMinion(bool displayNewLater);
    void ApplyEquipment(bool displayNewLater);
    void ApplySkin();
    void GiveTokens(int& tokens);
    void ApplyDraw(bool displayNewLater, bool drawImmediately);
    void ApplyPose();
    void Present(bool later, std::function<void()> show);

    std::shared_ptr<RewardNews> _loginEvent;
};

}  // namespace game
