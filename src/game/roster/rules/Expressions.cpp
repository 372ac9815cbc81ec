#include "game/roster/rules/Expressions.h"

#include "engine/text/Texts.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/roster/rules/Items.h"

namespace game::Expressions {

static constexpr std::array FACE_HIDE_WHEN_NOT_OWNED{8, 9};
static constexpr std::array DEFAULT_NEW_FACE_HEROES{1, 2, 4, 5};  // own face 1 from the start
static const std::map<int, int> SPECIAL_EQUIPMENT_TO_POSE{{177, 0}};
static const std::map<int, std::vector<int>> SPECIAL_POSE_FOR_HERO{{0, {1, 2, 4, 5, 6}}};
static const std::map<int, std::string> RESTING_STATES{
    {4, "IdleBowMode"}, {5, "Idle 0"}, {6, "VictoryPose"}, {7, "ShowCaseAnimation"}, {8, "KA_Idle39_CuteArmUp"}};

static bool Lists(const auto& numbers, int number) { return std::ranges::find(numbers, number) != numbers.end(); }

// --- Faces ---

// The number stands in its name: "AlderFace_2".
static std::optional<int> FaceNumber(const EquipmentDataTree& definition) {
    const std::vector<std::string> words = Split(definition.Name, '_');
    if (words.size() < 2) return std::nullopt;
    const std::optional<int> number = ParseInt(words[1]);
    if (!number) Log::Error("Skin Face -- can't get faceID from EQ: " + definition.Name);
    return number;
}

std::shared_ptr<EquipmentDataTree> FaceItem(int heroID, int face) {
    for (const std::shared_ptr<EquipmentDataTree>& definition : PartyManager::instance->equipmentDatabase->data) {
        const bool isHisFace = definition->Part == Equipment::Part::Face && definition->SkinOnly && !definition->visualHeroOnly.empty() &&
                               definition->visualHeroOnly.front() == heroID;
        if (isHisFace && FaceNumber(*definition) == face) return definition;
    }
    return nullptr;
}

bool OwnsFace(int heroID, int face) {
    if (face == 0 || (face == 1 && Lists(DEFAULT_NEW_FACE_HEROES, heroID))) return true;
    const auto definition = FaceItem(heroID, face);
    return definition && Items::OwnsKind(definition->ID);
}

bool IsLimitedFace(int face) { return Lists(FACE_HIDE_WHEN_NOT_OWNED, face); }

// --- Poses ---

bool OwnsPose(int heroID, int key) { return Save().eq_skinPose.Get(heroID).Get(key) > 0; }

bool HasSpecialPose(int heroID, int pose) { return !SPECIAL_POSE_FOR_HERO.contains(pose) || Lists(SPECIAL_POSE_FOR_HERO.at(pose), heroID); }

void GivePose(int heroID, int key) {
    if (OwnsPose(heroID, key)) return;
    Save().eq_skinPose[heroID][0] = Save().eq_skinPose[heroID][key] = 1;
    SaveEntryChanged(Save().eq_skinPose, heroID);
}

void GiveSpecialPose(int pose) {
    for (const int hero : SPECIAL_POSE_FOR_HERO.at(pose)) GivePose(hero, SPECIAL_POSE_KEY + pose);
}

void GrantPoses(int heroID) {
    GivePose(heroID, 0);
    for (const auto& [dataTreeID, pose] : SPECIAL_EQUIPMENT_TO_POSE)
        if (Items::OwnsKind(dataTreeID)) GiveSpecialPose(pose);
}

std::string PoseState(int heroID, int key) {
    if (key < 0) return RESTING_STATES.contains(heroID) ? RESTING_STATES.at(heroID) : "Idle";
    if (key >= SPECIAL_POSE_KEY) return "Special_Pose_" + ToText(key - SPECIAL_POSE_KEY);
    return PartyManager::instance->heroDatabase->datas[heroID]->Name + "_Pose_" + ToText(key);
}

}  // namespace game::Expressions
