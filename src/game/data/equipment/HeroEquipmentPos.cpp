#include "game/data/equipment/HeroEquipmentPos.h"

#include "engine/drawing/models/Material.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/drawing/renderers/Renderer.h"
#include "game/combat/units/Hero.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/rules/Slots.h"

namespace game {

REGISTER(HeroEquipmentPos);
REGISTER(VezaruEquipmentPos);

static Ref<Object> At(const std::vector<Ref<Object>>& list, EquipPos pos) {
    const auto place = static_cast<std::size_t>(pos);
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
        if (!mat_face) mat_face = renderer->SharedMaterial();
        mat_copyFace = mat_face->Clone();
        renderer->SetMaterial(mat_copyFace);
    } else {
        Log::Error("Skin Face -- can't assign copied material to hero face renderer. no renderer found.");
        mat_copyFace = mat_face;
    }
    return mat_copyFace;
}

void HeroEquipmentPos::ShowFace(std::shared_ptr<Picture> face) {
    if (mat_copyFace) mat_copyFace->SetTexture("_MainTex", std::move(face));
}

void HeroEquipmentPos::DrawFaceSkin(int faceId) {
    if (!mat_copyFace) SetFaceCopyMat();
    ReleaseFace();  // also one that is still loading
    if (faceId == 0 || alwaysDefaultFace) return ShowFace(txt_defaultFace);

    Ref<Hero> hero = GetComponent<Hero>();
    if (!hero) hero = PartyManager::instance->SpawnedHero;
    const auto row = hero ? PartyManager::instance->heroDatabase->datas[hero->ID] : nullptr;
    if (!row) return ShowFace(txt_defaultFace);
    const std::string key = row->Name + "_Face_Texture_" + std::to_string(faceId) + "_" + NameOf(static_cast<FaceExpression>(faceId));
    if (!Picture::Exists(key)) {
        Log::Error("Skin Face - can't find face: " + key);
        return ShowFace(txt_defaultFace);
    }
    txtHandle = Content::Load<Picture>(key, this, [this, key](const ContentHandle& loaded) {
        if (loaded.Failed()) Log::Error("Skin Face - can't find face: " + key);
        ShowFace(loaded.Failed() ? txt_defaultFace : loaded.Get<Picture>());
    });
}

void HeroEquipmentPos::DrawFaceSkin() {
    if (!mat_copyFace) SetFaceCopyMat();
    const Ref<Hero> hero = PartyManager::instance->SpawnedHero;
    if (!txtHandle.IsValid()) DrawFaceSkin(hero ? PlayerSaveDataManager::data->SkinAt(hero->ID, Slots::FACE) : 0);
    else if (mat_face && txtHandle.IsDone()) mat_face->SetTexture("_MainTex", txtHandle.Get<Picture>());
}

void HeroEquipmentPos::ReleaseFace() {
    if (txtHandle.IsValid()) txtHandle.Release();
    txtHandle = {};
}

void HeroEquipmentPos::OnDestroy() { ReleaseFace(); }

void HeroEquipmentPos::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(equipmentTransform, originalVisual, alwaysDefaultFace, mat_face, txt_defaultFace);
}

void VezaruEquipmentPos::ForgetPuppet() {
    puppetHandle.Release();
    cachedAddress.clear();
}

}  // namespace game
