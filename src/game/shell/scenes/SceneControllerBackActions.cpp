// What the back key closes, and the pop-ups that follow each other.
#include "engine/views/layout/Canvas.h"
#include "game/shell/audio/AudioManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

int SceneController::AddBackAction(const Ref<Entity>& owner, std::function<void()> close) {
    BackAction entry;
    entry.token = ++lastToken;
    entry.owner = owner;
    entry.hasOwner = owner.IsSet();
    entry.close = std::move(close);
    entry.isQueued = !QueueActions.empty();
    if (entry.isQueued) ++queueActionIndex;
    backActions.insert(backActions.begin(), std::move(entry));
    return lastToken;
}

void SceneController::BackActionStackRemove(int token) {
    const auto found =
        std::find_if(backActions.begin(), backActions.end(), [token](const BackAction& entry) { return entry.token == token; });
    if (found == backActions.end()) return;
    AudioManager::Play("ButtonPress");
    TakeOut(found);
}

void SceneController::BackActionStackRemove() {
    SkipOrphans();
    if (!backActions.empty()) BackActionStackRemove(backActions.front().token);
    else AudioManager::Play("ButtonPress");
}

void SceneController::TakeOut(std::vector<BackAction>::iterator entry) {
    const bool isQueued = entry->isQueued;
    backActions.erase(entry);
    if (isQueued && --queueActionIndex == 0) RunQueuedAction();
}

// A pop-up that went without closing, as one whose scene has ended.
void SceneController::SkipOrphans() {
    for (;;) {
        const auto orphan =
            std::find_if(backActions.begin(), backActions.end(), [](const BackAction& entry) { return entry.hasOwner && !entry.owner; });
        if (orphan == backActions.end()) return;
        TakeOut(orphan);
    }
}

// That of the canvas which the view lies on. None for what isn't on the screen, as a manager.
static std::optional<int> ScreenOrder(const Ref<Entity>& owner) {
    const Ref<Component> component = owner.As<Component>();
    Ref<Object> at = component ? component->object : owner.As<Object>();
    if (!at || !at->Active()) return std::nullopt;
    for (; at; at = at->Parent()) {
        const Ref<Canvas> canvas = at->GetComponent<Canvas>();
        if (canvas && canvas->order != Canvas::AS_PARENT) return canvas->order;
    }
    return std::nullopt;
}

// The newest, unless an older view covers it.
SceneController::BackAction SceneController::TopmostBackAction() const {
    const BackAction* top = &backActions.front();
    std::optional<int> order = ScreenOrder(top->owner);
    for (const BackAction& entry : backActions) {
        const std::optional<int> its = ScreenOrder(entry.owner);
        if (!order || !its || *its <= *order) continue;
        top = &entry;
        order = its;
    }
    return *top;
}

void SceneController::RunNewestBackAction() {
    SkipOrphans();
    while (!backActions.empty()) {
        const BackAction newest = TopmostBackAction();
        try {
            newest.close();
            return;
        } catch (const std::exception& error) {
            Log::Error(std::string("~~~ ") + error.what());
        }
        BackActionStackRemove(newest.token);
    }
}

void SceneController::ClearBackActions() {
    backActions.clear();
    queueActionIndex = 0;
}

void SceneController::ClearAllPopUpByBackAction() {
    SkipOrphans();
    for (std::size_t above = backActions.empty() ? 0 : backActions.size() - 1; above > 0; --above) RunNewestBackAction();
}

void SceneController::AddQueueAction(std::vector<std::function<void()>> actions) {
    if (QueueActions.empty()) {
        queueActionIndex = 0;
        for (BackAction& entry : backActions) entry.isQueued = false;
    }
    for (std::function<void()>& action : actions) QueueActions.push_back(std::move(action));
}

void SceneController::RunQueuedAction() {
    while (!QueueActions.empty()) {
        const std::function<void()> next = QueueActions.front();
        const bool isOpening = World::Try(object, next);                      // still in the queue, so that what it opens is counted
        if (!QueueActions.empty()) QueueActions.erase(QueueActions.begin());  // it may have changed the scene
        if (isOpening) return;
    }
}

}  // namespace game
