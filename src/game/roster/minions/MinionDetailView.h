#pragma once

#include <memory>

#include "game/shell/screens/BackEntry.h"

namespace game {

class MinionScriptData;

// The card of a minion in full.
class MinionDetailView : public Component {
public:
    Ref<Object> NewLabelObject;

    virtual void InitView(const std::shared_ptr<MinionScriptData>& data, bool showUpgrade, int level, int playerLevel);

    void Close();

    void Describe(Fields& f) override;

private:
    BackEntry back;
};

}  // namespace game
