#include "game/tools/gifts/GiftForm.h"

#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "game/tools/operator/Form.h"

namespace game {

namespace {
constexpr std::array LEVEL_TO_EXP{0,      10,     20,     30,     50,     70,     100,    150,    200,    280,    350,    500,    680,
                                  900,    1200,   1500,   1900,   2400,   3000,   3600,   4400,   5200,   6100,   7200,   8300,   9400,
                                  11000,  12500,  14000,  16000,  18000,  20000,  22000,  24500,  27500,  30000,  33000,  36000,  39000,
                                  42500,  46500,  50000,  54000,  58500,  63000,  67500,  72000,  77000,  82000,  88000,  94000,  100000,
                                  106000, 113000, 120000, 127000, 135000, 142000, 150000, 159000, 167000, 176000, 185000, 195000, 205000,
                                  215000, 225000, 236000, 247000, 259000, 270000, 282000, 295000, 308000, 321000, 335000, 349000, 363000,
                                  378000, 393000, 408000, 424000, 440000, 457000, 474000, 492000, 510000, 528000, 547000, 566000, 586000};

struct PresetBundle {
    bool GiftForm::* isAdded;
    int coins, gems;
    std::optional<int> minion, epicItem;
};
constexpr PresetBundle PRESET_BUNDLES[] = {
    {&GiftForm::AddWelcomeBundle, 30'000, 150, 7},        {&GiftForm::AddForestBundle, 100'000, 700, 9},
    {&GiftForm::AddBlazingBundle, 150'000, 2500},         {&GiftForm::AddHolyBundle, 0, 2400, 20},
    {&GiftForm::AddFishingBundle, 100'000, 1600, 29, 48}, {&GiftForm::AddHappyFishBundle, 100'000, 750, {}, 48},
    {&GiftForm::AddPirateBundle, 100'000, 800, 29},       {&GiftForm::AddBirthdayBundle, 100'000, 750, {}, 57},
};

void CheckMinionCards(int id, int amount) {
    Form::CheckMinion(id);
    if (amount < 1 || amount > 99) throw Form::Mistake("The number of cards must be 1 to 99");
}

void AddAmount(int& sum, int more) {
    if (__builtin_add_overflow(sum, more, &sum)) throw Form::Mistake("An amount is too large");
}
}  // namespace

void GiftForm::AddMinion(int id, int amount) {
    CheckMinionCards(id, amount);
    RedeemMinionIDs.push_back(id);
    RedeemMinionCardAmounts.push_back(amount);
}

void GiftForm::AddEquipment(int id, int rarity) {
    Form::CheckEquipment(id, rarity);
    RedeemEquipmentDataTreeIDs.push_back(id);
    RedeemEquipmentRarityInts.push_back(rarity);
}

RedeemCodeData GiftForm::Compose(const DateTime& now) const {
    RedeemCodeData gift{.RedeemType = RedeemReason,
                        .GiftIconKey = RedeemIconAddressableKey,
                        .Coin = RedeemCodeCoin,
                        .Gem = RedeemCodeGem,
                        .PlayerExp = RedeemCodePlayerExp,
                        .Stamina = RedeemCodeStamina,
                        .Ruby = RedeemCodeRuby,
                        .Amethyst = RedeemCodeAmethyst,
                        .Stone = RedeemCodeStone,
                        .MsgKey = MsgKey(),
                        .MsgMail = Form::IsBlank(mail) ? "" : mail};
    gift.platformIgnore = ignoreAndroid * RedeemCodeData::ANDROID | ignoreIOS * RedeemCodeData::IOS | ignoreQooapp * RedeemCodeData::QOOAPP;
    SetDates(gift, now);
    AddCards(gift);
    AddPresets(gift);
    return gift;
}

void GiftForm::SetDates(RedeemCodeData& gift, const DateTime& now) const {
    gift.StartDate = today ? now.Date() : Form::Date(RedeemCodeStartDate, "RedeemCodeStartDate");
    gift.NoEndDate = NoEndDate;
    if (NoEndDate) return;
    const auto after = [&](int days, const std::string& date, const char* name) {
        return days != 0 ? gift.StartDate.AddDays(days) : Form::Date(date, name);
    };
    gift.ExpireDate = after(expireDayFromStart, RedeemCodeExpireDate, "RedeemCodeExpireDate");
    gift.EndDate = after(endDayFromStart, RedeemCodeEndDate, "RedeemCodeEndDate");
    if (itemExpireDayFromStart > 0 || (itemExpireDayFromStart == 0 && !EquipmentMinionExpiryDate.empty()))
        gift.ItemExpiryDate = after(itemExpireDayFromStart, EquipmentMinionExpiryDate, "EquipmentMinionExpiryDate").Format(ITEM_DATE_FORM);
}

// Checked once more, since the settings may fill the lists, too.
void GiftForm::AddCards(RedeemCodeData& gift) const {
    if (RedeemMinionIDs.size() != RedeemMinionCardAmounts.size()) throw Form::Mistake("Each minion needs its number of cards");
    if (RedeemEquipmentDataTreeIDs.size() != RedeemEquipmentRarityInts.size()) throw Form::Mistake("Each item needs its rarity");
    for (std::size_t i = 0; i < RedeemMinionIDs.size(); ++i) {
        CheckMinionCards(RedeemMinionIDs[i], RedeemMinionCardAmounts[i]);
        gift.AddCard(RedeemMinionIDs[i], RedeemMinionCardAmounts[i], /*isMinion=*/true);
    }
    for (std::size_t i = 0; i < RedeemEquipmentDataTreeIDs.size(); ++i) {
        Form::CheckEquipment(RedeemEquipmentDataTreeIDs[i], RedeemEquipmentRarityInts[i]);
        gift.AddCard(RedeemEquipmentDataTreeIDs[i], RedeemEquipmentRarityInts[i], /*isMinion=*/false);
    }
}

void GiftForm::AddPresets(RedeemCodeData& gift) const {
    constexpr int EPIC = 2;
    for (const PresetBundle& bundle : PRESET_BUNDLES) {
        if (!(this->*bundle.isAdded)) continue;
        AddAmount(gift.Coin, bundle.coins);
        AddAmount(gift.Gem, bundle.gems);
        if (bundle.minion) gift.AddCard(*bundle.minion, 1, /*isMinion=*/true);
        if (bundle.epicItem) gift.AddCard(*bundle.epicItem, EPIC, /*isMinion=*/false);
    }
    if (PlayerLevel < 0 || PlayerLevel >= std::ssize(LEVEL_TO_EXP)) throw Form::Mistake("PlayerLevel must be 0 to 90");
    AddAmount(gift.PlayerExp, LEVEL_TO_EXP[static_cast<std::size_t>(PlayerLevel)]);
}

std::string GiftForm::Contents(const RedeemCodeData& gift) {
    std::string list;
    const auto add = [&list](const std::string& entry) { list += (list.empty() ? "" : ", ") + entry; };
    for (const auto& [amount, name] : {std::pair{gift.Coin, "coins"},
                                       {gift.Gem, "gems"},
                                       {gift.PlayerExp, "experience"},
                                       {gift.Stamina, "stamina"},
                                       {gift.Ruby, "rubies"},
                                       {gift.Amethyst, "amethysts"},
                                       {gift.Emerald, "emeralds"},
                                       {gift.Stone, "stones"}})
        if (amount > 0) add(ToText(amount) + " " + name);
    for (const auto& [id, cards] : gift.MinionCards) add(Format("{0} × {1}", cards, Form::MinionName(id)));
    for (const auto& [id, rarities] : gift.EquipmentDatas)
        for (const int rarity : rarities) add(Format("{0} ({1}*)", Form::EquipmentName(id), rarity));
    if (!list.empty() && !gift.ItemExpiryDate.empty()) list += "; cards and items until " + gift.ItemExpiryDate;
    return list;
}

std::string GiftForm::MsgKey() const {
    if (redeemMessageKey == RedeemMessageKey::Custom) return RedeemMessageTerm;
    if (redeemMessageKey == RedeemMessageKey::Latest_version_delay) return "Latest version delayed apologize";
    return "GiftBoxMsg_" + NameOf(redeemMessageKey);
}

void GiftForm::Describe(Fields& f) {
    FIELDS(TESTER_IDS, TESTING_ACCOUNTS, TESTER_REWARD_IDS, playersJsonPath);
    FIELDS(RedeemCodeID, RedeemReason, RedeemIconAddressableKey, redeemMessageKey, RedeemMessageTerm);
    FIELDS(NoEndDate, today, RedeemCodeStartDate, expireDayFromStart, RedeemCodeExpireDate, endDayFromStart, RedeemCodeEndDate,
           itemExpireDayFromStart, EquipmentMinionExpiryDate, ignoreAndroid, ignoreIOS, ignoreQooapp);
    FIELDS(RedeemCodePlayerExp, RedeemMinionIDs, RedeemMinionCardAmounts, RedeemEquipmentDataTreeIDs, RedeemEquipmentRarityInts,
           PlayerLevel);
    FIELDS(AddWelcomeBundle, AddForestBundle, AddBlazingBundle, AddHolyBundle, AddFishingBundle, AddHappyFishBundle, AddPirateBundle,
           AddBirthdayBundle);
}

}  // namespace game
