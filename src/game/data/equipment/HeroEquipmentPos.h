#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/Content.h"
#include "game/Prelude.h"
#include "game/data/equipment/EquipPos.h"

namespace game {

class Hero;

// Numbers of faces; their names are part of the pictures' keys.
enum class FaceExpression { Default, DefaultNew, Happy, Angry, Sad, Joy, Special1, Special2, Halloween1, Halloween2 };

// Where a hero's model can be dressed, and its face.
class HeroEquipmentPos : public Component {
public:
    std::vector<Ref<Object>> equipmentTransform;  // by EquipPos; that of the face is the face itself
    std::vector<Ref<Object>> originalVisual;      // by EquipPos: what equipment covers; may be none
    bool alwaysDefaultFace = false;
    std::shared_ptr<Material> mat_face;  // shared by all models made from the template
    std::shared_ptr<Picture> txt_defaultFace;
    std::map<std::pair<EquipPos, std::string>, ContentHandle> looks;  // that were put on, by place and key; they may still be loading

    Ref<Object> GetEquipmentTransform(EquipPos pos) const;
    void SetOriginalVisiable(EquipPos pos, bool showWeapon);
    std::shared_ptr<Material> SetFaceCopyMat();  // makes this model's own face material
    void DrawFaceSkin(int faceId);               // 0: the default one
    void DrawFaceSkin();                         // again
    void ReleaseFace();

    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    void ShowFace(std::shared_ptr<Picture> face);

    std::shared_ptr<Material> mat_copyFace;
    ContentHandle txtHandle;  // of the face that is shown
};

// The same on the puppeteer, whose puppet is dressed too.
class VezaruEquipmentPos : public HeroEquipmentPos {
public:
    static inline ContentHandle puppetHandle;  // of the puppet's template
    static inline std::string cachedAddress;   // its key; empty: none

    static void ForgetPuppet();
};

}  // namespace game
