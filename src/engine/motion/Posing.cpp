#include "engine/motion/Posing.h"

#include <algorithm>

namespace engine {

namespace {
glm::vec4 Pack(const glm::quat& q) { return {q.x, q.y, q.z, q.w}; }
glm::quat Unpack(const glm::vec4& v) { return {v.w, v.x, v.y, v.z}; }
}  // namespace

int Posing::Find(const Clip::Part& wanted) {
    const Ref<Object> object = wanted.path == "self"                        ? root
                               : wanted.path.find('/') == std::string::npos ? root->FindDeep(wanted.path)
                                                                            : root->Child(wanted.path);
    if (!object) return -1;
    Part part{object, Kind::Value, std::nullopt, glm::vec4(0)};
    if (wanted.value == "position") {
        part.value = MotionValue::Find(object, "anchored");  // widgets have their place there
        part.kind = part.value ? Kind::Place : Kind::Position;
        part.rest = part.value ? part.value->Get() : glm::vec4(object->LocalPosition(), 0);
    } else if (wanted.value == "rotation") {
        part.kind = Kind::Rotation;
        part.rest = Pack(object->LocalRotation());
    } else if (wanted.value == "scale") {
        part.kind = Kind::Scale;
        part.rest = glm::vec4(object->LocalScale(), 0);
    } else if (wanted.value == "active") {
        part.kind = Kind::Active;
        part.rest.x = object->ActiveSelf() ? 1 : 0;
    } else {
        part.value = MotionValue::Find(object, wanted.value);
        if (!part.value) {
            Log::Fault("a clip moves " + wanted.value + ", which " + object->Path() + " doesn't have");
            return -1;
        }
        part.rest = part.value->Get();
    }
    for (std::size_t i = 0; i < parts.size(); ++i)
        if (parts[i].object == object && parts[i].kind == part.kind &&
            (part.kind != Kind::Value || parts[i].value->value == part.value->value))
            return static_cast<int>(i);
    parts.push_back(std::move(part));
    return static_cast<int>(parts.size()) - 1;
}

void Posing::Bind(const std::shared_ptr<const Clip>& clip) {
    if (!clip || Of(*clip)) return;
    Binding binding{clip, {}};
    for (const Clip::Part& part : clip->parts) binding.parts.push_back(Find(part));
    bindings.push_back(std::move(binding));
}

const Posing::Binding* Posing::Of(const Clip& clip) const {
    for (const Binding& binding : bindings)
        if (binding.clip.get() == &clip) return &binding;
    return nullptr;
}

// Positions are offsets, rotations and scales factors of the rest; all other values stand for themselves.
glm::vec4 Posing::Neutral(const Part& part) {
    switch (part.kind) {
        case Kind::Position:
        case Kind::Place: return glm::vec4(0);
        case Kind::Rotation: return {0, 0, 0, 1};
        case Kind::Scale: return glm::vec4(1);
        default: return part.rest;
    }
}

void Posing::Rest(Pose& pose) const {
    pose.clear();
    for (const Part& part : parts) pose.push_back(Neutral(part));
}

glm::vec4 Posing::Blend(const Part& part, const glm::vec4& from, const glm::vec4& to, float share) const {
    if (share >= 1) return to;
    if (part.kind == Kind::Rotation) return Pack(glm::slerp(Unpack(from), Unpack(to), share));
    if (part.kind == Kind::Active) return share > 0 ? to : from;
    return glm::mix(from, to, share);
}

void Posing::Mix(Pose& pose, const Clip& clip, double seconds, float share) const {
    const Binding* binding = Of(clip);
    if (!binding) return;
    for (std::size_t i = 0; i < clip.parts.size(); ++i) {
        const int index = binding->parts[i];
        if (index < 0) continue;
        const Part& part = parts[static_cast<std::size_t>(index)];
        glm::vec4 value = clip.ValueOf(clip.parts[i], seconds);
        if (part.kind == Kind::Scale && value.y == 0 && value.z == 0) value = glm::vec4(value.x);  // one number for all axes
        if (part.kind == Kind::Rotation) value = Pack(RotationOf(glm::vec3(value)));
        else if (clip.parts[i].track.keys.empty()) value += Neutral(part);  // swings around its rest
        glm::vec4& now = pose[static_cast<std::size_t>(index)];
        now = Blend(part, now, value, share);
    }
}

void Posing::Mix(Pose& pose, const Pose& over, float share) const {
    for (std::size_t i = 0; i < parts.size(); ++i) pose[i] = Blend(parts[i], pose[i], over[i], share);
}

void Posing::Set(const Part& part, const glm::vec4& value) const {
    if (!part.object) return;
    switch (part.kind) {
        case Kind::Position: part.object->SetLocalPosition(glm::vec3(part.rest + value)); break;
        case Kind::Rotation: {
            const glm::quat next = Unpack(part.rest) * Unpack(value);
            if (next != part.object->LocalRotation()) part.object->SetLocalRotation(next);
            break;
        }
        case Kind::Scale: part.object->SetLocalScale(glm::vec3(part.rest * value)); break;
        case Kind::Active: part.object->SetActive(value.x >= 0.5f); break;
        case Kind::Place:
            if (part.value->component) part.value->Set(part.rest + value);
            break;
        case Kind::Value:
            if (part.value->component) part.value->Set(value);
            break;
    }
}

void Posing::Show(const Pose& pose) const {
    for (std::size_t i = 0; i < parts.size() && i < pose.size(); ++i) Set(parts[i], pose[i]);
}

void Posing::Show(const Clip& clip, double seconds) const {
    const Binding* binding = Of(clip);
    if (!binding) return;
    static Pose pose;
    Rest(pose);
    Mix(pose, clip, seconds);
    for (const int index : binding->parts)
        if (index >= 0) Set(parts[static_cast<std::size_t>(index)], pose[static_cast<std::size_t>(index)]);
}

}  // namespace engine
