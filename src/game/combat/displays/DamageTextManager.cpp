// Where the texts over units are shown.
#include "engine/drawing/Camera.h"
#include "engine/views/layout/Rect.h"
#include "engine/views/widgets/Text.h"
#include "game/combat/displays/DamageText.h"
#include "game/combat/enemies/Boss.h"
#include "game/control/input/InputController.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/scenes/PoolingManager.h"

namespace game {

REGISTER(DamageTextManager);

void DamageTextManager::OnCreate() { instance = this; }

Ref<DamageText> DamageTextManager::Show(const glm::vec3& position) {
    if (!QuestManager::instance || !QuestManager::instance->DamageTextPrefab) return nullptr;
    const Ref<Object> item = PoolingManager::instance->GetGameObject(QuestManager::instance->DamageTextPrefab, object);
    const Ref<DamageText> text = item->GetComponent<DamageText>();
    text->place = text->from = position;
    text->parting = glm::vec2(0);
    text->column = 0;
    goesRight = !goesRight;
    text->way = goesRight ? 1 : -1;
    item->SetActive(true);
    if (const Ref<Rect> rect = text->GetComponent<Rect>()) rect->SetPosition(OnScreen(position));
    return text;
}

glm::vec2 DamageTextManager::OnScreen(const glm::vec3& place) const {
    const Ref<Camera> camera = Camera::Main();
    const Ref<Rect> canvas = GetComponent<Rect>();
    if (!camera || !canvas) return glm::vec2(0);
    return (glm::vec2(camera->WorldToScreen(place)) / camera->Size() - 0.5f) * canvas->Size();
}

void DamageTextManager::OnLateUpdate() {
    constexpr float SHARE = 0.5f;  // of the way to its room, in each frame
    FindFaces();
    taken.clear();
    for (int i = 0; i < object->ChildCount(); ++i) {
        const Ref<DamageText> text = object->Child(i)->GetComponent<DamageText>();
        const Ref<Rect> rect = text ? text->GetComponent<Rect>() : nullptr;
        if (!rect || !text->TextUI) continue;
        const glm::vec2 at{OnScreen(text->from).x, OnScreen(text->place).y}, size = text->TextUI->NaturalSize(Rect::AUTO);
        taken.push_back(FindRoom({at, size * glm::vec2(0.5f, 0.4f)}, *text));
        text->parting += (taken.back().centre - at - text->parting) * SHARE;
        rect->Follow(at + text->parting);
    }
}

bool DamageTextManager::CoversFace(const glm::vec2& centre, const glm::vec2& half, bool leaderToo) const {
    return std::any_of(faces.begin() + (leaderToo || faces.empty() ? 0 : 1), faces.end(),
                       [&](const Area& face) { return glm::all(glm::lessThan(glm::abs(centre - face.centre), half + face.half)); });
}

void DamageTextManager::FindFaces() {
    constexpr float BOSS = 0.9f;              // metres from the middle of its face to the edge
    constexpr glm::vec2 LEADER{0.35f, 0.5f};  // half of the whole body
    constexpr glm::vec3 MIDDLE{0, 0.55f, 0};  // of the leader, over the ground
    faces.clear();
    const Ref<Camera> camera = Camera::Main();
    const Ref<Character> leader = InputController::Leader();
    if (!camera || !leader) return;
    const glm::vec3 middle = leader->object->Position() + MIDDLE;
    const float metre = glm::distance(OnScreen(middle), OnScreen(middle + camera->object->Right()));
    faces.push_back({OnScreen(middle), LEADER * metre});

    const Ref<Boss> boss = QuestManager::instance ? QuestManager::instance->lastBoss : nullptr;
    if (!boss || boss->isDying) return;
    if (!bossEye || !bossEye->IsUnder(boss->object)) bossEye = boss->object->FindDeep("EyeL");
    if (bossEye) faces.push_back({OnScreen(bossEye->Position()), glm::vec2(BOSS * metre)});
}

// Beside the faces that it would pass as it rises, and below those that were there before it.
DamageTextManager::Area DamageTextManager::FindRoom(Area area, DamageText& text) const {
    constexpr float RISE = 170, WIDE = 100;  // units that it rises, and from one column to the next
    constexpr int COLUMNS = 4;
    const auto areApart = [](float a, float b, float least) { return std::abs(a - b) >= least; };
    const float from = OnScreen(text.from).y;
    for (int round = 0; round < 2; ++round)
        for (const Area& face : faces) {
            const float least = area.half.x + face.half.x, high = area.half.y + face.half.y, over = from - face.centre.y;
            if (over > high || over < -high - RISE || areApart(area.centre.x, face.centre.x, least)) continue;
            area.centre.x = face.centre.x + text.way * least;
        }
    const glm::vec2 wanted = area.centre;
    for (;; ++text.column) {
        area.centre = wanted + glm::vec2(text.way * WIDE * static_cast<float>(text.column), 0);
        for (const Area& other : taken)
            if (!areApart(area.centre.x, other.centre.x, area.half.x + other.half.x) &&
                !areApart(area.centre.y, other.centre.y, area.half.y + other.half.y))
                area.centre.y = other.centre.y - other.half.y - area.half.y;
        if (area.centre.y >= std::min(from, wanted.y) - 2 * area.half.y || text.column == COLUMNS - 1) return area;
    }
}

}  // namespace game
