#include "services/embedded/store/EmbeddedAdverts.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/views/Views.h"
#include "services/Conditions.h"
#include "services/Device.h"

namespace services {

using namespace engine;

namespace {
class AdvertPage : public Component {
public:
    int seconds = 5;  // until the reward is earned
    Ref<Text> countDown;
    Ref<Object> takeButton;
    Adverts::Listener listener;

    void Close() {
        // A game that ends has no later frame in which a reward that comes first could be given.
        const bool isLate = Conditions::advert == Conditions::Advert::Late || World::quitting;
        Destroy(object);
        if (isEarned && !isLate) listener.rewarded();
        listener.closed();
        if (isEarned && isLate) listener.rewarded();
    }
    void OnQuit() override {
        if (isEarned) Close();
    }
    void OnStart() override { StartRoutine(Play()); }
    void OnUpdate() override {
        if (Input::Back()) Close();
    }
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(seconds, countDown, takeButton);
        CALLS(Close);
    }

private:
    Routine Play() {
        constexpr int NO_FILL = 509;  // the code of an advert that doesn't come
        const Conditions::Advert outcome = Conditions::advert;
        if (outcome == Conditions::Advert::Fail) {
            Destroy(object);
            listener.failed(NO_FILL);
            co_return;
        }
        for (int left = outcome == Conditions::Advert::Page ? seconds : 0; left > 0; --left) {
            countDown->SetTerm("Advert_CountDown", {std::to_string(left)});
            co_await RealSeconds(1);
        }
        countDown->SetTerm("Advert_Earned");
        takeButton->SetActive(true);
        isEarned = true;
        if (outcome != Conditions::Advert::Page) Close();
    }

    bool isEarned = false;
};
REGISTER(AdvertPage);
}  // namespace

void EmbeddedAdverts::Init(const std::string&, Listener next) { listener = std::move(next); }

bool EmbeddedAdverts::HasVideo() const { return listener.closed && Device::hasNetwork && Conditions::advert != Conditions::Advert::None; }

void EmbeddedAdverts::Show(const std::string& placement) {
    Log::Info("advert: " + placement);
    const Ref<Object> page = Instantiate(Content::GetTemplate("AdvertPage"));
    KeepAcrossScenes(page);
    page->GetComponent<AdvertPage>()->listener = listener;
}

}  // namespace services
