#pragma once

#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "game/Prelude.h"

namespace game {

// A part of the shop or the world view that an event adds.
struct ShopCellGenerateData {
    std::string keyString;        // content key
    int targetParent = 0;         // 0: among the world view's event buttons, else on the shop's second page
    bool hideWhenBought = false;  // no rule reads it

    void Describe(Fields& f);
};

// What all live events have in common. Operators publish them as records; dates are the game clock's.
class LimitEventBase {
public:
    std::string EventKey;
    DateTime StartDate;
    DateTime EndDate;  // no more sales, runs and scores from then on
    std::string UnlockDungeonKey;
    std::vector<int> UnlockDungeonDifficulties;
    std::string MissionListKey;
    bool SpecialTreasureEnemy = false;
    bool OpenAllDailyDungeon = false;
    std::vector<ShopCellGenerateData> ShopUIs;
    bool ShowEventPopUp = false;

    virtual ~LimitEventBase() = default;
    virtual DateTime GetEventEndDate() const { return EndDate; }  // until then it is kept and shown
    virtual bool IsDone(const DateTime& now) const { return GetEventEndDate() <= now; }
    virtual void Describe(Fields& f);

    // Of its "_Title" or "_Motto"; empty: the texts have none. Later seasons go by the first: "Raid_2" is another "Raid".
    static std::string TermOf(const std::string& eventKey, const std::string& what);
};

}  // namespace game
