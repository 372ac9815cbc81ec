#pragma once

#include "engine/text/DateTime.h"
#include "game/title/special/Countdown.h"

namespace game {

class DescendedLevel;
class SpecialLevelInfoData;

// A dungeon in the list. Its template decides which of the taps its button calls.
class SpecialLevelDungeonCell : public Component {
public:
    Ref<Text> TitleText;     // this and the next two are optional
    Ref<Text> SubTitleText;  // how long a descended dungeon stays
    Ref<Text> CountText;     // plays left today; its parent is hidden where there is no limit
    Ref<Image> CellBGImage;
    Ref<Object> CellBlock;    // while it is closed; its child "reason" is a text
    int DailyQuestIndex = 0;  // of a daily dungeon: a weekday that has it, Sunday 0
    int BuiltQuestIndex = 0;  // of a built one: in MapLevelSetting::moreQuestInfos

    std::shared_ptr<SpecialLevelInfoData> data;

    virtual void Init(const std::shared_ptr<SpecialLevelInfoData>& dungeon, bool isTextNeedInit);
    virtual void InitRemainTime();
    virtual void UpdateRemainDateTime(double deltaTime);
    void UpdateText();
    void ShowToday();  // of a daily or built dungeon: its plays, and whether it is open
    void ShowError();
    bool IsBossLoop() const;
    bool IsBlocked() const { return CellBlock && CellBlock->ActiveSelf(); }

    void CellOnClick();
    void CellBlockOnClick();
    void BossLoopParentCellOnClick();
    void BossLoopChildCellOnClick();

    void OnCreate() override;
    void Describe(Fields& f) override;

protected:
    std::shared_ptr<DescendedLevel> descendedLevel;

private:
    bool IsOpenToday() const;

    Countdown remainTime;
};

// A stage of a boss loop, covered until its time has come.
class BossLoopDungeonCell : public SpecialLevelDungeonCell {
public:
    Ref<Object> blockObject;  // with a text in it

    void InitRemainTime() override;
    void UpdateRemainDateTime(double deltaTime) override;
    DateTime LevelStartDay() const;

    void Describe(Fields& f) override;

private:
    Countdown untilOpenTime;
};

}  // namespace game
