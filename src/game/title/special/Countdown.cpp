#include "game/title/special/Countdown.h"

#include "engine/text/DateTime.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

void Countdown::Start(const DateTime& until) {
    remaining = (until - FirebaseUtility::GetDateTime()).TotalSeconds();
    shown = -1;
}

void Countdown::Advance(double seconds, const Ref<Text>& text, const char* term) {
    if (!IsRunning()) return;
    remaining -= seconds;
    const int whole = static_cast<int>(std::clamp<double>(std::ceil(remaining), 0, std::numeric_limits<int>::max()));
    if (text && std::exchange(shown, whole) != whole)
        text->SetTerm(term, {ShopViewController::SecondToDateString(whole, /*shortForm=*/true)});
}

}  // namespace game
