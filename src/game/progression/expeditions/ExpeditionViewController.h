#pragma once

#include "game/Prelude.h"

namespace game {

class ExpeditionViewController : public Component {
public:
    static inline Ref<ExpeditionViewController> instance;

    Ref<Object> View;

    void Init();
    void OpenView();
    void UpdateView();

    void OnCreate() override;
};

}  // namespace game
