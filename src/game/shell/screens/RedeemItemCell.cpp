#include "game/shell/screens/RedeemItemCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/data/party/PartyManager.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(RedeemItemCell);

constexpr int REWARD_PICTURE = 0, REWARD_CARD = 1, REWARD_ITEM = 2;

void RedeemItemCell::Init(Type kind, int amount, int id, int rareInt, bool isTimeLimit) {
    constexpr int TIME_LIMITED_RARITY = 4;
    if (kind == Type::Minion) {
        ShowMinion(id, isTimeLimit);
        ShowAmount(ToText(amount), glm::vec4(1));
    } else if (kind == Type::Equipment) {
        ShowEquipment(id, isTimeLimit ? TIME_LIMITED_RARITY : rareInt, amount);
        if (isTimeLimit) EquipIcon->TimeLimitObj->SetActive(true);
    } else {
        Show(LookOf(kind, amount));
    }
}

void RedeemItemCell::Init(const BundleContent& content) {
    using Kind = BundleContent::ContentType;
    if (content.contentType == Kind::Equipment) return ShowEquipment(content.firstValue, content.secondValue, content.thirdValue);
    if (content.contentType != Kind::Minion) return Show(LookOf(content));
    ShowMinion(content.firstValue, /*isTimeLimit=*/false);
    AmountText->object->SetActive(false);
}

void RedeemItemCell::Show(const RewardLook& look) {
    ShowOnly(RewardObjects, look.picture ? REWARD_PICTURE : -1);
    RewardObjects.at(REWARD_PICTURE)->GetComponent<Image>()->picture = look.picture;
    ShowAmount(look.amount, look.colour);
}

void RedeemItemCell::ShowMinion(int id, bool isTimeLimit) {
    ShowOnly(RewardObjects, REWARD_CARD);
    CardIcon->Init(PartyManager::instance->minionDatabase->datas[id], /*showType=*/false);
    if (isTimeLimit) CardIcon->TimeLimitObj->SetActive(true);
}

void RedeemItemCell::ShowEquipment(int id, int rareInt, int amount) {
    ShowOnly(RewardObjects, REWARD_ITEM);
    EquipIcon->Init(id, rareInt);
    ShowAmount(ToText(amount), glm::vec4(1));
    AmountText->object->SetActive(amount > 1);
}

void RedeemItemCell::ShowAmount(const std::string& amount, const glm::vec4& colour) {
    AmountText->object->SetActive(!amount.empty());
    AmountText->text = "x" + amount;
    AmountText->color = colour;
}

void RedeemItemCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(AmountText, RewardObjects, CardIcon, EquipIcon);
}

}  // namespace game
