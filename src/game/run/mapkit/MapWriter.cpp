// Writes out the whole template that a map's short form stands for: {"map": {"landscape": …, "plan": […], "rooms": {…}}}.
#include <map>

#include "engine/content/Content.h"
#include "engine/content/Node.h"
#include "game/run/mapkit/MapPlan.h"

namespace game {

namespace {

using Cell = MapPlan::Cell;
using Members = Value::Members;

Value Triple(const glm::vec3& v) { return Value::Array{v.x, v.y, v.z}; }

// `piece`: a template's key, or an object as templates write it; its own position counts from `place`.
Value Placed(const Value& piece, const glm::vec3& place) {
    Value node = piece.IsText() ? Value(Members{{"use", piece}}) : piece;
    glm::vec3 shift(0);
    if (const Value* own = node.Find("position")) FromValue(*own, shift);
    node.Set("position", Triple(place + shift));
    return node;
}

// From `bottom` to `top`, in metres above the ground, for an object that stands at `origin`.
Value::Array BoxesOver(const std::vector<MapPlan::Block>& blocks, float bottom, float top, const glm::vec3& origin = {}) {
    Value::Array boxes;
    for (const MapPlan::Block& block : blocks)
        boxes.push_back(Members{{"center", Triple(block.Middle() + glm::vec3(0, (bottom + top) / 2, 0) - origin)},
                                {"size", Triple({block.Size().x, top - bottom, block.Size().y})}});
    return boxes;
}

class MapWriter {
public:
    MapWriter(const Value& map, const Landscape& landscape, const std::vector<std::string>& rows)
        : map(map), landscape(landscape), plan(rows, landscape) {}

    Value Write() {
        const Cell start = plan.Only(MapPlan::START), exit = plan.Only(MapPlan::EXIT);
        children.Set("spawnPoint", Placed(Value::EmptyObject(), MapPlan::PlaceOf(start)));
        children.Set("exit", Placed("MapExit", MapPlan::PlaceOf(exit)));
        children.Set("scenery", Members{{"Scenery", Members{{"landscape", map["landscape"]}, {"plan", map["plan"]}}}});
        children.Set("sun", Members{{"use", landscape.sun}});
        AddAir();
        AddFloorAndWalls();
        AddDoors();
        AddPieces();
        AddRooms();
        return Members{{"use", "MapBase"}, {"children", std::move(children)}};
    }

private:
    static constexpr float HEIGHT = 7;  // metres, of walls and rooms: no coin gets on top of one
    // Cells between a door and its room's trigger, so that the leader is well inside when it closes.
    static constexpr int DOORWAY = 2;

    void AddAir() {
        constexpr int EVERY = 10;  // cells
        for (int y = EVERY / 2; !landscape.air.empty() && y < plan.Size().y + EVERY / 2; y += EVERY)
            children.Set(NextName("air"), Placed(landscape.air, MapPlan::PlaceOf({plan.Size().x / 2, y})));
    }

    void AddFloorAndWalls() {
        const auto isWalkable = [this](Cell cell) { return plan.IsWalkable(cell); };
        children.Set("floor", Members{{"layer", "Ground"}, {"BoxCollider", BoxesOver(plan.Blocks(isWalkable), -1, 0)}});
        for (const std::string layer : {"World", "Barrier", "Brink"}) {
            const auto blocks = plan.Blocks([&](Cell cell) { return WallAt(cell) == layer && plan.Touches(cell, 1, isWalkable); });
            if (!blocks.empty()) children.Set(NextName("walls"), Members{{"layer", layer}, {"BoxCollider", BoxesOver(blocks, -1, HEIGHT)}});
        }
    }

    std::string WallAt(Cell cell) const {
        return plan.At(cell) == MapPlan::NOTHING ? "World" : landscape.GroundOf(plan.GroundMark(cell))->wall;
    }

    static std::string DoorName(Cell cell) { return "door" + std::to_string(cell.x) + "_" + std::to_string(cell.y); }

    void AddDoors() {
        const auto isOpen = [this](Cell cell) { return plan.IsWalkable(cell) && plan.At(cell) != MapPlan::DOOR; };
        for (const Cell cell : plan.Where(MapPlan::DOOR)) {
            Value door = Placed(landscape.door, MapPlan::PlaceOf(cell));
            if (isOpen(cell + Cell(1, 0)) && isOpen(cell - Cell(1, 0))) door.Set("rotation", Triple({0, 90, 0}));
            children.Set(DoorName(cell), std::move(door));
        }
    }

    void AddPieces() {
        for (const Cell cell : plan.Where([this](Cell each) { return plan.HoldsPiece(each); })) {
            const std::string mark(1, plan.At(cell));
            const Value piece = map["pieces"].Find(mark) ? map["pieces"][mark] : landscape.pieces.Get(mark);
            if (piece.IsNull()) throw std::runtime_error("neither the map nor its landscape tells what " + mark + " is");
            const Value& kind = piece.IsText() ? piece : piece.Find("name") ? piece["name"] : piece["use"];
            const std::string name = NextName(kind.IsText() ? kind.Text() : "piece");
            children.Set(name, Placed(piece, MapPlan::PlaceOf(cell)));
            if (mark[0] == MapPlan::REMARK) hiddenBy["room1"].push_back(name);  // nobody talks before the first fight is over
        }
    }

    // The last room that has doors opens the exit.
    void AddRooms() {
        std::string keeper;
        for (char number = '1'; number <= '9'; ++number) {
            const Value* waves = map["rooms"].Find(std::string(1, number));
            if (!waves && plan.Where(number).empty()) continue;
            if (!waves) throw std::runtime_error(std::string("the room ") + number + " has no waves");
            const std::string name = std::string("room") + number;
            children.Set(name, Room(plan.Only(number), *waves));
            if (children[name]["EnemySpawnRoom"]["BlockDoorAnims"].Size() > 0) keeper = name;
        }
        if (!keeper.empty()) hiddenBy[keeper].push_back("exit/opened");
        for (auto& [name, hidden] : hiddenBy) {
            Value room = children[name], fields = room["EnemySpawnRoom"];
            fields.Set("clearAppearGameObjects", std::move(hidden));
            room.Set("EnemySpawnRoom", std::move(fields));
            children.Set(name, std::move(room));
        }
    }

    Value Room(Cell middle, const Value& waves) {
        const std::vector<Cell> cells = plan.RoomAround(middle);
        const auto isInside = [&](Cell cell) { return std::ranges::count(cells, cell) > 0; };
        const auto isDoor = [&](Cell cell) { return plan.At(cell) == MapPlan::DOOR && plan.Touches(cell, 1, isInside); };
        const glm::vec3 origin = MapPlan::PlaceOf(middle);

        Value::Array doors;
        for (const Cell cell : plan.Where(isDoor)) doors.push_back(DoorName(cell));
        const auto wakes = [&](Cell cell) { return isInside(cell) && !plan.Touches(cell, DOORWAY, isDoor); };
        Value::Array volumes = BoxesOver(plan.Blocks(wakes), 0, HEIGHT, origin);
        if (volumes.empty()) throw std::runtime_error(std::string("the room ") + plan.At(middle) + " is too small for its doors");
        for (Value& volume : volumes) volume.Set("isTrigger", true);

        Value holders = Value::EmptyObject();
        for (const Value& wave : waves.Items()) holders.Set("wave" + std::to_string(holders.Size() + 1), Wave(wave, cells, origin));
        return Members{{"position", Triple(origin)},
                       {"EnemySpawnRoom", Members{{"BlockDoorAnims", std::move(doors)}}},
                       {"BoxCollider", std::move(volumes)},
                       {"children", Members{{"waves", Members{{"children", std::move(holders)}}}}}};
    }

    // A foe stands on every cell of the room that bears its letter.
    Value Wave(const Value& foes, const std::vector<Cell>& room, const glm::vec3& origin) {
        Value standing = Value::EmptyObject();
        for (const auto& [letter, foe] : foes.Fields()) {
            const std::size_t before = standing.Size();
            const std::string key = Content::Exists("RefEnemy_" + foe.Text()) ? "RefEnemy_" + foe.Text() : foe.Text();
            for (const Cell cell : room) {
                if (letter != std::string(1, plan.At(cell))) continue;
                const Members facingTheStart{{"use", key}, {"rotation", Triple({0, 180, 0})}};
                standing.Set(NextName(foe.Text()), Placed(facingTheStart, MapPlan::PlaceOf(cell) - origin));
            }
            if (standing.Size() == before) throw std::runtime_error(std::string("the room ") + plan.At(room[0]) + " has no spot " + letter);
        }
        return Members{{"children", std::move(standing)}};
    }

    std::string NextName(const std::string& kind) { return kind + std::to_string(++counts[kind]); }

    const Value& map;
    const Landscape& landscape;
    const MapPlan plan;
    Value children = Value::EmptyObject();
    std::map<std::string, int> counts;
    std::map<std::string, Value::Array> hiddenBy;  // what appears when a room is cleared
};

Value WriteMap(const Value& map) {
    const std::shared_ptr<Landscape> landscape = Content::Get<Landscape>(map["landscape"].Text());
    if (!landscape) throw std::runtime_error("there is no landscape " + map["landscape"].Text());
    std::vector<std::string> rows;
    FromValue(map["plan"], rows);
    return MapWriter(map, *landscape, rows).Write();
}

const Node::ShortForm mapForm("map", &WriteMap);

}  // namespace

}  // namespace game
