#include "game/events/records/RankingEventRewardScriptableObject.h"

#include "engine/content/Content.h"
#include "game/data/rewards/BundleContent.h"

namespace game {

namespace {
template <class T> std::shared_ptr<RankingEventRewardScriptableObject> ReadPass(const ContentSource& source) {
    auto table = std::make_shared<T>();
    ReadContent(source, [&](Fields& fields) { fields.Read(*table); });
    return table;
}

const ContentType<RankingEventRewardScriptableObject> passTables("passes", [](const ContentSource& source) {
    return source.value.Find("Passes") ? ReadPass<RaidBossRewardScriptableObject>(source)
                                       : ReadPass<MiniGameRewardScriptableObject>(source);
});

// Adds a reward to the total of its like, which it begins when it is the first.
void AddToTotals(std::vector<BundleContent>& totals, const BundleContent& reward) {
    using Type = BundleContent::ContentType;
    const bool isMinion = reward.contentType == Type::Minion, isItem = reward.contentType == Type::Equipment;
    const auto isSameThing = [&](const BundleContent& total) {
        return total.contentType == reward.contentType && (!(isMinion || isItem) || total.firstValue == reward.firstValue);
    };
    int BundleContent::* const count = isMinion ? &BundleContent::secondValue
                                       : isItem ? &BundleContent::thirdValue
                                                : &BundleContent::firstValue;
    auto total = std::ranges::find_if(
        totals, [&](const BundleContent& like) { return isSameThing(like) && (!isItem || like.secondValue == reward.secondValue); });
    if (total == totals.end()) {
        const auto last = std::find_if(totals.rbegin(), totals.rend(), isSameThing);  // an item's rarities stand together
        total = totals.insert(last == totals.rend() ? totals.end() : last.base(), reward);
        (*total).*count = 0;
    }
    (*total).*count += isMinion ? 1 : isItem ? std::max(reward.thirdValue, 1) : reward.firstValue;
}
}  // namespace

std::vector<BundleContent> TotalsOf(const std::vector<std::shared_ptr<BundleContent>>& rewards) {
    std::vector<BundleContent> totals;
    for (const std::shared_ptr<BundleContent>& reward : rewards)
        if (reward) AddToTotals(totals, *reward);
    return totals;
}

std::vector<BundleContent> RaidBossBattlePassScriptableObject::GetSortedTotalReward() const {
    using enum BundleContent::ContentType;
    constexpr std::array ORDER{
        MinionUpgradeItem, EpicMinionUpgradeItem, Gem, Equipment, Minion, Coin, Amethyst, Ruby, EnhancementStone, Emerald};
    const std::vector<BundleContent> totals = TotalsOf(Rewards);
    std::vector<BundleContent> sorted;
    for (const BundleContent::ContentType type : ORDER)
        std::ranges::copy_if(totals, std::back_inserter(sorted), [type](const BundleContent& total) { return total.contentType == type; });
    for (const BundleContent& total : totals)
        if (std::ranges::count(ORDER, total.contentType) == 0) Log::Error("Reward Display Not Handle: " + NameOf(total.contentType));
    return sorted;
}

void RaidBossBattlePassScriptableObject::Describe(Fields& f) { FIELDS(PassRowCount, Rewards); }

std::shared_ptr<BundleContent> RaidBossRewardScriptableObject::RewardAt(int row, int track) const {
    return track < std::ssize(Passes) && row < std::ssize(Passes.at(track).Rewards) ? Passes.at(track).Rewards.at(row) : nullptr;
}

void RaidBossRewardScriptableObject::Describe(Fields& f) { FIELDS(Passes); }

void MiniGameReward::Describe(Fields& f) { FIELDS(RequireScore, Reward); }

std::shared_ptr<BundleContent> MiniGameRewardScriptableObject::RewardAt(int row, int track) const {
    return track == 0 && row < GetLevelCount() ? Rewards.at(row).Reward : nullptr;
}

void MiniGameRewardScriptableObject::Describe(Fields& f) { FIELDS(Rewards); }

}  // namespace game
