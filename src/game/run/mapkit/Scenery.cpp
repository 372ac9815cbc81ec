#include "game/run/mapkit/Scenery.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/drawing/DrawList.h"
#include "engine/drawing/Quality.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/renderers/Part.h"
#include "game/run/mapkit/MapPlan.h"

namespace game {

REGISTER(Scenery);

// Decides where everything stands. Its chance is its own and begins alike each time, so that a map always looks the same.
class Scenery::Gardener {
public:
    explicit Gardener(Scenery& scenery)
        : scenery(scenery), landscape(*scenery.landscape), plan(scenery.plan, landscape), chance(scenery.plan.size()) {}

    void LayOut() {
        LayBeyond();
        LayTrail();
        for (const Cell cell : plan.Where([this](Cell each) { return plan.At(each) != MapPlan::NOTHING; })) {
            LayGround(cell);
            Dress(cell);
            if (plan.IsWalkable(cell)) PlantHedges(cell);
        }
        PlantWoods();
    }

private:
    using Cell = MapPlan::Cell;
    using Plant = Landscape::Mixture::value_type;

    // Metres that the camera sees beyond a map: to its sides, before its start and behind its end.
    static constexpr float BESIDE = 20, BEFORE = 15, BEHIND = 36;
    // Metres up to which a thing looks the same when it is painted on the ground. What grows where people walk may be higher: it would
    // hide no more than their feet.
    static constexpr float LOW = 0.2f, LOW_IN_FIELD = 0.6f;

    float Between(float low, float high) { return low + (high - low) * chance.NextReal(); }
    glm::vec3 Astray(float metres) {
        const float x = Between(-metres, metres);
        return {x, 0, Between(-metres, metres)};
    }

    void Put(const std::string& model, const glm::vec3& place, float degrees = 0, const glm::vec3& scale = glm::vec3(1), float low = LOW) {
        if (model.empty()) return;
        const Shapes& shapes = scenery.ShapesOf(model);
        const glm::mat4 turned = glm::translate(glm::mat4(1), place) * glm::mat4_cast(RotationOf({0, degrees, 0}));
        const float radius = std::hypot(shapes.reach * std::max(scale.x, scale.z), shapes.height * scale.y);
        scenery.things.push_back({&shapes, glm::scale(turned, scale), radius, shapes.top * scale.y < low});
    }

    void Scatter(const Plant& plant, const glm::vec3& place, float low = LOW) {
        const float size = Between(plant.second.size.x, plant.second.size.y);
        Put(plant.first, place, Between(0, 360), glm::vec3(size), low);
    }

    // By their amounts; `share` is 0 to 1. None from an empty mixture.
    static const Plant* Choose(const Landscape::Mixture& mixture, float share, bool alignedToo = true) {
        const auto amountOf = [&](const Plant& plant) { return alignedToo || !plant.second.aligned ? plant.second.amount : 0; };
        float left = 0;
        for (const Plant& plant : mixture) left += amountOf(plant) * share * 0.999f;
        for (const Plant& plant : mixture)
            if ((left -= amountOf(plant)) < 0) return &plant;
        return nullptr;
    }

    // --- The ground ---

    void LayBeyond() {
        const glm::vec2 size = glm::vec2(plan.Size()) * MapPlan::CELL;
        Put(landscape.beyond, {size.x / 2, 0, size.y / 2}, 0, {size.x + 8 * BESIDE, 1, size.y + 4 * BEHIND});
    }

    bool Shows(Cell cell, char mark) const {
        const char own = plan.GroundMark(cell);
        return own == mark || (own != MapPlan::NOTHING && landscape.GroundOf(own)->under == std::string(1, mark));
    }

    void LayGround(Cell cell) {
        for (const auto& [mark, ground] : landscape.grounds) {
            if (!Shows(cell, mark[0])) continue;
            const bool isEdge = !ground.edge.empty() && plan.Touches(cell, 1, [&](Cell other) { return !Shows(other, mark[0]); });
            if (!isEdge) Put(ground.tile, MapPlan::PlaceOf(cell));
            else Put(ground.edge, MapPlan::PlaceOf(cell), 0, {Between(1, 1.08f), 1, Between(1, 1.08f)});
        }
    }

    void LayTrail() {
        constexpr int SMOOTHINGS = 3;
        if (landscape.trail.empty()) return;
        std::vector<Cell> stops = plan.Where(MapPlan::FAIRY);  // whom nobody should miss
        stops.push_back(plan.Only(MapPlan::EXIT));
        trail = {MapPlan::PlaceOf(plan.Only(MapPlan::START))};
        for (const Cell stop : stops) {
            const std::vector<Cell> way = plan.Way(MapPlan::CellAt(trail.back()), stop);
            for (std::size_t i = 1; i < way.size(); ++i) {
                trail.push_back((trail.back() + MapPlan::PlaceOf(way[i])) / 2.f);
                trail.push_back(MapPlan::PlaceOf(way[i]));
            }
        }
        for (int round = 0; round < SMOOTHINGS; ++round)
            for (std::size_t i = 1; i + 1 < trail.size(); ++i) trail[i] = (trail[i - 1] + trail[i] + trail[i + 1]) / 3.f;
        for (const glm::vec3& place : trail) {
            const glm::vec3 astray = Astray(0.16f);
            const float size = Between(0.88f, 1.12f);
            if (plan.GroundMark(MapPlan::CellAt(place)) == MapPlan::FLOOR) Put(landscape.trail, place + astray, 0, {size, 1, size});
        }
    }

    void Dress(Cell cell) {
        constexpr float TRAIL_HALF_WIDTH = 1.2f;  // metres
        if (plan.HoldsPiece(cell)) return;
        for (const Plant& plant : landscape.GroundOf(plan.GroundMark(cell))->dress) {
            for (float left = plant.second.amount; left > chance.NextReal(); --left) {
                const glm::vec3 place = MapPlan::PlaceOf(cell) + Astray(MapPlan::CELL * 0.42f);
                const auto isOnTrail = [&](const glm::vec3& dab) { return glm::distance(dab, place) < TRAIL_HALF_WIDTH; };
                if (std::ranges::none_of(trail, isOnTrail)) Scatter(plant, place, LOW_IN_FIELD);
            }
        }
    }

    // --- Around it ---

    void PlantHedges(Cell cell) {
        constexpr int RUN = 4;  // cells, for which a fence goes on
        for (const Cell side : MapPlan::SIDES) {
            if (plan.At(cell + side) != MapPlan::NOTHING) continue;
            const glm::vec3 out(side.x, 0, side.y), along(out.z, 0, -out.x), edge = MapPlan::PlaceOf(cell) + out * (MapPlan::CELL / 2);
            Random stretch(static_cast<std::uint64_t>((cell.x / RUN * 31 + cell.y / RUN) * 7919 + 1));
            if (const Plant* fence = Choose(landscape.hedge, stretch.NextReal()); fence && fence->second.aligned) {
                Put(fence->first, edge, glm::degrees(std::atan2(out.x, out.z)));
                continue;
            }
            for (const float shift : {-0.4f, 0.4f})
                if (const Plant* plant = Choose(landscape.hedge, chance.NextReal(), /*alignedToo=*/false))
                    Scatter(*plant, edge + out * 0.5f + along * shift + Astray(0.14f));
        }
    }

    void PlantWoods() {
        constexpr float APART = 2.2f, WOODED = 0.72f;  // metres; share of the places
        const glm::vec2 end = glm::vec2(plan.Size()) * MapPlan::CELL + glm::vec2(BESIDE, BEHIND);
        for (float z = -BEFORE; z < end.y; z += APART) {
            for (float x = -BESIDE; x < end.x; x += APART) {
                const glm::vec3 place = glm::vec3(x, 0, z) + Astray(APART * 0.36f);
                if (IsInClearing(place)) continue;
                const Plant* plant = Choose(landscape.woods, chance.NextReal());
                if (!plant || chance.NextReal() > WOODED || WouldHide(*plant, place))
                    plant = Choose(landscape.undergrowth, chance.NextReal());
                if (plant) Scatter(*plant, place);
            }
        }
    }

    bool IsInClearing(const glm::vec3& place) const {
        constexpr int WIDEST = 3;  // cells
        return plan.Touches(MapPlan::CellAt(place), WIDEST, [&](Cell cell) {
            return plan.At(cell) != MapPlan::NOTHING &&
                   glm::distance(place, MapPlan::PlaceOf(cell)) < landscape.GroundOf(plan.GroundMark(cell))->clearing;
        });
    }

    // Ground that can be walked on, as the run's camera sees it.
    bool WouldHide(const Plant& plant, const glm::vec3& place) {
        const Shapes& shapes = scenery.ShapesOf(plant.first);
        const float width = shapes.reach * 0.5f;
        for (const float height : {0.3f, 0.65f, 1.f})
            for (const float x : {-width, width})
                if (plan.IsWalkable(MapPlan::CellAt(place + SHADE * shapes.height * height + glm::vec3(x, 0, 0)))) return true;
        return false;
    }

    Scenery& scenery;
    const Landscape& landscape;
    const MapPlan plan;
    Random chance;
    std::vector<glm::vec3> trail;
};

const Scenery::Shapes& Scenery::ShapesOf(const std::string& model) {
    if (const auto known = models.find(model); known != models.end()) return known->second;
    const Ref<Object> original = Model::Template(model);
    if (!original) throw std::runtime_error("the landscape " + landscape->key + " names no model: \"" + model + "\"");
    Shapes& shapes = models[model];
    for (const Ref<Part>& part : original->GetComponentsInChildren<Part>()) {
        const glm::mat4 place = glm::translate(part->object->World(), part->centre);
        const glm::vec3 middle(place[3]), half = part->size * part->object->WorldScale() / 2.f;
        shapes.parts.emplace_back(part, place);
        const glm::vec3 up = glm::abs(glm::vec3(place[0].y, part->shape == Part::Shape::Plane ? 0 : place[1].y, place[2].y));
        shapes.height = std::max(shapes.height, middle.y + half.y);
        shapes.top = std::max(shapes.top, middle.y + glm::dot(up, part->size) / 2);
        shapes.reach = std::max(shapes.reach, std::hypot(middle.x, middle.z) + std::hypot(half.x, half.z));
    }
    return shapes;
}

const std::vector<Scenery::Thing>& Scenery::Things() {
    if (!std::exchange(isLaidOut, true)) Gardener(*this).LayOut();
    return things;
}

void Scenery::Add(const Thing& thing, DrawList& list) {
    // From beside the picture it may still throw its shadow into it.
    if (!list.Sees(glm::vec3(thing.place[3]), thing.radius + thing.shapes->height)) return;
    for (const auto& [part, place] : thing.shapes->parts) list.AddPart(*part, *part->SharedMaterial(), thing.place * place, glm::vec4(0));
}

void Scenery::PaintGround() {
    constexpr float MARGIN = 2;  // metres that the edges of the outermost cells reach beyond them
    const glm::vec2 size = glm::vec2(MapPlan(plan, *landscape).Size()) * MapPlan::CELL;
    ground = std::make_shared<GroundPicture>(glm::vec2(-MARGIN), size + 2 * MARGIN, glm::vec2(SHADE.x, SHADE.z), [this](DrawList& list) {
        for (const Thing& thing : things)
            if (thing.isLow) Add(thing, list);
    });
}

void Scenery::Collect(DrawList& list) {
    Things();
    if (!ground && Quality::IsPlain()) PaintGround();
    const GroundPicture* painted = Quality::IsPlain() ? ground.get() : nullptr;
    if (painted) list.AddPaintedGround(ground);
    for (const Thing& thing : things)
        if (!painted || !thing.isLow || !painted->Holds(glm::vec3(thing.place[3]), thing.radius)) Add(thing, list);
}

void Scenery::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(landscape, plan);
}

}  // namespace game
