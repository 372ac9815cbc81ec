#include "game/run/mapkit/Landscape.h"

#include "engine/content/Content.h"

namespace game {

namespace {

// What a landscape writes is read over the one that it is `like`. A mixture that it names replaces that one's.
std::shared_ptr<Landscape> LoadLandscape(const ContentSource& source) {
    auto landscape = std::make_shared<Landscape>();
    if (const Value* like = source.value.Find("like")) {
        const std::shared_ptr<Landscape> other = Content::Get<Landscape>(like->Text());
        if (!other) throw std::runtime_error("there is no landscape " + like->Text());
        *landscape = *other;
    }
    if (source.value.Find("hedge")) landscape->hedge.clear();
    if (source.value.Find("woods")) landscape->woods.clear();
    if (source.value.Find("undergrowth")) landscape->undergrowth.clear();
    if (const Value* grounds = source.value.Find("grounds"))
        for (const auto& [mark, ground] : grounds->Fields()) landscape->grounds.erase(mark);
    ReadContent(source, [&](Fields& fields) { fields.Read(*landscape); });
    if (!landscape->GroundOf('.')) throw std::runtime_error("a landscape needs the ground \".\"");
    return landscape;
}

const ContentType<Landscape> landscapes("landscapes", &LoadLandscape);

}  // namespace

const Landscape::Ground* Landscape::GroundOf(char mark) const {
    const auto found = grounds.find(std::string(1, mark));
    return found == grounds.end() ? nullptr : &found->second;
}

void Landscape::Growth::Describe(Fields& f) { FIELDS(amount, size, aligned); }

bool Landscape::Growth::Expand(const Value& written, Value& whole) {
    if (!written.IsNumber()) return false;
    whole = Value::Members{{"amount", written}};
    return true;
}

void Landscape::Ground::Describe(Fields& f) { FIELDS(tile, edge, under, wall, clearing, dress); }

void Landscape::Describe(Fields& f) { FIELDS(grounds, pieces, door, sun, air, trail, beyond, hedge, woods, undergrowth); }

}  // namespace game
