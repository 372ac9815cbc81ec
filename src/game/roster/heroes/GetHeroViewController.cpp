/*
 * Presents a hero on a stage of his own. GetNewHero() fills in the message and the portrait, locks
 * the back key and starts Present(), which loads the stage, then what is seen on it and the model,
 * and lets him be seen when the demonstration is over. From then on the back key leads to
 * BackToTitle(), which gives up the view and lets the title go on. The three loaded things belong
 * to this view and are released with it.
 */
#include "game/roster/heroes/GetHeroViewController.h"

#include "engine/drawing/renderers/Renderer.h"
#include "engine/motion/Animator.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/combat/displays/CharacterStateEffectControl.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/roster/parts/WorldStage.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/parts/DisplayModel.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(GetHeroViewController);

void GetHeroViewController::GetNewHero(int ID) {
    currData = PartyManager::instance->heroDatabase->datas[ID];
    // Thrown before the back key is locked, so a wrong ID doesn't leave the player without it.
    if (!currData) throw std::runtime_error("there is no such hero to present");
    MessageText->SetTerm("Msg_HeroJoinsParty", {Translations::Get("C_" + currData->Name)});
    HeroIcon->Init(currData, /*showType=*/true);
    // Locked before the routine starts, so that there is no moment in which the key still acts on
    // the screen behind.
    backLock.Set(this);
    StartRoutine(Present());
}

// `into` is a field of this view.
Routine GetHeroViewController::Load(std::string key, Ref<Object> parent, ContentHandle* into) {
    *into = Content::Instantiate(key, parent, this);
    while (!into->IsDone()) co_await NextFrame();
}

// Prepares the model as soon as it is loaded, while the demonstration still runs. The state
// effects and the torch are optional, so a model without them is fine.
static void PutOnShow(Hero& hero) {
    hero.SetUpIdleModel();
    hero.charAnim->object->AddComponent<DisplayModel>();
    if (hero.stateEffectControl) hero.stateEffectControl->object->SetActive(false);
    if (const Ref<Object> torch = hero.object->Child("HeroTorchLight")) torch->SetActive(false);
}

// Giving his renderers the stage's layer is what brings him into view. It is set on each
// renderer's own object, so parts that are added later would need it, too.
static void Reveal(Hero& hero) {
    constexpr int SEEN_ON_STAGE = 5;  // the only layer that the stage's camera sees
    hero.charAnim->SetTrigger("Demo");
    for (const Ref<Renderer>& part : hero.object->GetComponentsInChildren<Renderer>()) part->object->layer = SEEN_ON_STAGE;
}

// What fails to load is left out: the message and the portrait tell who it is.
Routine GetHeroViewController::Present() {
    // Fixed before anything loads, so loading counts as part of the wait. With 6 seconds to wait
    // and 4 spent loading, 2 remain; if loading takes 8, he is shown at once.
    const double demonstration = Time::now + endTimeWait;
    co_await Load(heroWorldUIRef, nullptr, &heroWorldUICached);
    // The other two are placed on the stage, so without it they aren't loaded at all.
    if (const Ref<Object> stage = heroWorldUICached.GetObject()) {
        stage->GetComponent<WorldStage>()->ShowIn(StageImage);
        co_await Load(cardWorldUIRef, stage, &cardWorldUICached);
        co_await Load("Ref_" + currData->Name, stage->Child("HeroPlace"), &model);
    }
    // None if the model failed to load or carries no Hero; the rest then runs without him.
    const Ref<Hero> hero = model.GetObject() ? model.GetObject()->GetComponent<Hero>() : nullptr;
    if (hero) World::Try(object, [&] { PutOnShow(*hero); });
    while (Time::now < demonstration) co_await NextFrame();

    // Done whether or not there is a hero, so that the player can leave in any case.
    backLock.Release();
    back.Push(this, [this] { BackToTitle(); });
    AudioManager::Play("GetReward");
    if (hero) Reveal(*hero);
}

void GetHeroViewController::BackToTitle() {
    // Listed in CALLS, so it can also be reached before Present() has released the lock.
    backLock.Release();
    back.Pop();
    Content::ReleaseInstance(object);
    TitleViewMenuManager::instance->GoOnWithNewHero();
}

void GetHeroViewController::OnDestroy() {
    // What stands on the stage goes first, the stage itself last.
    for (ContentHandle* loaded : {&model, &cardWorldUICached, &heroWorldUICached}) loaded->Release();
}

void GetHeroViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(heroWorldUIRef, cardWorldUIRef, endTimeWait, MessageText, HeroIcon, StageImage);
    CALLS(BackToTitle);
}

}  // namespace game
