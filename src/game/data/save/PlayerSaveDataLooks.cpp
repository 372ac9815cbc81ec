// The looks that the player chooses for the spawned hero.
#include "game/combat/units/Hero.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/equipment/HeroEquipmentPos.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/equipment/EquipmentViewController.h"
#include "game/roster/rules/Slots.h"

namespace game {

namespace {

constexpr int NO_HAIR = 121, HIDES_HAIR = 122;  // definitions

bool IsNoHair(int dataTreeID) { return dataTreeID == -1 || dataTreeID == 0 || dataTreeID == NO_HAIR; }

using Look = std::shared_ptr<EquipmentDataTree>;  // none where a number names nothing

// Definition 0 can be worn. Among the chosen looks, and as a hero's own hair, 0 means none.
Look Worn(int dataTreeID) { return dataTreeID >= 0 ? PartyManager::instance->equipmentDatabase->data[dataTreeID] : nullptr; }
Look Chosen(int dataTreeID) { return dataTreeID > 0 ? Worn(dataTreeID) : nullptr; }

void Put(const Look& look, const Ref<Hero>& hero) {
    if (look) look->ApplySkin(hero);
}
void Take(const Look& look, const Ref<Hero>& hero) {
    if (look) look->ClearSkin(hero);
}

// The next change of looks leaves the hair alone, which the new look hides.
void HideHairNext(int dataTreeID) {
    if (PlayerSaveData::EquipmentWithForceSkin(dataTreeID, HIDES_HAIR) && EquipmentViewController::instance)
        EquipmentViewController::instance->ClearingHair = true;
}

}  // namespace

bool PlayerSaveData::EquipmentWithForceSkin(int dataTreeID, int skinID) {
    const auto definition = dataTreeID >= 0 ? PartyManager::instance->equipmentDatabase->data[dataTreeID] : nullptr;
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    return definition && hero && std::ranges::any_of(definition->forceSkins, [&](const ForceSkins& forced) {
               return forced.heroId == hero->ID && std::ranges::find(forced.skins, skinID) != forced.skins.end();
           });
}

int PlayerSaveData::WornDefinition(int heroID, int slot) const {
    const Equippings worn = TryGetEquippings(heroID);
    const auto item = slot < static_cast<int>(worn.size()) ? eq_equipments.Get(worn[static_cast<std::size_t>(slot)]) : nullptr;
    return item ? item->dataTreeID : -1;
}

void PlayerSaveData::SetEquipmentSkin(int slot, int dataTreeID) {
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    if (!hero || slot < 0 || slot >= Slots::COUNT) return;
    if (const Ref<EquipmentViewController> screen = EquipmentViewController::instance; screen && screen->ClearingHair) {
        if (dataTreeID == 0) return;
        screen->ClearingHair = false;
    }
    const bool isFirst = !eq_skinSetting.contains(hero->ID);
    std::vector<int>& skins = eq_skinSetting[hero->ID];
    if (skins.size() != Slots::COUNT) skins.assign(Slots::COUNT, 0);
    eq_skinPose[hero->ID];

    if (!isFirst && IsKeptLook(hero->ID, slot, dataTreeID)) {
        skins[static_cast<std::size_t>(slot)] = dataTreeID;
    } else {
        if (!isFirst) TakeOffLook(hero, slot, dataTreeID);
        eq_skinSetting[hero->ID][static_cast<std::size_t>(slot)] = dataTreeID;
        PutOnLook(hero, slot, dataTreeID);
    }
    SaveSkinSetting();
}

// Does the model already look like that?
bool PlayerSaveData::IsKeptLook(int heroID, int slot, int dataTreeID) const {
    const int current = SkinAt(heroID, slot), worn = WornDefinition(heroID, slot);
    if (dataTreeID == 0 && worn != -1 && current == worn) return true;
    return slot == Slots::HAIR && IsNoHair(dataTreeID) && IsNoHair(current);
}

void PlayerSaveData::TakeOffLook(const Ref<Hero>& hero, int slot, int dataTreeID) {
    const int current = SkinAt(hero->ID, slot), worn = WornDefinition(hero->ID, slot);
    if (current > 0) {
        if (slot == Slots::HAIR) Take(Chosen(hero->defaultHairID), hero);
        else HideHairNext(dataTreeID);
        if (slot != Slots::FACE) Take(Chosen(current), hero);  // that one holds the number of a face
    } else if (current == 0 && worn != -1) {
        Take(Worn(worn), hero);
    } else if (current == 0 && slot == Slots::HAIR && eq_hero_equippings.contains(hero->ID)) {
        Take(Chosen(hero->defaultHairID), hero);
    } else if (current == 0 && slot == Slots::FACE) {
        HideHairNext(dataTreeID);
    }
}

void PlayerSaveData::PutOnLook(const Ref<Hero>& hero, int slot, int dataTreeID) {
    const int worn = WornDefinition(hero->ID, slot);
    if (dataTreeID >= 1) Put(Chosen(dataTreeID), hero);
    else if (dataTreeID == 0 && worn != -1) Put(Worn(worn), hero);
    else if (slot == Slots::HAIR && IsNoHair(dataTreeID) && eq_hero_equippings.contains(hero->ID)) Put(Chosen(hero->defaultHairID), hero);
}

void PlayerSaveData::SetFaceSkin(int faceId) {
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    if (!hero || !eq_skinSetting.contains(hero->ID)) return;
    std::vector<int>& skins = eq_skinSetting[hero->ID];
    if (skins.size() != Slots::COUNT) skins.resize(Slots::COUNT);
    if (skins[Slots::FACE] == faceId) return;
    if (const Ref<HeroEquipmentPos> places = hero->GetComponentInChildren<HeroEquipmentPos>()) places->DrawFaceSkin(faceId);
    skins[Slots::FACE] = faceId;
    SaveSkinSetting();
}

void PlayerSaveData::SaveSkinSetting() { SaveChanged(eq_skinSetting); }

}  // namespace game
