#include "engine/drawing/models/Model.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/models/ModelFile.h"

namespace engine {

namespace {
REGISTER(Model);

std::map<std::string, Ref<Object>> templates;
const FrameHook forget(Stage::Shutdown, 5, [] {
    for (const auto& [key, made] : std::exchange(templates, {})) DestroyAtOnce(made);
});

const bool joined = [] {
    Content::AddTemplateSource("model", &Model::Template);
    return true;
}();
}  // namespace

Ref<Object> Model::Template(const std::string& key) {
    if (const auto known = templates.find(key); known != templates.end()) return known->second;
    const std::shared_ptr<ModelFile> file = ModelFile::Named(key);
    if (!file) return nullptr;
    return templates[key] = file->Build(key);
}

Portrait Model::PortraitOf(const std::string& key) {
    const std::shared_ptr<ModelFile> file = ModelFile::Named(key);
    return file ? file->portrait : Portrait();
}

std::vector<Ref<Renderer>> Model::Renderers() const { return object->GetComponentsInChildren<Renderer>(); }

void Model::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(key);
}

}  // namespace engine
