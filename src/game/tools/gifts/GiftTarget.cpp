#include "game/tools/gifts/GiftTarget.h"

#include "engine/text/Texts.h"
#include "game/tools/operator/Form.h"

namespace game {

namespace {
constexpr std::string_view RANK_WORD = "rank@";

GiftTarget::Kind KindOfTarget(std::string typed) {
    using enum GiftTarget::Kind;
    if (typed == "all") return All;  // the one target that can't be taken back is typed exactly
    std::ranges::transform(typed, typed.begin(), [](unsigned char letter) { return std::tolower(letter); });
    if (typed == "tester") return ToAllTester;
    if (typed == "some") return ToSomePlayers;
    if (typed == "testeraccount") return ToAllTesterAccounts;
    if (typed == "testerreward") return ToAllTesterRewardAccounts;
    return typed.starts_with(RANK_WORD) ? ToRankPlayers : OnePlayer;
}
}  // namespace

bool GiftTarget::LooksWhole(const std::string& typed) {
    constexpr std::size_t ID_LENGTH = 9;
    return typed.size() == ID_LENGTH || KindOfTarget(typed) != Kind::OnePlayer;
}

GiftTarget GiftTarget::Read(const std::string& typed) {
    GiftTarget target{KindOfTarget(typed), Form::Key(typed, "The user id")};
    if (target.kind != Kind::ToRankPlayers) return target;
    const std::vector<std::string> ends = Split(typed.substr(RANK_WORD.size()), '-');
    if (ends.size() != 2) throw Form::Mistake("Ranks are written as rank@1-50");
    target.firstRank = Form::Whole(ends[0], "The first rank", 1);
    target.lastRank = Form::Whole(ends[1], "The last rank", target.firstRank);
    return target;
}

}  // namespace game
