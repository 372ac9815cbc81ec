#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

namespace engine {

// A value of a kind of component that tweens and clips move by its name. One line each, in the component's source file:
//
//     static const MotionValue fill("fill", &Image::fill);
//     static const MotionValue size("size", &Rect::Size, &Rect::SetSize);
//
// Several kinds may share a name. Tweens expect "color" (four numbers), "alpha", "fill", "size" and "anchored" (two numbers).
class MotionValue {
public:
    template <class C, class T>
    MotionValue(std::string name, T C::* field)
        requires(!std::is_function_v<T>)
        : MotionValue(
              std::move(name), Numbers<T>(), &As<C>, [field](Component& at) { return Pack(static_cast<C&>(at).*field); },
              [field](Component& at, const glm::vec4& value) { static_cast<C&>(at).*field = Unpack<T>(value); }) {}
    template <class C, class G, class S>
    MotionValue(std::string name, G (C::*get)() const, void (C::*set)(S))
        : MotionValue(
              std::move(name), Numbers<std::decay_t<G>>(), &As<C>, [get](Component& at) { return Pack((static_cast<C&>(at).*get)()); },
              [set](Component& at, const glm::vec4& value) { (static_cast<C&>(at).*set)(Unpack<std::decay_t<S>>(value)); }) {}

    // The value of one component.
    struct Access {
        Ref<Component> component;
        const MotionValue* value;
        glm::vec4 Get() const { return value->get(*component); }
        void Set(const glm::vec4& to) const { value->set(*component, to); }
    };
    // Of a component, or of the first component of an object that has one.
    static std::optional<Access> Find(const Ref<Entity>& target, std::string_view name);

    std::string name;
    int numbers = 1;  // that it has, 1 to 4

private:
    using Test = bool (*)(Component&);
    using Get = std::function<glm::vec4(Component&)>;
    using Set = std::function<void(Component&, const glm::vec4&)>;
    MotionValue(std::string name, int numbers, Test test, Get get, Set set);

    template <class C> static bool As(Component& component) { return dynamic_cast<C*>(&component) != nullptr; }
    template <class T> static constexpr int Numbers() {
        if constexpr (std::is_arithmetic_v<T>) return 1;
        else return static_cast<int>(T::length());
    }
    template <class T> static glm::vec4 Pack(const T& value) {
        if constexpr (std::is_arithmetic_v<T>) return {static_cast<float>(value), 0, 0, 0};
        else if constexpr (T::length() == 2) return {value, 0, 0};
        else if constexpr (T::length() == 3) return {value, 0};
        else return value;
    }
    template <class T> static T Unpack(const glm::vec4& value) {
        if constexpr (std::is_arithmetic_v<T>) return static_cast<T>(value.x);
        else return T(value);
    }

    Test test;
    Get get;
    Set set;
};

}  // namespace engine
