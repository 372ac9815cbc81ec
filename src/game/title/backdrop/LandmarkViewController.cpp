#include "game/title/backdrop/LandmarkViewController.h"

#include "engine/content/Content.h"
#include "engine/drawing/Fog.h"
#include "engine/drawing/renderers/Particles.h"
#include "engine/drawing/renderers/WorldPicture.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Ease.h"
#include "engine/motion/Tween.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/heroes/HeroViewController.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(LandmarkViewController);

static constexpr float JUMP_HEIGHT = 6;  // metres; above the picture
static constexpr float JUMP_SECONDS = 0.2f;

void FogSetting::Describe(Fields& f) { FIELDS(enable, color, density); }

void LandmarkViewController::Init() {
    landmarks.resize(sceneries.size());
    for (const Ref<Object>& scenery : landmarks)
        if (scenery != currDisplayLandmark && scenery != nextDisplayLandmark) Content::ReleaseInstance(scenery);
    halolight->object->SetActive(false);
    HeroViewController::instance->halolightSR = halolight;
}

void LandmarkViewController::SetShown(bool shown) {
    stage->SetActive(shown);
    if (shown) Fog::current = fog;
    const bool hasFailed = !move && sceneryLoad.IsDone() && sceneryLoad.Failed();
    if (shown && hasFailed && !TitleViewMenuManager::instance->displayingRaidBossMode)
        MoveToLandmark(cachedFogIndex, /*immediatedly=*/true);
}

void LandmarkViewController::SetUpFog(int index) {
    Log::Info("Set Up Fog: " + ToText(index));
    if (fogSetting.empty()) return;
    const FogSetting& setting = fogSetting[std::clamp(index, 0, static_cast<int>(fogSetting.size()) - 1)];
    fog = {setting.enable, setting.color, setting.density};
    if (stage->ActiveSelf()) Fog::current = fog;  // not over the start screen
}

void LandmarkViewController::OnDestroy() { Fog::current = {}; }

// --- Sceneries ---

void LandmarkViewController::MoveToLandmark(int index, bool immediatedly) {
    StopRoutine(move);
    move = StartRoutine(MoveToAct(index, immediatedly));
}

Routine LandmarkViewController::MoveToAct(int index, bool immediatedly) {
    Log::Info("Move To Landmark: " + ToText(index));
    cachedFogIndex = index;
    const auto act = static_cast<std::size_t>(std::clamp(index, 0, static_cast<int>(sceneries.size()) - 1));
    if (!landmarks.at(act)) {
        co_await LoadScenery(sceneries[act]);
        landmarks[act] = nextDisplayLandmark;
    }
    nextDisplayLandmark = landmarks[act];
    co_await ChangeScenery(index, immediatedly);
}

// Into nextDisplayLandmark, hidden; none when it fails.
Routine LandmarkViewController::LoadScenery(std::string key) {
    if (!sceneryLoad.IsDone()) sceneryLoad.Release();  // of a move that this one has replaced
    sceneryLoad = Content::Instantiate(key, stage, this, [](const ContentHandle& made) {
        if (!made.Failed()) made.GetObject()->SetActive(false);
    });
    while (!sceneryLoad.IsDone()) co_await NextFrame();
    nextDisplayLandmark = sceneryLoad.GetObject();
}

// The acts' sceneries are kept for the next time, a raid boss's is released.
Routine LandmarkViewController::ChangeScenery(int fogIndex, bool immediatedly) {
    constexpr double HALF = 0.25;  // seconds
    if (!immediatedly) {
        transitAnim->Play("LandmarkTransit");
        co_await Seconds(HALF);
    }
    if (nextDisplayLandmark) {
        if (currDisplayLandmark) currDisplayLandmark->SetActive(false);
        if (std::ranges::find(landmarks, currDisplayLandmark) == landmarks.end()) Content::ReleaseInstance(currDisplayLandmark);
        currDisplayLandmark = nextDisplayLandmark;
        currDisplayLandmark->SetActive(true);
        SetUpFog(fogIndex);
    }
    if (immediatedly) co_return;
    TitleViewMenuManager::instance->UpdateLevelName();
    co_await Seconds(HALF);
    TitleViewMenuManager::instance->LandmarkMoveFinishHandle();
}

void LandmarkViewController::MoveToLandmark(const std::string& key, std::function<void()> cb, bool immediatedly) {
    StopRoutine(move);
    TitleViewMenuManager::instance->LandmarkMoveFinishHandle();
    StartRoutine(GoToEvent(key, std::move(cb), immediatedly));
}

// The party jumps while the scenery changes.
Routine LandmarkViewController::GoToEvent(std::string key, std::function<void()> cb, bool immediatedly) {
    co_await LoadScenery(key);
    move = StartRoutine(ChangeScenery(0, immediatedly));
    co_await MoveParty(&EventPositionReferences, immediatedly, cb);
}

void LandmarkViewController::RaidBossLandmarkToNormal(std::function<void()> cb) {
    PlayerSaveDataManager::instance->currGameMode = MapLevelSetting::instance->GetDisplayingGameMode();
    if (!TitleViewMenuManager::instance->IsLandmarkChangeRequired()) MoveToLandmark(cachedFogIndex, /*immediatedly=*/false);
    StartRoutine(MoveParty(&NormalPositionReferences, /*immediatedly=*/false, std::move(cb)));
}

Routine LandmarkViewController::MoveParty(const std::vector<Ref<Object>>* places, bool immediatedly, std::function<void()> cb) {
    if (!immediatedly) {
        co_await Seconds(0.05);
        for (int slot = 0; slot < SLOT_COUNT; ++slot)
            if (heroModels[slot]) HeroMoveOut(slot);
        co_await Seconds(0.25);
    }
    for (int slot = 0; slot < SLOT_COUNT; ++slot) {
        const Ref<Object> anchor = heroPosTrans.at(slot);
        anchor->SetLocalPosition(places->at(slot)->LocalPosition());
        anchor->SetLocalRotation(places->at(slot)->LocalRotation());
        if (madeIndexes[slot] != heroIndexes[slot]) MakeModel(slot);  // the jump has cut a change short
        else if (heroModels[slot] && immediatedly) heroModels[slot]->SetParent(anchor, Attach::Zero);
        else if (heroModels[slot]) HeroMoveIn(slot);
    }
    isHeroMovingOut = false;
    if (cb) cb();
}

// --- The party ---

void LandmarkViewController::SetUpTitleViewHero() {
    for (int slot = 0; slot < SLOT_COUNT; ++slot) {
        const int wanted = slot == 0 ? HeroViewController::instance->currID : Save().p_usingMinion[slot - 1];
        const bool hasFailed = modelLoads[slot].IsDone() && modelLoads[slot].Failed();
        if (wanted == heroIndexes[slot] && !hasFailed) continue;
        Log::Info(Format("hero Index: {0} => {1}", heroIndexes[slot], wanted));
        heroIndexes[slot] = wanted;
        if (slot == 0 && isHeroMovingOut) continue;  // who is wanted by then comes in
        if (heroModels[slot]) HeroMoveOut(slot).Then([this, slot] { MakeModel(slot); });
        else MakeModel(slot);
    }
}

void LandmarkViewController::MakeModel(int slot) {
    const int id = madeIndexes[slot] = heroIndexes[slot];
    modelLoads[slot].Release();  // the model that stands there, or the one that is on its way
    if (id == EMPTY) return;

    const PartyManager& party = *PartyManager::instance;
    const std::shared_ptr<HeroScriptData> row = slot == 0 ? party.heroDatabase->datas[id] : party.minionDatabase->datas[id];
    const auto loaded = [this, slot, id](const ContentHandle& made) {
        if (slot == 0) HeroLoaded(id, made.GetObject());
        else MinionLoaded(slot, id, made.GetObject());
    };
    if (row) modelLoads[slot] = Content::Instantiate("Ref_" + row->Name, heroPosTrans.at(slot), this, loaded);
    else loaded({});
}

void LandmarkViewController::HeroLoaded(int id, const Ref<Object>& model) {
    if (id != heroIndexes[0]) return MakeModel(0);
    isHeroMovingOut = false;
    Log::Info("isHeroMovingOut = false");
    if (!model) return;
    heroModels[0] = model;
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero = model->GetComponent<Hero>();
    PartyManager::instance->InitEquipmentBuff();
    hero->SetUpIdleModel();
    HeroMoveIn(0);
}

void LandmarkViewController::MinionLoaded(int slot, int id, const Ref<Object>& model) {
    if (!model) return Log::Error("Minion ID: " + ToText(id) + " is not ready!");
    heroModels[slot] = model;
    if (const Ref<Object> effect = model->Child("MinionUIFX")) effect->SetActive(false);
    model->GetComponent<Hero>()->SetUpIdleModel();
    HeroMoveIn(slot);
}

Tween LandmarkViewController::HeroMoveOut(int index) {
    if (index == 0) isHeroMovingOut = true;
    heroMovingTweeners.at(index).Kill();
    return heroMovingTweeners[index] = Tween::MoveLocal(heroModels[index], {0, JUMP_HEIGHT, 0}, JUMP_SECONDS).Ease(Ease::OutQuart);
}

Tween LandmarkViewController::HeroMoveIn(int index) {
    const Ref<Object> model = heroModels.at(index), anchor = heroPosTrans.at(index);
    heroMovingTweeners[index].Kill();
    model->SetParent(anchor, Attach::Zero);
    model->SetLocalPosition({0, JUMP_HEIGHT, 0});
    return heroMovingTweeners[index] = Tween::MoveLocal(model, glm::vec3(0), JUMP_SECONDS).Then([model, anchor] {
        anchor->GetComponentInChildren<Particles>()->Play();
        Tween::ShakeScale(model, 0.2f, 0.1f);
    });
}

void LandmarkViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(sceneries, fogSetting, stage, transitAnim, heroPosTrans, NormalPositionReferences, EventPositionReferences, halolight);
}

}  // namespace game
