#pragma once

#include "engine/content/Content.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shell/screens/PopUpViewBase.h"

namespace game {

class AbilityIcon;
class CharacterCell;
class EquipmentDisplayRecordCell;
class Hero;
class Waiting;

// The line-up of a raid run: hero, equipment, abilities and minions.
class RaidBossLeaderboardRecordPopUpView : public PopUpViewBase {
public:
    using LineUp = RankingEventManager::RaidBossSingleRecord;

    static inline Ref<RaidBossLeaderboardRecordPopUpView> instance;

    Ref<Object> UIMenuBox;  // shown when all is ready
    Ref<Text> PlayerNameText;
    Ref<Text> ScoreText;
    Ref<Text> HeroNameText;
    Ref<Text> HeroLevelText;
    Ref<Image> HeroRawImage;
    std::string heroWorldUIRef;  // the booth: a camera, and "HeroPlace"
    std::vector<Ref<Object>> EmptyEquipmentCellObjs;
    std::vector<Ref<EquipmentDisplayRecordCell>> HeroEquipmentCells;
    Ref<AbilityIcon> abilityIconTemplate;
    Ref<Object> AbilityIconContainer;
    std::vector<Ref<CharacterCell>> MinionCells;
    Ref<Object> NoMinionObj;

    LineUp cachedRecord;  // holds only what this game's tables know

    using PopUpViewBase::Init;
    void Init(const std::string& eventKey, const RankingEventManager::ScoreData& scoreData);  // that player's best, with the shown hero
    void Init(const std::string& eventKey, const LineUp& previousRecord);                     // one of the player's own

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void Begin(const std::string& playerName, std::int64_t score);
    void Show(const LineUp& lineUp);
    void GiveUp();
    void ShowEquipment();
    void ShowAbilitiesAndMinions();
    Routine SetUpModel(std::string heroName);
    void Pose(const Ref<Hero>& hero);
    void Dress(const Ref<Hero>& hero);

    std::shared_ptr<Waiting> waiting;
    ContentHandle heroWorldUICached;
};

}  // namespace game
