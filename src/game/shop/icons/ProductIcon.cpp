#include "game/shop/icons/ProductIcon.h"

#include "engine/text/Numbers.h"
#include "engine/views/Views.h"
#include "game/data/rewards/BundleContent.h"
#include "game/data/rewards/RewardLook.h"
#include "game/shell/screens/ShowOnly.h"

namespace game {

REGISTER(ProductIcon);

namespace {
constexpr int MINION_PICTURE = 0, ITEM_PICTURE = 1, PLAIN_PICTURE = 2;

std::string KeyByAmount(const char* prefix, std::initializer_list<std::int64_t> limits, std::int64_t amount) {
    return prefix + ToText(std::ranges::count_if(limits, [amount](std::int64_t limit) { return amount > limit; }));
}
}  // namespace

std::string ProductIcon::GemGetKeyByValue(std::int64_t value) { return KeyByAmount("Shop_GemImage", {50, 105, 220, 450, 950}, value); }

std::string ProductIcon::CoinGetKeyByValue(std::int64_t value) { return KeyByAmount("Shop_CoinImage", {5000, 40000}, value); }

void ProductIcon::Init(const BundleContent& given) {
    using Kind = BundleContent::ContentType;
    reward = std::make_shared<BundleContent>(given);
    const RewardLook look = LookOf(given);
    const bool isUnit = look.shape == RewardLook::Shape::Unit, isItem = look.shape == RewardLook::Shape::Item;
    const int slot = isUnit ? MINION_PICTURE : isItem ? ITEM_PICTURE : PLAIN_PICTURE;
    ShowOnly(ProductImageTrans, slot);
    if (isUnit) ShowUnit(look);
    else ProductImageTrans.at(slot)->GetComponent<Image>()->picture = look.picture;
    if (look.frame) BorderImage->color = *look.frame;
    if (RandomEquipmentBG) RandomEquipmentBG->SetActive(isItem && given.contentType == Kind::SpecificPoolDraw);
    if (given.contentType == Kind::Gem) GemImageHandle(given.firstValue);
}

void ProductIcon::GemImageHandle(int amount) {
    ProductImageTrans.at(PLAIN_PICTURE)->GetComponent<Image>()->SetPicture(GemGetKeyByValue(amount));
}

void ProductIcon::ShowUnit(const RewardLook& look) {
    constexpr float ANY_SCALE = 0.8f;  // for one without a ground
    const Ref<Image> ground = ProductImageTrans.at(MINION_PICTURE)->GetComponent<Image>();
    ground->picture = look.ground;
    ground->color = look.ground ? look.groundColour : glm::vec4(1, 1, 1, 0);
    const Ref<Object> face = ground->object->Child("face");
    face->SetLocalScale(look.ground ? 1 : ANY_SCALE);
    face->GetComponent<Image>()->picture = look.picture;
}

void ProductIcon::CellOnClick() {
    if (reward) reward->ShowDetail();
}

void ProductIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(ProductImageTrans, RandomEquipmentBG, BorderImage);
    CALLS(CellOnClick);
}

}  // namespace game
