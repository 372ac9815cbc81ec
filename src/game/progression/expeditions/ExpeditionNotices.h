#pragma once

#include "game/Prelude.h"

namespace engine {
class Button;
}

namespace game {

struct BundleContent;

// Asks whether an expedition shall end at once.
class ExpeditionFastDoneViewController : public Component {
public:
    Ref<Button> BtnConfirm;
    Ref<Button> BtnCancel;

    void Init(bool fastDone, int gem);

    void Describe(Fields& f) override;
};

// Shows what an expedition has brought.
class ExpeditionDoneViewController : public Component {
public:
    Ref<Button> Btn_done;

    void Init(const std::vector<int>& memberIds, const std::vector<std::shared_ptr<BundleContent>>& rewards);

    void Describe(Fields& f) override;
};

}  // namespace game
