#include "engine/drawing/models/ModelFile.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/pictures/Picture.h"

namespace engine {

namespace {
const ContentType<ModelFile> models("models", [](const ContentSource& source) {
    auto file = std::make_shared<ModelFile>();
    try {
        file->Read(source.value);
    } catch (const std::exception& error) {
        throw std::runtime_error(source.path + ": " + error.what());
    }
    return file;
});

// One number for all three, or three.
void Metres(Fields& fields, const char* name, glm::vec3& value) {
    Value written;
    fields(name, written);
    if (written.IsNumber()) value = glm::vec3(static_cast<float>(written.Fraction()));
    else if (written.IsArray()) fields(name, value);
}
}  // namespace

void ModelFile::Piece::Describe(Fields& f) {
    FIELDS(on, shape, at, turn);
    Metres(f, "size", size);
    FIELDS(centre, taper, colour, second);
    f("look", look.look);
    f("pattern", look.pattern);
    f("glow", look.glow);
    f("shine", look.shine);
    f("picture", look.picture);
    FIELDS(mirror, outlined, castsShadow);
}

std::shared_ptr<ModelFile> ModelFile::Named(const std::string& key) { return Content::Get<ModelFile>(key); }

void ModelFile::Read(const Value& written) {
    if (const Value* body = written.Find("body")) {
        const std::shared_ptr<ModelFile> base = Named(body->Text());
        if (!base) throw std::runtime_error("there is no model " + body->Text() + " to take the body of");
        *this = *base;
    }
    Fields fields = Fields::Reader(written);
    fields("scale", scale);
    fields("outlined", outlined);
    fields("colours", colours);
    fields("portrait", portrait);
    const Value* pieces = written.Find("parts");
    if (!pieces) return;
    for (const auto& [name, piece] : pieces->Fields()) {
        if (piece.IsNull()) {
            parts.erase(name);
            continue;
        }
        Piece whole = parts.Get(name);
        try {
            FromValue(piece, whole);
        } catch (const std::exception& error) {
            throw std::runtime_error(name + ": " + error.what());
        }
        parts.insert_or_assign(name, std::move(whole));
    }
}

glm::vec4 ModelFile::ColourOf(const std::string& name) const {
    const auto known = colours.find(name);
    glm::vec4 colour(1);
    FromValue(Value(known == colours.end() ? name : known->second), colour);
    return colour;
}

std::shared_ptr<Material> ModelFile::MaterialOf(const Piece& piece) const {
    const glm::vec4 colour = piece.colour.empty() ? glm::vec4(1) : ColourOf(piece.colour);
    const Material plain;
    const bool special = piece.look.look != plain.look || piece.look.pattern != plain.pattern || piece.look.glow != plain.glow ||
                         piece.look.shine != plain.shine || piece.look.picture || !piece.second.empty();
    if (!special) return Material::Plain(colour);
    std::shared_ptr<Material> material = piece.look.Clone();
    material->colour = colour;
    if (!piece.second.empty()) material->second = ColourOf(piece.second);
    if (colour.a < 1 && material->look == Material::Look::Solid) material->look = Material::Look::Clear;
    return material;
}

// `side`: "L" or "R" for one of a pair, which is written as the right one.
Ref<Object> ModelFile::Add(const Ref<Object>& root, const std::string& name, const Piece& piece, const std::string& side) const {
    Ref<Object> parent = root;
    if (!piece.on.empty()) {
        parent = root->FindDeep(piece.on + side);
        if (!parent) parent = root->FindDeep(piece.on);
        if (!parent) throw std::runtime_error(name + " sits on " + piece.on + ", which the model lacks or names later");
    }
    const glm::vec3 flip(side == "L" ? -1 : 1, 1, 1);
    const Ref<Object> object = Object::CreateTemplate(name + side, parent);
    object->SetLocalPosition(piece.at * flip);
    object->SetLocalEulerAngles(side == "L" ? glm::vec3(piece.turn.x, -piece.turn.y, -piece.turn.z) : piece.turn);
    if (!piece.shape) return object;
    const Ref<Part> part = object->AddComponent<Part>();
    part->shape = *piece.shape;
    part->size = piece.size;
    part->centre = piece.centre * flip;
    part->taper = piece.taper;
    part->outlined = piece.outlined.value_or(outlined);
    part->castsShadow = piece.castsShadow.value_or(true);
    part->SetMaterial(MaterialOf(piece));
    return object;
}

Ref<Object> ModelFile::Build(const std::string& name) const {
    const Ref<Object> root = Object::CreateTemplate(name);
    root->SetLocalScale(scale);
    root->AddComponent<Model>()->key = name;
    for (const auto& [partName, piece] : parts)
        for (const char* side : piece.mirror ? std::vector<const char*>{"L", "R"} : std::vector<const char*>{""})
            Add(root, partName, piece, side);
    return root;
}

}  // namespace engine
