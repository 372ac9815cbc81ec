// Every map that there is, as the party would meet it.
#include <gtest/gtest.h>

#include <set>

#include "engine/content/Content.h"
#include "engine/content/Library.h"
#include "engine/content/Node.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/text/Translations.h"
#include "game/Managers.h"
#include "game/combat/enemies/Boss.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/data/tables/Tables.h"
#include "game/run/hud/ConditionalTrigger.h"
#include "game/run/items/MapItem.h"
#include "game/run/levels/MapEndPoint.h"
#include "game/run/mapkit/Scenery.h"
#include "game/run/maps/MapData.h"
#include "game/run/rooms/Room.h"
#include "game/shell/screens/ReferenceAssets.h"

using namespace game;

namespace {

class MapCheck {
public:
    explicit MapCheck(const Ref<Object>& original)
        : map(Instantiate(original)), start(map->GetComponent<MapData>()->spawnPoint->Position()) {}
    ~MapCheck() { DestroyAtOnce(map); }

    std::set<std::string> Mistakes() {
        const Ref<MapEndPoint> portal = map->GetComponentInChildren<MapEndPoint>();
        if (!portal) return {"it has no exit"};
        exit = portal->object->Position();
        CheckReach<MapEndPoint>(*map, start);
        CheckReach<Enemy>(*map, start);
        CheckReach<MapItem>(*map, start);
        CheckReach<Room>(*map, start);
        CheckWalls();
        for (const Ref<EnemySpawnRoom>& room : map->GetComponentsInChildren<EnemySpawnRoom>()) CheckRoom(*room);
        for (const Ref<ConditionalTrigger>& remark : map->GetComponentsInChildren<ConditionalTrigger>()) CheckRemark(*remark);
        if (const Ref<Scenery> scenery = map->GetComponentInChildren<Scenery>()) scenery->Things();
        return mistakes;
    }

private:
    static bool Leads(const glm::vec3& from, const glm::vec3& to) { return Navigation::FindPath(from, to).Complete(); }

    // Places on the ground, about a metre apart, under a box and so many metres around it.
    static std::vector<glm::vec3> GroundUnder(const BoxCollider& box, float around) {
        const glm::vec3 middle = box.WorldCenter(), half = box.Size() / 2.f + around;
        const glm::vec3 step = 2.f * half / glm::ceil(2.f * half);
        std::vector<glm::vec3> places;
        for (float x = -half.x; x < half.x + 0.01f; x += step.x)
            for (float z = -half.z; z < half.z + 0.01f; z += step.z)
                if (const auto ground = Navigation::NearestPoint({middle.x + x, 0, middle.z + z}, 0.3f)) places.push_back(*ground);
        return places;
    }

    template <class T> void CheckReach(const Object& holder, const glm::vec3& from) {
        for (const Ref<T>& thing : holder.GetComponentsInChildren<T>()) {
            const glm::vec3 place = thing->object->Position();
            if (!Navigation::HasGround(place, 0.3f) || !Leads(from, place)) mistakes.insert(thing->object->name + " can't be reached");
        }
    }

    // A push in any direction ends at a wall, with ground before it.
    void CheckWalls() {
        const int walls = ReferenceAssets::WORLD_AND_PROP_LAYER | Layers::Mask({"Brink"});
        const glm::vec3 up(0, 0.5f, 0);
        for (const Ref<BoxCollider>& floor : map->GetComponentsInChildren<BoxCollider>()) {
            if (floor->object->layer != Layers::Named("Ground")) continue;
            for (const glm::vec3& place : GroundUnder(*floor, -0.45f)) {
                for (float degrees = 10; degrees < 360; degrees += 90) {
                    const glm::vec3 way = RotationOf({0, degrees, 0}) * glm::vec3(0, 0, 1);
                    const RayHit wall = Physics::Ray(place + up, way, 200, walls);
                    if (!wall || !Physics::Ray(wall.point - way * 0.1f, -up, 2, ReferenceAssets::GROUND_LAYER))
                        mistakes.insert("the party can be pushed off it");
                }
            }
        }
    }

    void CheckRoom(EnemySpawnRoom& room) {
        const std::string& name = room.object->name;
        for (const Ref<Object>& wave : room.waves) {
            if (wave->ChildCount() == 0) mistakes.insert(name + " has an empty wave");
            if (wave->GetComponentInChildren<Boss>() && !room.waves.back()->GetComponentInChildren<Boss>())
                mistakes.insert(name + " goes on after its boss");
        }
        if (room.waves.empty()) mistakes.insert(name + " has no wave");
        if (!room.HasDoors()) return;
        if (CanBePassedBy(*room.object)) mistakes.insert(name + " can be passed by");

        constexpr float STRIDE = 1;  // metres from the leader's middle to where it may touch a trigger, in a dash
        const glm::vec3 middle = room.object->Position();
        for (const Ref<ClipPlayer>& door : room.BlockDoorAnims) door->Freeze("BridgeDisable", 1);
        if (Leads(middle, start)) mistakes.insert(name + " doesn't hold the party");
        CheckReach<Enemy>(*room.object, middle);
        for (const Ref<BoxCollider>& trigger : room.object->GetComponents<BoxCollider>())
            for (const glm::vec3& place : GroundUnder(*trigger, STRIDE))
                if (!Leads(place, middle)) mistakes.insert(name + " can shut the leader out");
        for (const Ref<ClipPlayer>& door : room.BlockDoorAnims) door->Freeze("BridgeEnable", 1);
    }

    bool CanBePassedBy(const Object& place) const {
        const Ref<Object> blocks = Object::Create("blocks");
        for (const Ref<BoxCollider>& trigger : place.GetComponents<BoxCollider>()) {
            const Ref<NavigationObstacle> block = blocks->AddComponent<NavigationObstacle>();
            block->center = trigger->WorldCenter();
            block->size = trigger->Size();
        }
        const bool passes = Navigation::HasGround(exit, 0.3f) && Leads(start, exit);
        DestroyAtOnce(blocks);
        return passes;
    }

    // It waits where all pass by, but for what only a foe hears, and not where they still have to fight.
    void CheckRemark(const ConditionalTrigger& remark) {
        for (const ConditionalAction& line : remark.actions) {
            if (!Translations::Has(line.MessageKey)) mistakes.insert("nobody has written " + line.MessageKey);
            if (line.condition != ConditionalAction::Condition::EnemyExist && CanBePassedBy(*remark.object))
                mistakes.insert("not everybody hears " + line.MessageKey);
        }
        const Ref<BoxCollider> line = remark.GetComponent<BoxCollider>();
        const auto isAcross = [&line](const BoxCollider& box) {
            const glm::vec3 apart = glm::abs(line->WorldCenter() - box.WorldCenter()), reach = (line->Size() + box.Size()) / 2.f;
            return apart.x < reach.x && apart.z < reach.z;
        };
        for (const Ref<EnemySpawnRoom>& room : map->GetComponentsInChildren<EnemySpawnRoom>())
            for (const Ref<BoxCollider>& trigger : room->object->GetComponents<BoxCollider>())
                if (room->HasDoors() && room->object->name != "room1" && isAcross(*trigger))
                    mistakes.insert("somebody talks in the fight of " + room->object->name);
    }

    const Ref<Object> map;
    const glm::vec3 start;
    glm::vec3 exit{0};
    std::set<std::string> mistakes;
};

TEST(Maps, AllCanBePlayedThroughAndHoldTheParty) {
    std::set<std::string> plans;
    for (const std::string& key : Content::Keys("templates")) {
        if (!Library::TemplateFile(key)->path.starts_with("templates/maps/")) continue;
        std::shared_ptr<const Value> keeper;
        const Value& written = Library::Entry(*Library::TemplateFile(key), key, keeper);
        if (written.Find("use") && !written.Find("children")) continue;  // another map under a second name
        EXPECT_EQ(MapCheck(Content::GetTemplate(key)).Mistakes(), std::set<std::string>()) << key;
        plans.insert(key);
    }
    EXPECT_TRUE(plans.contains("Tutorial"));
}

// A line has one map, since no run has a map twice.
TEST(Maps, EachRemarkIsSaidOnceAndByWhomAPlayerCanHave) {
    Managers managers;
    const auto minions = Tables::Get<MinionDatabase>();
    const auto heroes = Tables::Get<HeroDatabase>();
    std::set<std::string> said;
    for (const std::string& key : Content::Keys("templates")) {
        if (!key.starts_with("Remark_")) continue;
        for (const Ref<ConditionalTrigger>& remark : Content::GetTemplate(key)->GetComponentsInChildren<ConditionalTrigger>()) {
            EXPECT_FALSE(remark->actions.empty()) << key;
            for (const ConditionalAction& line : remark->actions) {
                EXPECT_TRUE(said.insert(line.MessageKey).second) << line.MessageKey;
                const int id = line.conditionTargetID;
                if (line.condition == ConditionalAction::Condition::HeroExist) {
                    EXPECT_TRUE(heroes->datas.Has(id)) << line.MessageKey;
                } else if (line.condition == ConditionalAction::Condition::MinionExist) {
                    EXPECT_TRUE(minions->datas.Has(id) && minions->datas[id]->rare != CharacterRarity::NotAvailable) << line.MessageKey;
                }
            }
        }
    }
    EXPECT_FALSE(said.empty());
}

}  // namespace
