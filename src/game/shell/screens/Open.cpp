#include "game/shell/screens/Open.h"

#include "engine/content/Content.h"
#include "engine/records/CommonOperations.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

namespace {

// A view on its way. It lives in the callback of its load, so it ends also when that is dropped.
struct Opening {
    std::string key;
    Ref<Entity> owner;
    std::shared_ptr<UIHold> hold;
};

std::vector<std::weak_ptr<Opening>> openings;

bool IsOpening(const std::string& key, const Ref<Entity>& owner) {
    std::erase_if(openings, [](const std::weak_ptr<Opening>& entry) { return entry.expired(); });
    return std::ranges::any_of(openings, [&](const std::weak_ptr<Opening>& entry) {
        const std::shared_ptr<Opening> opening = entry.lock();
        return opening->key == key && opening->owner == owner;
    });
}

bool FillOrRelease(const ContentHandle& made, const std::function<bool(Object&)>& fill) {
    if (made.Failed()) return false;
    const Ref<Object> view = made.GetObject();
    const bool isFilled = World::Try(view, [&] {
        if (!fill(*view)) throw std::runtime_error(made.Key() + " lacks the component that it was opened for");
    });
    if (!isFilled) Content::ReleaseInstance(view);
    return isFilled;
}

// For buttons, clips and events: "click": ["OpenPopUp", "DailyGiftPopUp"].
[[maybe_unused]] const bool isEntered =
    CommonOperations()
        .emplace("OpenPopUp", [](const Ref<Component>& caller, const Value& key) { OpenPopUp<PopUpViewBase>(key.Text(), caller); })
        .second;

}  // namespace

Ref<Object> detail::PopUpParent() { return ReferenceAssets::instance->SafetyArea; }

bool detail::OpenView(const std::string& key, const Ref<Object>& parent, const Ref<Entity>& owner, std::function<bool(Object&)> fill,
                      std::function<void()> failed) {
    if (IsOpening(key, owner)) return false;
    const Ref<ReferenceAssets> assets = ReferenceAssets::instance;
    auto opening = std::make_shared<Opening>(Opening{key, owner, assets->HoldUI(owner)});
    openings.push_back(opening);
    Content::Instantiate(
        key, parent, owner,
        [assets, opening = std::move(opening), fill = std::move(fill), failed = std::move(failed)](const ContentHandle& made) mutable {
            opening.reset();  // first: what follows may open this view again
            if (FillOrRelease(made, fill)) return;
            if (assets) assets->DisplayFailureMessage("Msg_LoadingError", /*isSuccess=*/false);
            if (failed) failed();
        });
    return true;
}

}  // namespace game
