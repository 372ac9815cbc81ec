#include "game/shell/screens/ReferenceAssets.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Text.h"
#include "game/data/abilities/AbilityScriptableObject.h"
#include "game/data/rewards/RewardLook.h"

namespace game {

REGISTER(ReferenceAssets);

const DateTime ReferenceAssets::START_DATETIME(1970, 1, 1);

void ReferenceAssets::OnCreate() {
    instance = this;
    using enum RedeemKind;
    for (const RedeemKind token : {Amethyst, Ruby, EnhancementStone, Emerald}) MPTokenSprites.push_back(LookOf(token, 0).picture);
    for (const RedeemKind item : {MinionUpgradeItem, EpicMinionUpgradeItem}) MinionUpgradeItemSprite.push_back(LookOf(item, 0).picture);
}

void ReferenceAssets::OnUpdate() {
    if (!holds.empty()) ShowCovers();  // an owner may have gone
}

void ReferenceAssets::OnDestroy() { ResetUIBlock(); }

// --- Toasts ---

void ReferenceAssets::DisplayFailureMessage(const std::string& term, bool isSuccess) {
    DisplayFailureMessageNoTranslate(Translations::OfMessage(term), isSuccess);
}

void ReferenceAssets::DisplayFailureMessage(const std::string& term, const FormatArgument& value, bool isSuccess) {
    DisplayFailureMessageNoTranslate(Format(Translations::OfMessage(term), value), isSuccess);
}

// What is said again takes the place of what still stands there.
void ReferenceAssets::DisplayFailureMessageNoTranslate(const std::string& message, bool isSuccess) {
    const auto fill = [this, message](const ContentHandle& made) {
        if (made.Failed()) return Log::Error("This message could not be shown: " + message);
        for (const Ref<Object>& box : MessageBoxContainer->Children())
            if (const Ref<Text> text = box->GetComponentInChildren<Text>(); text && text->text == message) Content::ReleaseInstance(box);
        if (const Ref<Text> text = made.GetObject()->GetComponentInChildren<Text>()) text->text = message;
    };
    Content::Instantiate(isSuccess ? SuccessMessageBoxRef : FailureMessageBoxRef, MessageBoxContainer, this, fill);
}

// --- The input block ---

std::shared_ptr<UIHold> ReferenceAssets::HoldUI(const Ref<Entity>& owner, Cover cover) {
    const auto hold = std::make_shared<UIHold>(this, owner.IsSet() ? owner : Ref<Entity>(this), cover);
    holds.push_back(hold);
    ShowCovers();
    return hold;
}

void UIHold::Release() {
    backKey.Release();
    if (assets) assets->ShowCovers();
}

void ReferenceAssets::SetUIBlock(bool enable) {
    if (enable) countedHolds.push_back(HoldUI());
    else if (!countedHolds.empty()) countedHolds.pop_back();
}

void ReferenceAssets::ResetUIBlock() {
    countedHolds.clear();
    for (const std::weak_ptr<UIHold>& each : std::exchange(holds, {}))
        if (const std::shared_ptr<UIHold> hold = each.lock()) hold->Release();
}

int ReferenceAssets::UIBlockCount() const {
    const auto isHeld = [](const std::weak_ptr<UIHold>& each) { return !each.expired() && each.lock()->backKey.IsHeld(); };
    return static_cast<int>(std::ranges::count_if(holds, isHeld));
}

void ReferenceAssets::ShowCovers() {
    bool isHeld = false, isBlack = false, isWaiting = false;
    std::erase_if(holds, [&](const std::weak_ptr<UIHold>& each) {
        const std::shared_ptr<UIHold> hold = each.lock();
        if (!hold || !hold->backKey.IsHeld()) return true;
        isHeld = true;
        isBlack |= hold->cover == Cover::Black;
        isWaiting |= hold->cover == Cover::Waiting;
        return false;
    });
    if (UIBlock) UIBlock->SetActive(isHeld);
    if (BlackUIBlock) BlackUIBlock->SetActive(isBlack);
    if (IAPUIBlock) IAPUIBlock->SetActive(isWaiting);
}

// --- Layout ---

Routine ReferenceAssets::LayoutRebuildHelper(Ref<Object> ui, float wait) {
    co_await Seconds(std::clamp(wait, 0.f, 10.f));
    const Ref<Rect> rect = ui ? ui->GetComponent<Rect>() : nullptr;
    if (rect) rect->LayOut();
}

void ReferenceAssets::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(CharacterFXs, OnHitParticleAssetKeys, HellRandomAbility, characterTypeSprites, EquipmentTypeSprites, AbilityRarityColors,
           RareBorderColors, CharacterRareColors, CharacterTypeColors, CharacterSkillTypeColors, EquipmentRareColors, EquipmentTypeColors,
           CoinText, GemText, UIBlock, BlackUIBlock, IAPUIBlock, MessageBoxContainer, SafetyArea, SuccessMessageBoxRef,
           FailureMessageBoxRef);
}

}  // namespace game
