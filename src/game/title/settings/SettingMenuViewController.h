#pragma once

#include <vector>

#include "game/shell/screens/PopUpViewBase.h"

namespace game {

// The settings panel, while it is open. Of each pair of objects the first is shown for off, the second for on.
class SettingMenuViewController : public PopUpViewBase {
public:
    static inline Ref<SettingMenuViewController> instance;

    std::vector<Ref<Object>> SettingSoundButtons;
    std::vector<Ref<Object>> SettingMusicButtons;
    std::vector<Ref<Object>> SettingHapticButtons;
    std::vector<Ref<Object>> SettingQualityButtons;
    std::vector<Ref<Object>> SettingFPSButtons;
    std::vector<Ref<Object>> SettingNotificationButtons;

    void SetUpView();
    void SettingButtonOnPress(int index);  // as SettingMenuManager::ButtonOnPress counts

    void OnCreate() override;
    void Describe(Fields& f) override;
};

}  // namespace game
