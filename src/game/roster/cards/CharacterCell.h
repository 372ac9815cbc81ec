#pragma once

#include <memory>
#include <vector>

#include "game/Prelude.h"

namespace game {

class HeroScriptData;

// The card of a hero or minion in a list. A copy of a live card knows all that the original knows.
class CharacterCell : public Component {
public:
    Ref<Image> IconImage, IconBackground, IconBorder;
    Ref<Image> CharacterTypeIconImage, CharacterTypeBGImage;
    Ref<Text> LevelText;
    Ref<Object> LevelTextFilter;  // behind the level line
    Ref<Image> CollectProgress;   // its parent holds bar and text
    Ref<Text> CollectProgressText;
    Ref<Object> UpgradableIcon;
    std::vector<Ref<Object>> LockPanels;  // two at least; the first one's child "symbol" is the lock
    Ref<Object> DeployedLabel;
    Ref<Object> LeaderMark;    // on the hero who leads; may be none
    Ref<Object> TimeLimitObj;  // may be none

    std::shared_ptr<HeroScriptData> data;  // none for an ID without a row: the card is empty
    int ID = 0;
    int level = 0;        // as stored, from 0
    int playerLevel = 0;  // of a card that only shows
    int baseCard = 0;     // cards that the minion's next level takes
    int currCard = 0;     // spare ones
    bool isHero = false;
    bool isUsing = false;   // in the party, or on an expedition
    bool isLocked = false;  // not owned
    bool isUpgradable = false;
    bool isMaxLevel = false;
    bool isTimeLimit = false;

    void Init(int id, bool _isUsing, bool _isHero);                       // as the save has it; only in the title scene
    void SimpleInit(int id, bool _isHero, int _level, int _playerLevel);  // only shows, as for another player's party
    void Refresh();
    void RefreshMinionListCard();  // its look in the list of an expedition
    void DrawUnlock();

    void OnClickHandle();
    void SimpleDisplayMinionOnClick();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    void FindRow();
    void ShowPortrait();
    void ShowLevel();
    void ShowProgress(int have, int need);
    void RefreshHero();
    void RefreshMinion();
};

}  // namespace game
