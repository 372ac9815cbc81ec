#include "game/shell/scenes/PoolingManager.h"

#include "engine/content/Content.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/SceneController.h"

namespace game {

REGISTER(PoolingManager);

// A copy bears its template's name with "(Clone)" behind it.
static std::string TemplateName(const std::string& name) {
    constexpr std::size_t SUFFIX_LENGTH = 7;
    return name.size() > SUFFIX_LENGTH ? name.substr(0, name.size() - SUFFIX_LENGTH) : name;
}

void PoolingManager::OnCreate() {
    instance = this;
    if (!hideContainer) return;
    hideContainer->SetActive(false);  // keeps what waits in it out of sight, updates and contacts
    for (const Ref<Object>& item : hideContainer->Children()) dictPool[TemplateName(item->name)].push_back(item);
}

void PoolingManager::HideGameObject(const Ref<Object>& item) {
    if (!hideContainer || !item || item->Parent() == hideContainer) return;
    item->SetParent(hideContainer, Attach::KeepWorld);
    dictPool[TemplateName(item->name)].push_back(item);
}

Ref<Object> PoolingManager::GetGameObject(const Ref<Object>& original, const Ref<Object>& parent) {
    std::deque<Ref<Object>>& waiting = dictPool[original->name];
    while (!waiting.empty() && !waiting.front()) waiting.pop_front();
    if (waiting.empty()) return Instantiate(original, parent ? parent : object);

    const Ref<Object> item = waiting.front();
    waiting.pop_front();
    item->SetParent(parent ? parent : object, Attach::KeepWorld);
    if (parent) item->SetLocalPosition(glm::vec3(0));
    item->SetLocalScale(original->LocalScale());
    return item;
}

void PoolingManager::GetGameObject(const std::string& assetKey, Callback cb, const Ref<Object>& parent, std::function<void()> failed) {
    const auto loaded = loadedAssetDict.find(assetKey);
    if (loaded != loadedAssetDict.end()) {
        const Ref<Object> item = GetGameObject(loaded->second, parent);
        if (cb) cb(item);
        return;
    }
    std::vector<PendingPoolingCall>& pending = pendingCall[assetKey];
    pending.push_back({std::move(cb), parent, std::move(failed)});
    if (pending.size() == 1)
        Content::Load(assetKey, this, [this, assetKey](const ContentHandle& handle) { TemplateLoaded(assetKey, handle); });
}

void PoolingManager::TemplateLoaded(const std::string& assetKey, const ContentHandle& handle) {
    const std::vector<PendingPoolingCall> pending = std::exchange(pendingCall[assetKey], {});
    pendingCall.erase(assetKey);
    if (handle.Failed()) {  // the content has told why; the next request tries again
        for (const PendingPoolingCall& call : pending)
            if (call.failed) World::Try(object, call.failed);
        return;
    }
    SceneController::instance->releaseList.push_back(handle);
    loadedAssetDict.emplace(assetKey, handle.GetObject());
    for (const PendingPoolingCall& call : pending) {
        if (call.parent.IsSet() && !call.parent) continue;  // went while the template loaded
        World::Try(object, [&] {
            const Ref<Object> item = Instantiate(handle.GetObject(), call.parent ? call.parent : object);
            if (call.cb) call.cb(item);
        });
    }
}

void PoolingManager::Init() {
    if (!QuestManager::instance) return;
    constexpr int DAMAGE_TEXTS = 31;
    const Ref<Object> original = QuestManager::instance->DamageTextPrefab;
    std::vector<Ref<Object>> texts;
    for (int i = 0; i < DAMAGE_TEXTS; ++i) texts.push_back(GetGameObject(original));
    for (const Ref<Object>& text : texts) HideGameObject(text);
}

void PoolingManager::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(hideContainer);
}

}  // namespace game
