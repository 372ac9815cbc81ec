/*
 * Keeps a hero's equipment slots, the original visuals belonging to them and the picture on the
 * face. Drawing a face makes sure that a copy of the face material exists, releases the earlier
 * picture, builds a key from the hero's name and the face number, and loads that picture. ShowFace
 * then puts it, or the default face on failure, on the copy. The load stays in txtHandle until
 * ReleaseFace.
 */
#include "game/data/HeroEquipmentPos.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/Renderer.h"
#include "game/combat/Hero.h"
#include "game/data/PartyManager.h"
#include "game/data/PlayerSaveData.h"
#include "game/data/PlayerSaveDataManager.h"

namespace game {

static const ComponentType& type = ComponentType::Register<HeroEquipmentPos>("HeroEquipmentPos");
static const ComponentType& vezaru = ComponentType::Register<VezaruEquipmentPos>("VezaruEquipmentPos");

std::string_view NameOf(FaceExpression face) {
    constexpr std::array<std::string_view, 10> NAMES{
        "Default", "DefaultNew", "Happy", "Angry", "Sad", "Joy", "Special1", "Special2", "Halloween1", "Halloween2"};
    const auto number = static_cast<std::size_t>(face);
    // A number past the table gives an empty name instead of reading beyond its end.
    return number < NAMES.size() ? NAMES[number] : std::string_view();
}

static Ref<Object> At(const std::vector<Ref<Object>>& list, EquipPos pos) {
    const auto place = static_cast<std::size_t>(pos);
    // A negative position turns into a huge unsigned number, so this one comparison catches both
    // ends and gives null.
    return place < list.size() ? list[place] : nullptr;
}

Ref<Object> HeroEquipmentPos::GetEquipmentTransform(EquipPos pos) const { return At(equipmentTransform, pos); }

void HeroEquipmentPos::SetOriginalVisiable(EquipPos pos, bool showWeapon) {
    if (const Ref<Object> visual = At(originalVisual, pos)) visual->SetActive(showWeapon);
}

// --- The face ---

std::shared_ptr<Material> HeroEquipmentPos::SetFaceCopyMat() {
    const Ref<Object> face = GetEquipmentTransform(EquipPos::Face);
    const Ref<Renderer> renderer = face ? face->GetComponent<Renderer>() : nullptr;
    if (renderer) {
        // The source material is remembered once, so a second call clones it again and not the
        // earlier copy that the renderer now holds.
        if (!mat_face) mat_face = renderer->SharedMaterial();
        mat_copyFace = mat_face->Clone();
        renderer->SetMaterial(mat_copyFace);
    } else {
        Log::Error("Skin Face -- can't assign copied material to hero face renderer. no renderer found.");
        // Without a renderer this may still be null, in which case ShowFace does nothing.
        mat_copyFace = mat_face;
    }
    return mat_copyFace;
}

void HeroEquipmentPos::ShowFace(std::shared_ptr<Picture> face) {
    if (mat_copyFace) mat_copyFace->SetTexture("_MainTex", std::move(face));
}

void HeroEquipmentPos::DrawFaceSkin(int faceId) {
    if (!mat_copyFace) SetFaceCopyMat();
    ReleaseFace();          // also one that is still loading
    if (faceId == 0 || alwaysDefaultFace) return ShowFace(txt_defaultFace);

    Ref<Hero> hero = GetComponent<Hero>();
    // The component may sit on an object without a Hero, so the spawned hero steps in; with
    // neither, the default face is shown.
    if (!hero) hero = PartyManager::instance->SpawnedHero;
    const auto row = hero ? PartyManager::instance->heroDatabase->datas[hero->ID] : nullptr;
    if (!row) return ShowFace(txt_defaultFace);
    // For a hero named "Knight" and face 2 the key is "Knight_Face_Texture_2_Happy".
    const std::string key =
        row->Name + "_Face_Texture_" + std::to_string(faceId) + "_" + std::string(NameOf(static_cast<FaceExpression>(faceId)));
    if (!Picture::Exists(key)) {
        Log::Error("Skin Face - can't find face: " + key);
        return ShowFace(txt_defaultFace);
    }
    // The handle is kept so that ReleaseFace can drop the load, whether finished or not.
    txtHandle = Content::Load<Picture>(key, this, [this, key](const ContentHandle& loaded) {
        if (loaded.Failed()) Log::Error("Skin Face - can't find face: " + key);
        ShowFace(loaded.Failed() ? txt_defaultFace : loaded.Get<Picture>());
    });
}

void HeroEquipmentPos::DrawFaceSkin() {
    constexpr int FACE_SLOT = 9;
    if (!mat_copyFace) SetFaceCopyMat();
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    // A valid handle means that a face was already requested, so the saved one isn't loaded again.
    // Face 0 leaves no handle, so each such call takes the first branch.
    if (!txtHandle.IsValid()) DrawFaceSkin(hero ? PlayerSaveDataManager::data->SkinAt(hero->ID, FACE_SLOT) : 0);
    else if (mat_face && txtHandle.IsDone()) mat_face->SetTexture("_MainTex", txtHandle.Get<Picture>());
}

void HeroEquipmentPos::ReleaseFace() {
    if (txtHandle.IsValid()) txtHandle.Release();
    // Reset so that DrawFaceSkin() sees no request and a second release does nothing.
    txtHandle = {};
}

void HeroEquipmentPos::OnDestroy() { ReleaseFace(); }

void HeroEquipmentPos::Describe(Fields& f) {
    Component::Describe(f);
    f("equipmentTransform", equipmentTransform);
    f("originalVisual", originalVisual);
    f("alwaysDefaultFace", alwaysDefaultFace);
    f("mat_face", mat_face);
    f("txt_defaultFace", txt_defaultFace);
}

} // namespace game
