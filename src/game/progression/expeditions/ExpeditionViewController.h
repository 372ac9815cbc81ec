#pragma once

#include "game/Prelude.h"

namespace engine {
class Button;
class Text;
}  // namespace engine

namespace game {

class ExpeditionViewController : public Component {
public:
    static inline Ref<ExpeditionViewController> instance;

    Ref<Object> View;
    Ref<Button> Btn_Exped;  // on the world page
    Ref<Text> RemainingTeamCount;
    Ref<Object> MinionListView;
    Ref<Object> FastDoneNoticeObj;  // with an ExpeditionFastDoneViewController
    Ref<Object> DoneNoticeObj;      // template with an ExpeditionDoneViewController

    void Init();
    void TutorialInit();
    void OpenView();
    void CloseView(bool expandTopPanel);
    void UpdateView();

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
