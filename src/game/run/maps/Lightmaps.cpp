/*
 * Swaps the prebaked light of a map by rewriting the materials of its renderers. At start, one
 * component reads a set of pictures for each path and notes, for each pictured renderer under the
 * container, the number of its current picture within a set, along with the material's scale and
 * offset. The switch later uses that same number in the other set, so both sets must number their
 * pictures alike.
 */
#include "game/run/maps/Lightmaps.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Renderer.h"

namespace game {

REGISTER(LightmapSwitch);
REGISTER(LightmapAutoReferences);

void LightmapSwitch::SetLightMap(int index) {
    // With two sets, index 0 picks element 1 and index 1 picks element 0. Any other index, or a
    // set that wasn't read, makes at() throw.
    const LightmapTextures& set = lightmaps.at(static_cast<std::size_t>(1 - index));
    for (const LightmapRendererInfo& info : rendererInfos) {
        // An index of -1 turns into the largest size_t, so the range check below skips it too.
        const auto at = static_cast<std::size_t>(info.lightmapIndex);
        if (!info.renderer || at >= set.lights.size()) continue;
        Material& material = *info.renderer->OwnMaterial();
        material.picture = set.lights[at];
        material.scale = {info.lightmapOffsetScale.x, info.lightmapOffsetScale.y};
        material.offset = {info.lightmapOffsetScale.z, info.lightmapOffsetScale.w};
        // A set without this picture writes null, so that nothing of the previous lighting stays
        // in the material.
        material.SetTexture("_LightmapDir", at < set.dirs.size() ? set.dirs[at] : nullptr);
        material.SetTexture("_ShadowMask", at < set.shadows.size() ? set.shadows[at] : nullptr);
    }
}

void LightmapAutoReferences::OnStart() {
    lightmapSwitch = GetComponent<LightmapSwitch>();
    AutoReferences();
}

void LightmapAutoReferences::AutoReferences() {
    lightmapSwitch->lightmaps.clear();
    for (const std::string& path : paths) lightmapSwitch->lightmaps.push_back(ReadSet(path));

    lightmapSwitch->rendererInfos.clear();
    // Kept across the loop: once a light was found in set 1, later renderers are no longer looked
    // up in set 0.
    std::size_t set = 0;
    for (const Ref<Renderer>& renderer : rendererContainer->GetComponentsInChildren<Renderer>()) {
        const Material& material = *renderer->SharedMaterial();
        if (!material.picture) continue;
        const int index = FindLight(material.picture, set);
        // The renderer is still listed, with -1, and SetLightMap passes over it.
        if (index < 0) Log::Error("Sample lightmap not found");
        lightmapSwitch->rendererInfos.push_back({renderer, index, glm::vec4(material.scale, material.offset)});
    }
}

LightmapTextures LightmapAutoReferences::ReadSet(const std::string& path) {
    const auto key = [&](int number, const char* kind) { return path + "_Lightmap-" + std::to_string(number) + "_comp_" + kind; };
    // Once true it stays true, so sets read after this one get shadow entries as well, null where
    // there is no picture.
    containShadow = containShadow || Picture::Exists(key(0, "shadowmask"));
    LightmapTextures set;
    // Numbers must run from 0 without a gap: if 0, 1 and 3 exist, reading ends after 1.
    for (int number = 0; Picture::Exists(key(number, "light")); ++number) {
        set.lights.push_back(Picture::Named(key(number, "light")));
        const auto optional = [&](const char* kind) {
            return Picture::Exists(key(number, kind)) ? Picture::Named(key(number, kind)) : nullptr;
        };
        // A missing picture is stored as null, which keeps the index equal to that of its light.
        set.dirs.push_back(optional("dir"));
        if (containShadow) set.shadows.push_back(optional("shadowmask"));
    }
    return set;
}

int LightmapAutoReferences::FindLight(const std::shared_ptr<Picture>& light, std::size_t& from) const {
    for (std::size_t set = from; set < lightmapSwitch->lightmaps.size(); ++set) {
        const auto& lights = lightmapSwitch->lightmaps[set].lights;
        const auto found = std::ranges::find(lights, light);
        if (found == lights.end()) continue;
        from = set;
        return static_cast<int>(found - lights.begin());
    }
    return -1;
}

void LightmapTextures::Describe(Fields& f) { FIELDS(lights, dirs, shadows); }

void LightmapRendererInfo::Describe(Fields& f) { FIELDS(renderer, lightmapIndex, lightmapOffsetScale); }

void LightmapSwitch::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(lightmaps, rendererInfos);
    CALLS(SetLightMap);
}

void LightmapAutoReferences::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(paths, rendererContainer, containShadow);
}

}  // namespace game
