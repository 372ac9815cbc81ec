#include "game/shell/screens/RedeemItemCell.h"

#include "engine/text/Numbers.h"
#include "engine/views/widgets/Image.h"
#include "engine/views/widgets/Text.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/BundleContent.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(RedeemItemCell);

constexpr glm::vec4 GOLD(1, 0.8f, 0.08f, 1);
constexpr glm::vec4 BLUE(0.15f, 0.8f, 1, 1);
constexpr glm::vec4 WHITE(1, 1, 1, 1);

enum Icon : std::size_t { COIN_ICON, GEM_ICON, EXP_ICON, GENERAL_ICON };
enum Token : std::size_t { AMETHYST, RUBY, ENHANCEMENT_STONE, EMERALD };

void RedeemItemCell::Init(Type kind, int amount, int id, int rareInt, bool isTimeLimit) {
    const auto& tokens = ReferenceAssets::instance->MPTokenSprites;
    const auto& upgradeItems = ReferenceAssets::instance->MinionUpgradeItemSprite;
    const std::string count = ToText(amount);
    const std::string shortCount = PlayerSaveDataManager::LongToShortString(amount);
    switch (kind) {
        case Type::Coin:
            ShowIcon(COIN_ICON);
            ShowAmount(shortCount, GOLD);
            break;
        case Type::Gem:
            ShowIcon(GEM_ICON);
            ShowAmount(count, BLUE);
            break;
        case Type::Exp:
            ShowIcon(EXP_ICON);
            ShowAmount(shortCount, WHITE);
            break;
        case Type::Minion:
            ShowMinion(id, isTimeLimit);
            ShowAmount(count, WHITE);
            break;
        case Type::Equipment: {
            constexpr int TIME_LIMITED_RARITY = 4;
            ShowEquipment(id, isTimeLimit ? TIME_LIMITED_RARITY : rareInt, amount);
            if (isTimeLimit) EquipIcon->TimeLimitObj->SetActive(true);
            break;
        }
        case Type::Stamina:
            ShowIcon(GENERAL_ICON);
            ShowAmount(count, WHITE);
            break;
        case Type::Ruby:
            ShowPicture(tokens, RUBY);
            ShowAmount(count, WHITE);
            break;
        case Type::Amethyst:
            ShowPicture(tokens, AMETHYST);
            ShowAmount(count, WHITE);
            break;
        case Type::EnhancementStone:
            ShowPicture(tokens, ENHANCEMENT_STONE);
            ShowAmount(count, WHITE);
            break;
        case Type::MinionUpgradeItem:
            ShowPicture(upgradeItems, 0);
            ShowAmount(count, GOLD);
            break;
        case Type::EpicMinionUpgradeItem:
            ShowPicture(upgradeItems, 1);
            ShowAmount(count, GOLD);
            break;
        case Type::Emerald:
            ShowPicture(tokens, EMERALD);
            ShowAmount(count, WHITE);
            break;
    }
}

void RedeemItemCell::Init(const BundleContent& content) {
    using Kind = BundleContent::ContentType;
    switch (content.contentType) {
        case Kind::Minion:
            ShowMinion(content.firstValue, /*isTimeLimit=*/false);
            AmountText->object->SetActive(false);
            break;
        case Kind::Equipment: ShowEquipment(content.firstValue, content.secondValue, content.thirdValue); break;
        case Kind::Coin:
            ShowIcon(COIN_ICON);
            ShowAmount(ToText(content.firstValue), GOLD);
            break;
        case Kind::Gem: Init(Type::Gem, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::EnhancementStone: Init(Type::EnhancementStone, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::Ruby: Init(Type::Ruby, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::Amethyst: Init(Type::Amethyst, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::MinionUpgradeItem: Init(Type::MinionUpgradeItem, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::EpicMinionUpgradeItem: Init(Type::EpicMinionUpgradeItem, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        case Kind::Emerald: Init(Type::Emerald, content.firstValue, 0, 0, /*isTimeLimit=*/false); break;
        default: ShowAmount(ToText(content.firstValue), AmountText->color); break;
    }
}

void RedeemItemCell::ShowMinion(int id, bool isTimeLimit) {
    CardIcon->object->SetActive(true);
    CardIcon->Init(PartyManager::instance->minionDatabase->datas[id], /*showType=*/false);
    if (isTimeLimit) CardIcon->TimeLimitObj->SetActive(true);
}

void RedeemItemCell::ShowEquipment(int id, int rareInt, int amount) {
    EquipIcon->object->SetActive(true);
    EquipIcon->Init(id, rareInt);
    ShowAmount(ToText(amount), WHITE);
    AmountText->object->SetActive(amount > 1);
}

void RedeemItemCell::ShowAmount(const std::string& amount, const glm::vec4& colour) {
    AmountText->object->SetActive(true);
    AmountText->text = "x" + amount;
    AmountText->color = colour;
}

void RedeemItemCell::ShowIcon(std::size_t index) { RewardObjects.at(index)->SetActive(true); }

void RedeemItemCell::ShowPicture(const std::vector<std::shared_ptr<Picture>>& pictures, std::size_t index) {
    ShowIcon(GENERAL_ICON);
    RewardObjects.at(GENERAL_ICON)->GetComponentInChildren<Image>()->picture = pictures.at(index);
}

void RedeemItemCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(AmountText, RewardObjects, CardIcon, EquipIcon);
}

}  // namespace game
