#include "game/run/ending/PlayerReliveCountDownView.h"

#include "engine/content/Content.h"
#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/run/flow/QuestManager.h"
#include "game/run/flow/RunState.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/SubBox.h"
#include "game/shop/adverts/AdsCell.h"
#include "game/shop/cells/ShopItemCell.h"

namespace game {

REGISTER(PlayerReliveCountDownView);

void PlayerReliveCountDownView::Init(bool afterAdvert) {
    constexpr float ADVERT_CHANCE = 0.4f;
    const bool offersAdvert = afterAdvert || Random::Value() <= ADVERT_CHANCE;
    ReliveAdsCell->object->Parent()->SetActive(offersAdvert);
    if (offersAdvert) ReliveAdsCell->SceneAllowToClick(/*resetForcePlay=*/false);
    ReliveGemText->text = ToText(QuestManager::RELIVE_GEMS);
    ReliveGemText->color = Save().iap_gem < QuestManager::RELIVE_GEMS ? glm::vec4(1, 0, 0, 1) : glm::vec4(1);
    RestartReliveCountDown();
    back.Push(this, [this] { StopPlayerReliveCountDown(/*gameOver=*/true); });
}

void PlayerReliveCountDownView::RestartReliveCountDown() {
    if (!object) return QuestManager::instance->ShowRelivePopUp(/*afterAdvert=*/true);  // the advert has closed this one
    StopRoutine(playerReliveCoroutine);
    playerReliveCoroutine = StartRoutine(PlayerReviveCountDown());
}

Routine PlayerReliveCountDownView::PlayerReviveCountDown() {
    constexpr int SECONDS = 7;
    time.Set(this);
    reviveTweener.Kill();
    PlayerReliveFill->fill = 1;
    for (int left = SECONDS; left > 0; --left) {
        while (isAway || GameManager::instance->IsAskingToConnect()) co_await NextFrame();
        PlayerReliveCountDownText->text = ToText(left);
        reviveTweener = Tween::Fill(PlayerReliveFill, static_cast<float>(left - 1) / SECONDS, 1).Ease(Ease::Linear).RealTime();
        co_await RealSeconds(1);
    }
    StopPlayerReliveCountDown(/*gameOver=*/true);
}

void PlayerReliveCountDownView::SpendGemButtonOnClick() { QuestManager::instance->PlayerRelive(); }

void PlayerReliveCountDownView::StopReliveCountDown(bool enoughGem) {
    time.Release();
    reviveTweener.Kill();
    StopRoutine(playerReliveCoroutine);
    if (!enoughGem && !InGameShopConfirmBox) OpenGemPopup();
}

// Who leaves it without buying gives up.
void PlayerReliveCountDownView::OpenGemPopup() {
    const auto fill = [this](SubBox& box) {
        InGameShopConfirmBox = box.object;
        box.GetComponentInChildren<ShopItemCell>()->Init();
        box.closed.Add(this, [this] { StopPlayerReliveCountDown(/*gameOver=*/true); });
        box.Show();
    };
    OpenPopUp<SubBox>("InGameShopConfirmBox", this, fill, [this] { RestartReliveCountDown(); });
}

void PlayerReliveCountDownView::CloseGemPopup() {
    if (InGameShopConfirmBox) Content::ReleaseInstance(InGameShopConfirmBox);
}

void PlayerReliveCountDownView::StopPlayerReliveCountDown(bool gameOver) {
    back.Pop();
    CloseGemPopup();
    StopReliveCountDown(/*enoughGem=*/true);
    if (gameOver && RunState::Is(RunState::State::GameOver)) QuestManager::instance->GameEndMenuDisplay(/*isWin=*/false);
    if (object) Content::ReleaseInstance(object);
}

void PlayerReliveCountDownView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(PlayerReliveCountDownText, PlayerReliveFill, ReliveAdsCell, ReliveGemText);
    CALLS(SpendGemButtonOnClick, StopPlayerReliveCountDown);
}

}  // namespace game
