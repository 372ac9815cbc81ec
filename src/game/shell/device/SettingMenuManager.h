#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace game {

// The device's settings: kept in the preferences store and applied from there.
class SettingMenuManager : public Component {
public:
    static inline bool isSoundOn = false;
    static inline bool isMusicOn = false;
    static inline bool isHapticOn = false;
    static inline bool isHighQuality = false;
    static inline bool isNotificationOn = false;
    static inline bool isHighFPS = false;

    static Ref<SettingMenuManager> Instance();  // made when there is none

    static void Init(bool force);   // applies the stored settings: once, unless forced
    void InitView();                // the title or a run begins
    void ButtonOnPress(int index);  // 0 music, 1 effects, 2 vibration, 3 quality, 4 notifications, 5 frame rate
    void ChangeLanguage(const std::string& LanguageName);

    static void SetQuality(bool isHigh);
    static void SetFPS(bool isHigh);
    static void SetNotificationSwitch(bool enable);
    void ChangeSoundSwitch();
    void ChangeMusicSwitch();
    void ChangeHapticSwitch();
    void ChangeQualitySwitch() { SetQuality(!isHighQuality); }
    void ChangeFPSSwitch() { SetFPS(!isHighFPS); }
    void ChangeNotificationSwitch();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    static inline Ref<SettingMenuManager> _instance;
    static inline bool isInited = false;
};

}  // namespace game
