#pragma once

#include "game/Prelude.h"
#include "game/shell/screens/BackEntry.h"

namespace game {

class AdsCell;

// Refills stamina for an advert or for gems. A scene makes it once, and shows and hides it afterwards.
class GetStaminaView : public Component {
public:
    static inline Ref<GetStaminaView> instance;
    static constexpr int MAX_COUNT_PER_DAY = 3;  // adverts

    Ref<AdsCell> GetStaminaButton;
    Ref<Text> RemainText;
    Ref<Text> BuyStaminaPriceText;

    static void Show();  // loads it where the scene has none yet
    void OpenView();
    void UpdateUI();
    static void GetStanima();  // the advert's reward, which may come when the view has gone
    void BuyStanima();
    void ClosePopUp();

    void OnCreate() override { instance = this; }
    void Describe(Fields& f) override;

private:
    static void AddStamina();

    BackEntry back;
};

}  // namespace game
