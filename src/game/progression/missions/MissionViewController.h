#pragma once

#include "game/Prelude.h"

namespace game {

class MissionViewController : public Component {
public:
    static inline Ref<MissionViewController> instance;

    std::string missionCellRef;  // key of the template below, which the title loads as it starts
    Ref<Object> missionCellTemplate;
    Ref<Object> notiIcon;  // on its side button: a reward waits

    void Init();
    void RefreshPage();
    void RefreshCellText();
    void RefreshAllCell();

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
