#pragma once

#include "game/Prelude.h"

namespace game {

namespace detail {
// `fill` answers false when the view lacks the component that was asked for.
bool OpenView(const std::string& key, const Ref<Object>& parent, const Ref<Entity>& owner, std::function<bool(Object&)> fill,
              std::function<void()> failed);
Ref<Object> PopUpParent();
}  // namespace detail

// Makes the view `key` under `parent` and hands its T to `fill`, in a later frame.
//
// Until then the player's input and the back key are held, and asking again for the same view and owner is ignored and
// answers false. When the view can't be made, or `fill` throws, nothing of it stays, the player is told and `failed` runs.
// When the owner has gone meanwhile, nothing is made and neither function runs: both may use the owner's `this`.
template <class T>
bool Open(const std::string& key, const Ref<Object>& parent, const Ref<Entity>& owner, std::function<void(T&)> fill = {},
          std::function<void()> failed = {}) {
    const auto fillView = [fill = std::move(fill)](Object& view) {
        const Ref<T> controller = view.GetComponent<T>();
        if (!controller) return false;
        if (fill) fill(*controller);  // which may close it at once
        return true;
    };
    return detail::OpenView(key, parent, owner, fillView, std::move(failed));
}

// The same over everything else, in the safe area.
template <class T>
bool OpenPopUp(const std::string& key, const Ref<Entity>& owner, std::function<void(T&)> fill, std::function<void()> failed = {}) {
    return Open<T>(key, detail::PopUpParent(), owner, std::move(fill), std::move(failed));
}

// For a pop-up that needs nothing but its Init().
template <class T> bool OpenPopUp(const std::string& key, const Ref<Entity>& owner) {
    return OpenPopUp<T>(key, owner, [](T& view) { view.Init(); });
}

}  // namespace game
