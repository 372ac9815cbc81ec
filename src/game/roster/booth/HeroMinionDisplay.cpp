#include "game/roster/booth/HeroMinionDisplay.h"

#include "engine/views/Views.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(HeroMinionDisplay);

void HeroMinionDisplay::OnStart() {
    if (!TitleViewMenuManager::instance || !minionDisplay) return Destroy(Ref<Component>(this));
    ChangePuppeteer();
    if (GetComponentInParent<Hero>() != PartyManager::instance->SpawnedHero) return;  // a new hero's model on its stage
    btn_display = HeroViewController::instance->HeroMinionDisplayBtn;
    btn_display->interactable = true;
    listener = btn_display->click.Add(this, [this] { MinionDisplay(); });
}

void HeroMinionDisplay::ChangePuppeteer() {
    Destroy(spawnedMinion);
    if (!minionDisplay) return;
    spawnedMinion = Instantiate(minionDisplay, object, Attach::Zero);
    if (const Ref<Object> effect = spawnedMinion->Child("MinionUIFX")) effect->SetActive(false);
    if (const Ref<Hero> unit = spawnedMinion->GetComponent<Hero>()) unit->SetUpIdleModel();
    ShowState();
}

void HeroMinionDisplay::MinionDisplay() {
    spawnedMinion->SetActive(!spawnedMinion->ActiveSelf());
    ShowState();
}

void HeroMinionDisplay::ShowState() {
    if (btn_display) btn_display->object->Child("hidden")->SetActive(!spawnedMinion->ActiveSelf());
}

void HeroMinionDisplay::OnDestroy() {
    if (!btn_display) return;
    btn_display->interactable = false;
    btn_display->click.Remove(listener);
    btn_display->object->Child("hidden")->SetActive(false);
}

void HeroMinionDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(minionDisplay, origMinion);
}

}  // namespace game
