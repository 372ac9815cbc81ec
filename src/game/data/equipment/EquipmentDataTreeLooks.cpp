// How a definition dresses and undresses a hero's model.
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Image.h"
#include "game/actions/core/ActionManager.h"
#include "game/combat/units/Hero.h"
#include "game/combat/units/Minion.h"
#include "game/data/abilities/Attaching.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/booth/HeroMinionDisplay.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/skins/ChangeEquipmentSkinViewController.h"
#include "game/roster/skins/EquipmentSkinCell.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/GameManager.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

namespace {

// Some looks walk beside the hero in a run.
constexpr std::array<std::pair<const char*, const char*>, 3> COMPANIONS{{
    {"EquipSkin_LanternTiger", "Ref_Lattern"},
    {"EquipSkin_ToyCar", "Ref_ToyCar"},
    {"EquipSkin_Oarfish", "Ref_Oarfish"},
}};

std::shared_ptr<UIHold> HoldUI() { return ReferenceAssets::instance ? ReferenceAssets::instance->HoldUI() : nullptr; }

void BringCompanion(const std::string& key, const Ref<Hero>& hero) {
    Content::Load(key, hero, [hero, hold = HoldUI()](const ContentHandle& loaded) {
        if (loaded.Failed()) return;
        ReleaseWithScene(loaded);
        PartyManager::instance->SummonMinion(hero->object->Position(), loaded.GetObject(), hero);
    });
}

// Only to be looked at: what it can do comes from the worn item.
void ShowFist(const Ref<Hero>& hero) {
    const Ref<Object> hand = hero->actionManager->object;
    Content::Instantiate("EquipmentAddSkill_AncientFist", hand, hero, [hand, hold = HoldUI()](const ContentHandle& made) {
        if (made.Failed()) return;
        AttachWithOwnScale(made.GetObject(), hand);
        for (Component* component : made.GetObject()->Components())
            if (component->Type().name == "ActionMuiltChange" || component->Type().name == "MeleeAOEAttack") component->SetEnabled(false);
    });
}

void RaiseHpBar(const Ref<Hero>& hero, float height) {
    if (!QuestManager::instance || hero->HPBarYOffset <= 0) return;
    hero->HPBarYOffset += height;
    for (const Ref<Image>& part : {hero->HPBarBaseImage, hero->HPBarFill, hero->HPBarShieldFill})
        if (part)
            if (Rect* rect = Rect::On(*part->object)) rect->SetPosition({0, hero->HPBarYOffset + 100});
}

void ShowPuppet(const Ref<Hero>& hero, const Ref<Object>& puppet) {
    if (!TitleViewMenuManager::instance || !hero) return;
    const Ref<HeroMinionDisplay> display = hero->GetComponentInChildren<HeroMinionDisplay>();
    if (!display) return;
    display->minionDisplay = puppet ? puppet : display->origMinion;
    display->ChangePuppeteer();
}

void DressPuppet(const std::string& address, const Ref<Hero>& hero) {
    ContentHandle& puppet = VezaruEquipmentPos::puppetHandle;
    const bool isLoaded = address == VezaruEquipmentPos::cachedAddress && puppet.IsDone() && !puppet.Failed();  // for an earlier model
    if (isLoaded) return ShowPuppet(hero, puppet.GetObject());
    puppet.Release();
    VezaruEquipmentPos::cachedAddress = address;
    puppet = Content::Load(address, nullptr, [hero](const ContentHandle& loaded) {
        if (!loaded.Failed()) ShowPuppet(hero, loaded.GetObject());
    });
}

void UndressPuppet(const Ref<Hero>& hero) {
    VezaruEquipmentPos::ForgetPuppet();
    ShowPuppet(hero, nullptr);
}

}  // namespace

std::string VisualEquip::KeyFor(int heroID) const {
    const bool isSeparate = characterSeparateKey && std::ranges::find(SeperateExceptionHero, heroID) == SeperateExceptionHero.end();
    return isSeparate ? address + "_" + std::to_string(heroID) : address;
}

bool EquipmentDataTree::IsHeroSkin(int heroID) const {
    if (visualEquips.empty()) return false;
    return heroID < 0 || visualHeroOnly.empty() || std::ranges::find(visualHeroOnly, heroID) != visualHeroOnly.end();
}

void EquipmentDataTree::ApplySkin(const Ref<Hero>& hero) const {
    if (!hero || !IsHeroSkin(std::max(hero->ID, 0))) return;
    const Ref<HeroEquipmentPos> places = hero->GetComponentInChildren<HeroEquipmentPos>();
    float height = 0;
    for (const VisualEquip& visual : visualEquips) {
        Log::Info("ApplySkin" + visual.address);
        if (visual.onlyDisplayInTitleView && QuestManager::instance) {
            ApplyDummy(visual.address, hero);
        } else if (places && !visual.address.empty()) {
            PutOn(visual, hero, places);
            if (visual.pos != EquipPos::VezaruPuppeteer) height = std::max(height, visual.YPosAddition);
        }
    }
    RaiseHpBar(hero, height);
    ApplyForceSkin(hero->ID);
}

void EquipmentDataTree::ShowSkin(const Ref<Hero>& hero) const {
    const Ref<HeroEquipmentPos> places = hero->GetComponentInChildren<HeroEquipmentPos>();
    if (!places || !IsHeroSkin(hero->ID)) return;
    for (const VisualEquip& visual : visualEquips) {
        if (visual.address.empty()) continue;
        if (visual.pos != EquipPos::VezaruPuppeteer) PutOn(visual, hero, places);
        else ShowPuppet(hero, Content::GetTemplate(visual.address));
    }
}

void EquipmentDataTree::PutOn(const VisualEquip& visual, const Ref<Hero>& hero, const Ref<HeroEquipmentPos>& places) const {
    if (visual.pos == EquipPos::VezaruPuppeteer) return DressPuppet(visual.address, hero);
    const Ref<Object> place = places->GetEquipmentTransform(visual.pos);
    const std::string key = visual.KeyFor(hero->ID);
    ContentHandle& look = places->looks[{visual.pos, key}];
    if (!place || (look.IsValid() && !look.IsDone()) || place->Child(key + "(Clone)")) return;
    places->SetOriginalVisiable(visual.pos, false);
    look = Content::Instantiate(key, place, place, [places, pos = visual.pos, hold = HoldUI()](const ContentHandle& made) {
        if (made.Failed() && places) places->SetOriginalVisiable(pos, true);
    });
}

void EquipmentDataTree::ApplyDummy(const std::string& address, const Ref<Hero>& hero) const {
    if (Part == Equipment::Part::Ring || Part == Equipment::Part::Accessories) return;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    const int slot = ChangeEquipmentSkinViewController::getPartIndex(Part);
    const int look = save.SkinAt(hero->ID, slot);
    if (look == 0) return;
    const PlayerSaveData::Equippings worn = save.TryGetEquippings(hero->ID);
    const auto item = slot < static_cast<int>(worn.size()) ? save.eq_equipments.Get(worn[static_cast<std::size_t>(slot)]) : nullptr;
    if (item && item->dataTreeID == look) return;  // the worn item itself brings the companion

    if (address == "EquipSkin_Fist") return ShowFist(hero);
    for (const auto& [skin, companion] : COMPANIONS)
        if (address == skin) return BringCompanion(companion, hero);
}

void EquipmentDataTree::ApplyForceSkin(int heroID) const {
    for (const ForceSkins& forced : forceSkins) {
        if (forced.heroId != heroID) continue;
        for (const int id : forced.skins) {
            const auto& skin = PartyManager::instance->equipmentDatabase->data[id];
            if (!skin) continue;
            const int slot = ChangeEquipmentSkinViewController::getPartIndex(skin->Part);
            PlayerSaveDataManager::data->SetEquipmentSkin(slot, id);
            if (GameManager::instance->currGameState == GameManager::GameState::Menu) ShowSkinCell(slot, id);
        }
    }
}

void EquipmentDataTree::ShowSkinCell(int slot, int id) {
    const Ref<EquipmentViewController> screen = EquipmentViewController::instance;
    if (screen && slot < static_cast<int>(screen->equipmentSkinCells.size()) && screen->equipmentSkinCells[static_cast<std::size_t>(slot)])
        screen->equipmentSkinCells[static_cast<std::size_t>(slot)]->InitFromEquipmentView(slot, id);
}

void EquipmentDataTree::ClearSkin(const Ref<Hero>& hero) const {
    if (!hero) return;
    Log::Info("ClearSkin:" + hero->object->name);
    if (!IsHeroSkin(std::max(hero->ID, 0))) return;
    if (const Ref<HeroEquipmentPos> places = hero->GetComponentInChildren<HeroEquipmentPos>())
        for (const VisualEquip& visual : visualEquips)
            if (!visual.address.empty()) TakeOff(visual, hero, places);
    ClearForceSkin();
}

void EquipmentDataTree::TakeOff(const VisualEquip& visual, const Ref<Hero>& hero, const Ref<HeroEquipmentPos>& places) const {
    if (visual.pos == EquipPos::VezaruPuppeteer) return UndressPuppet(hero);
    const Ref<Object> place = places->GetEquipmentTransform(visual.pos);
    if (!place) return;
    const std::string key = visual.KeyFor(hero->ID);
    if (ContentHandle& look = places->looks[{visual.pos, key}]; look.IsValid() && !look.IsDone()) {
        places->SetOriginalVisiable(visual.pos, true);
        look.Release();
    }
    if (const Ref<Object> made = place->Child(key + "(Clone)")) {
        places->SetOriginalVisiable(visual.pos, true);
        if (!Content::ReleaseInstance(made)) Destroy(made);
    }
    if (const Ref<Object> own = place->Child(key)) Destroy(own);
}

void EquipmentDataTree::ClearForceSkin() const {
    for (const ForceSkins& forced : forceSkins) {
        if (forced.heroId != PlayerSaveDataManager::data->h_leader) continue;
        Log::Info("clearforceskin");
        for (const int id : forced.skins) {
            const auto& skin = PartyManager::instance->equipmentDatabase->data[id];
            if (!skin) continue;
            const int slot = ChangeEquipmentSkinViewController::getPartIndex(skin->Part);
            PlayerSaveDataManager::data->SetEquipmentSkin(slot, 0);
            ShowSkinCell(slot, 0);
        }
    }
}

}  // namespace game
