#pragma once

#include <string>
#include <vector>

#include "engine/views/widgets/Button.h"

namespace engine {

// Shows one of several options; a tap opens their list above everything else.
class Dropdown : public Button {
public:
    std::vector<std::string> options;
    Event<int> changed;

    int Selected() const { return selected; }
    void Select(int index);  // tells `changed` if it is new; out of range: nothing
    void SelectQuietly(int index);

    bool IsOpen() const { return static_cast<bool>(list); }
    void Open();
    void Close();

    void Paint(Brush& brush) override;
    void OnCreate() override;
    std::string ReadOut() override;
    void OnDisable() override;
    void Describe(Fields& f) override;

protected:
    void Clicked() override;

private:
    int selected = 0;
    Ref<Object> list;
};

}  // namespace engine
