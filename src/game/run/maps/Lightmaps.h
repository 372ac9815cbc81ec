#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Prelude.h"

// Light that was painted beforehand. A part's lightmap is the picture of its material, which multiplies its colour. Directions and
// shadow masks go into the material as "_LightmapDir" and "_ShadowMask"; no look of the engine draws with them.
namespace game {

// One lighting of a map.
struct LightmapTextures {
    std::vector<std::shared_ptr<Picture>> lights, dirs, shadows;

    void Describe(Fields& f);
};

// Where a renderer finds its light in every set.
struct LightmapRendererInfo {
    Ref<Renderer> renderer;
    int lightmapIndex = -1;                     // -1: nowhere
    glm::vec4 lightmapOffsetScale{1, 1, 0, 0};  // scale in x and y, offset in z and w

    void Describe(Fields& f);
};

// Changes between a map's two lightings.
class LightmapSwitch : public Component {
public:
    std::vector<LightmapTextures> lightmaps;
    std::vector<LightmapRendererInfo> rendererInfos;

    void SetLightMap(int index);  // 0 applies the second set, 1 the first

    void Describe(Fields& f) override;
};

// Fills the switch beside it from the pictures PATH_Lightmap-N_comp_light, …_dir and …_shadowmask.
class LightmapAutoReferences : public Component {
public:
    std::vector<std::string> paths;  // one for each set
    Ref<Object> rendererContainer;
    bool containShadow = false;
    Ref<LightmapSwitch> lightmapSwitch;

    void AutoReferences();

    void OnStart() override;
    void Describe(Fields& f) override;

private:
    LightmapTextures ReadSet(const std::string& path);
    // In the set `from` or a later one, which `from` then names; -1: in none.
    int FindLight(const std::shared_ptr<Picture>& light, std::size_t& from) const;
};

}  // namespace game
