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
    if (std::erase_if(holds, [](const Hold& hold) { return hold.hasOwner && !hold.owner; }) > 0) ShowCovers();
}

void ReferenceAssets::OnDestroy() { ResetUIBlock(); }

// --- Toasts ---

void ReferenceAssets::DisplayFailureMessage(const std::string& term, bool isSuccess) {
    DisplayFailureMessageNoTranslate(Translations::OfMessage(term), isSuccess);
}

void ReferenceAssets::DisplayFailureMessage(const std::string& term, int value, bool isSuccess) {
    DisplayFailureMessageNoTranslate(Format(Translations::OfMessage(term), value), isSuccess);
}

void ReferenceAssets::DisplayFailureMessageNoTranslate(const std::string& message, bool isSuccess) {
    Content::Instantiate(isSuccess ? SuccessMessageBoxRef : FailureMessageBoxRef, MessageBoxContainer, this,
                         [message](const ContentHandle& made) {
                             if (made.Failed()) Log::Error("This message could not be shown: " + message);
                             else if (const Ref<Text> text = made.GetObject()->GetComponentInChildren<Text>()) text->text = message;
                         });
}

// --- The input block ---

int ReferenceAssets::AddHold(const Ref<Entity>& owner, bool isCounted, Cover cover) {
    Hold hold;
    hold.number = ++lastHold;
    hold.owner = owner;
    hold.hasOwner = owner.IsSet();
    hold.isCounted = isCounted;
    hold.cover = cover;
    hold.backKey = std::make_shared<BackKeyLock>(this);
    holds.push_back(std::move(hold));
    ShowCovers();
    return lastHold;
}

void ReferenceAssets::EndHold(int number) {
    if (std::erase_if(holds, [number](const Hold& entry) { return entry.number == number; }) > 0) ShowCovers();
}

void ReferenceAssets::ShowCovers() {
    if (UIBlock) UIBlock->SetActive(!holds.empty());
    if (BlackUIBlock) BlackUIBlock->SetActive(std::ranges::count(holds, Cover::Black, &Hold::cover) > 0);
    if (IAPUIBlock) IAPUIBlock->SetActive(std::ranges::count(holds, Cover::Waiting, &Hold::cover) > 0);
}

void ReferenceAssets::SetUIBlock(bool enable, const Ref<Entity>& owner) {
    if (enable) {
        AddHold(owner, /*isCounted=*/true, Cover::None);
        return;
    }
    const auto newest = std::find_if(holds.rbegin(), holds.rend(), [&](const Hold& hold) { return hold.isCounted && hold.owner == owner; });
    if (newest != holds.rend()) EndHold(newest->number);
}

std::shared_ptr<UIHold> ReferenceAssets::HoldUI(const Ref<Entity>& owner, Cover cover) {
    return std::make_shared<UIHold>(this, AddHold(owner, /*isCounted=*/false, cover));
}

void ReferenceAssets::ResetUIBlock() {
    while (!holds.empty()) EndHold(holds.back().number);
}

void UIHold::Release() {
    if (assets) assets->EndHold(number);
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
