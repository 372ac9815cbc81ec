#pragma once

#include "game/shell/screens/SubBox.h"

namespace game {

class CharacterCell;
class CharacterIcon;
class LootCard;
class RewardNews;
struct BundleContent;

// Asks for gems: to end an expedition at once, or for another team. What listens to its buttons is forgotten when it is hidden.
class ExpeditionFastDoneViewController : public Component {
public:
    Ref<Text> Title, RemainingTime, Desc;
    Ref<Button> BtnConfirm, BtnCancel;
    Event<> hidden;

    void Init(bool fastDone, int gem);  // and shows it
    void Close() { GetComponent<SubBox>()->Close(); }
    void ViewBGOnClick();

    void OnDisable() override;
    void Describe(Fields& f) override;
};

// Shows what an expedition has brought: its team comes home, then the cards turn over.
class ExpeditionDoneViewController : public Component {
public:
    std::vector<Ref<CharacterIcon>> team;
    Ref<Object> RewardsContainer;
    Ref<LootCard> cardTemplate;
    Ref<Button> Btn_done;
    Ref<Text> Experience;  // the player's
    std::vector<Ref<LootCard>> rewards;
    std::shared_ptr<RewardNews> news;  // shows what is new among them; none in a lesson

    void Init(const std::vector<int>& memberIds, const std::vector<std::shared_ptr<BundleContent>>& contents, int experience);
    void SkipRewardAnim();

    void Describe(Fields& f) override;

private:
    Routine PlayAnim(float delay);
    void Dismiss();
};

// Asks before a minion of the party is sent away.
class ExpeditionConfirmUseMinionController : public Component {
public:
    Ref<Object> container;  // of the card

    void Init(const Ref<CharacterCell>& card);  // and shows it
    void Confirm();
    void Cancel() { GetComponent<SubBox>()->Close(); }

    void Describe(Fields& f) override;

private:
    Ref<CharacterCell> cell;
};

}  // namespace game
