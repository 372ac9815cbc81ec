#pragma once

#include "game/shell/screens/BackEntry.h"

namespace game {

class AbilityIcon;
class CharacterCell;

// The raid's clock, score and end panel. It exists only while a raid boss is fought, which tells the others that this is a raid.
class RaidBossInGameViewController : public Component {
public:
    static constexpr float START_TIME = 45;  // seconds
    static inline Ref<RaidBossInGameViewController> instance;

    Ref<Text> RemainTimeText;
    Ref<Object> TopScorePanel;
    Ref<Text> ScoreText;  // the damage
    Ref<Text> CurrStarText;
    Ref<Image> ScoreProgressBar;  // towards the next star
    Ref<Object> CurrStarMaxObj;
    Ref<Text> CountDownText;
    Ref<ClipPlayer> CountDownTextAnim;

    Ref<Object> GameEndViewObject;
    Ref<Text> GameStatusTitleText;
    Ref<Text> LevelTitleText;
    std::vector<Ref<CharacterCell>> CharacterCells;  // the hero, then the minions' slots
    std::vector<Ref<AbilityIcon>> AbilityIcons;
    Ref<Text> GameEndScoreText;
    Ref<Text> GameEndStarText;
    Ref<Text> GameEndRemainTimeText;  // shows the time used
    Ref<Object> NewHighScoreObj;
    Ref<Object> GameEndStarMaxObj;
    Ref<Object> BackToTitleButtonObj;

    std::int64_t damage = 0;  // of this run so far

    static std::string GetRemainTimeString(float time);  // "0:09:50", with hundredths
    static void HandInStoredRun();                       // of a killed game, when its scene can't show it

    void StartTimer();
    void UpdateBossTakenDamage(float totalDamage);
    void SetUpFromRestartData(float _damage);
    void PauseGameMenuUpdate();
    void GameEnd();
    void EndGameBackButtonOnClick();

    void OnCreate() override;
    void OnUpdate() override;
    void Describe(Fields& f) override;

private:
    void ShowClock();
    void ShowResult();
    void ShowLineUp();
    void HandInResult();
    void Conclude(bool isNewBest);
    void ShowWayBack();

    float remainTime = 0;  // 0 until the boss starts the clock
    int lastCountDownInt = 0;
    int currScore = 0;
    bool hasEnded = false;
    bool hasWayBack = false;
    BackEntry back;
};

}  // namespace game
