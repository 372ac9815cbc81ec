#pragma once

#include "engine/content/Content.h"
#include "engine/drawing/Fog.h"
#include "engine/motion/Tween.h"
#include "game/Prelude.h"
#include "game/data/save/PlayerSaveData.h"

namespace game {

struct FogSetting {
    bool enable = false;
    glm::vec4 color{1};
    float density = 0;

    void Describe(Fields& f);
};

// The title's backdrop: the scenery of an act, and the party that stands before it.
class LandmarkViewController : public Component {
public:
    static constexpr int SLOT_COUNT = 4;  // the hero, then three minions

    std::vector<std::string> sceneries;     // content keys, by act
    std::vector<FogSetting> fogSetting;     // by act; the last one serves the rest
    Ref<Object> stage;                      // all that is seen
    Ref<ClipPlayer> transitAnim;            // hides the stage 0.25 s after its start
    std::vector<Ref<Object>> heroPosTrans;  // by slot; the first child of each is its effect
    std::vector<Ref<Object>> NormalPositionReferences;
    std::vector<Ref<Object>> EventPositionReferences;
    Ref<WorldPicture> halolight;

    std::array<Ref<Object>, SLOT_COUNT> heroModels;
    int cachedFogIndex = 0;  // the act that was shown last

    void Init();                // again after a change of quality, which forgets the sceneries that aren't shown
    void SetShown(bool shown);  // hidden, it goes on with what it was doing; shown, it loads again what has failed
    void SetUpFog(int index);

    // A later move takes the place of one that is under way. Animated ones tell the title when they arrive, whatever the load did.
    void MoveToLandmark(int index, bool immediatedly);
    void MoveToLandmark(const std::string& key, std::function<void()> cb, bool immediatedly);  // a raid boss's
    void RaidBossLandmarkToNormal(std::function<void()> cb);

    // Brings the models in line with the hero that is looked at and the party. One that failed to load is tried again.
    void SetUpTitleViewHero();
    Tween HeroMoveOut(int index);
    Tween HeroMoveIn(int index);

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    static constexpr int EMPTY = PlayerSaveData::EMPTY_MINION;

    Routine MoveToAct(int index, bool immediatedly);
    Routine LoadScenery(std::string key);
    Routine ChangeScenery(int fogIndex, bool immediatedly);
    Routine MoveParty(const std::vector<Ref<Object>>* places, bool immediatedly, std::function<void()> cb);
    Routine GoToEvent(std::string key, std::function<void()> cb, bool immediatedly);

    void MakeModel(int slot);
    void HeroLoaded(int id, const Ref<Object>& model);
    void MinionLoaded(int slot, int id, const Ref<Object>& model);

    std::vector<Ref<Object>> landmarks;  // by act, once they were shown
    Ref<Object> currDisplayLandmark, nextDisplayLandmark;
    Fog fog;  // of the scenery that stands there
    ContentHandle sceneryLoad;
    Routine move;

    std::array<int, SLOT_COUNT> heroIndexes{EMPTY, EMPTY, EMPTY, EMPTY};  // who is wanted
    std::array<int, SLOT_COUNT> madeIndexes{EMPTY, EMPTY, EMPTY, EMPTY};  // whose model stands or is being loaded
    std::array<ContentHandle, SLOT_COUNT> modelLoads;
    std::array<Tween, SLOT_COUNT> heroMovingTweeners;
    bool isHeroMovingOut = false;
};

}  // namespace game
