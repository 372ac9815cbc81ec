#include "game/run/hud/InGameMessage.h"

#include "engine/content/Content.h"
#include "engine/drawing/Camera.h"
#include "engine/text/Texts.h"
#include "engine/views/Views.h"
#include "game/combat/units/Character.h"

namespace game {

REGISTER(InGameMessage);

void InGameMessage::Init(const std::string& msg, const glm::vec3& pos, const glm::vec3& fromTarget, const Ref<Character>& target,
                         float time) {
    LockedTarget = target ? target->object : nullptr;
    offset = fromTarget;
    place = pos;
    if (!standsInWorld) object->SetPosition(pos);
    MessageText->text = msg;
    StartRoutine(DestroyCountDown(time == 0 ? SecondsToRead(msg) : time));
}

void InGameMessage::AdjustMessagePosition(MessageShowLocation location) {
    const auto put = [rect = GetComponent<Rect>()](float height, float units) {
        rect->SetAnchors({0.5f, height}, {0.5f, height});
        rect->SetPosition({0, units});
    };
    switch (location) {
        case MessageShowLocation::MainCanvasBottomCenter: return put(0, 400);
        case MessageShowLocation::MainCanvasTopCenter: return put(1, -400);
        case MessageShowLocation::MainCanvasCenterUpper: return put(0.5f, 250);
        case MessageShowLocation::MainCanvasCenterLower: return put(0.5f, -200);
        default: return;
    }
}

// It stays readable when its speaker is at the edge of the screen.
void InGameMessage::OnLateUpdate() {
    constexpr glm::vec2 MARGIN{20, 260};  // units; the display's bars lie above
    const Ref<Camera> camera = Camera::Main();
    if (!standsInWorld || !camera) return;
    if (LockedTarget) place = LockedTarget->Position() + offset;
    const Ref<Rect> rect = GetComponent<Rect>();
    const glm::vec2 room = glm::max((camera->Size() - rect->Size()) * 0.5f - MARGIN, glm::vec2(0));
    rect->Follow(glm::clamp(glm::vec2(camera->WorldToScreen(place)) - camera->Size() * 0.5f, -room, room));
}

void InGameMessage::ForceEndMessage() {
    StopAllRoutines();
    StartRoutine(DestroyCountDown(0.1f));
}

Routine InGameMessage::DestroyCountDown(float time) {
    co_await Seconds(time);
    object->SetActive(false);
    CallLater(1, [this] {
        if (!Content::ReleaseInstance(object)) Destroy(object);
    });
}

void InGameMessage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(MessageText, standsInWorld);
}

}  // namespace game
