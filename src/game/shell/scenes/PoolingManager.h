#pragma once

#include <deque>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "game/Prelude.h"

namespace game {

// Keeps short-lived objects (effects, texts, projectiles, drops) for their next use. One for each scene that needs it.
//
// It never switches objects on or off: whoever gets one places and activates it. What it keeps waits
// under an inactive container.
class PoolingManager : public Component {
public:
    static inline Ref<PoolingManager> instance;

    Ref<Object> hideContainer;

    // Takes an object back. One that is here already stays as it is.
    void HideGameObject(const Ref<Object>& item);
    // A copy of the template, used before or new, at local position zero of `parent`.
    Ref<Object> GetGameObject(const Ref<Object>& original, const Ref<Object>& parent = nullptr);
    // The same by content key: at once when that is loaded, otherwise when its load completes.
    // When the load fails, only `failed` is called, and the next request tries again.
    using Callback = std::function<void(const Ref<Object>&)>;
    void GetGameObject(const std::string& assetKey, Callback cb, const Ref<Object>& parent = nullptr, std::function<void()> failed = {});
    void Init();  // makes the damage texts of a run before its first hit

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    struct PendingPoolingCall {
        Callback cb;
        Ref<Object> parent;
        std::function<void()> failed;
    };
    void TemplateLoaded(const std::string& assetKey, const ContentHandle& handle);

    std::unordered_map<std::string, std::deque<Ref<Object>>> dictPool;  // by template name, oldest first
    std::unordered_map<std::string, Ref<Object>> loadedAssetDict;
    std::unordered_map<std::string, std::vector<PendingPoolingCall>> pendingCall;
};

}  // namespace game
