#pragma once

#include <memory>
#include <string>

namespace game {

class EquipmentDataTree;

// The faces and poses that a hero owns. A face is an item; poses stand in `eq_skinPose`.
namespace Expressions {

constexpr int EXPRESSION_POSE_PRICE = 100000;  // coins
constexpr int SPECIAL_POSE_KEY = 1000;         // plus the special pose's number

std::shared_ptr<EquipmentDataTree> FaceItem(int heroID, int face);  // none: he has no such face; face 0 is his own
bool OwnsFace(int heroID, int face);
bool IsLimitedFace(int face);  // can't be bought

bool OwnsPose(int heroID, int key);
bool HasSpecialPose(int heroID, int pose);  // owned or not
void GivePose(int heroID, int key);
void GiveSpecialPose(int pose);              // to all who can take it
void GrantPoses(int heroID);                 // the first one, and those that owned items bring
std::string PoseState(int heroID, int key);  // of his animator; below 0: at rest

}  // namespace Expressions

}  // namespace game
