#include "game/progression/gifts/RedeemCodeData.h"

#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/data/tables/Tables.h"

namespace game {

void RedeemCodeData::AddCard(int id, int value, bool isMinion) {
    if (isMinion) MinionCards[id] += value;
    else EquipmentDatas[id].push_back(value);
}

bool RedeemCodeData::HasExpired() const { return !NoEndDate && FirebaseUtility::GetDateTime() >= ExpireDate; }

// Operators write these: the game may not know the term, or the hero.
static std::string TermOrWords(const std::string& text) { return Translations::Has(text) ? Translations::Get(text) : text; }

static std::string HeroNamed(const std::string& id) {
    const auto& heroes = Tables::Get<HeroDatabase>()->datas;
    const int number = ParseInt(id).value_or(-1);
    return heroes.Has(number) ? Translations::Get("C_" + heroes[number]->Name) : id;
}

std::string RedeemCodeData::Message() const {
    const std::vector<std::string> parts = Split(MsgKey, '|');
    switch (parts.size()) {
        case 2: return Format(TermOrWords(parts[0]), parts[1]);
        case 3: return Format(TermOrWords(parts[0]), parts[1], parts[2]);
        case 4: return Format(TermOrWords(parts[0]), TermOrWords(parts[1]), parts[2], parts[3]);
        case 5: return Format(TermOrWords(parts[0]), TermOrWords(parts[1]), parts[2], parts[3], HeroNamed(parts[4]));
        default: break;
    }
    // Operators don't write in these languages.
    constexpr const char* APOLOGY = "GiftBoxMsg_GameBugApologize";
    const bool isForeign = Translations::Language() == "Japanese" || Translations::Language() == "Korean";
    return isForeign && !Translations::Has(MsgKey) && Translations::Has(APOLOGY) ? Translations::Get(APOLOGY) : TermOrWords(MsgKey);
}

std::string RedeemCodeData::Letter() const { return TermOrWords(MsgMail); }

void RedeemCodeData::Describe(Fields& f) {
    FIELDS(RedeemType, GiftIconKey, Coin, Gem, PlayerExp, Stamina, Ruby, Amethyst, Emerald, Stone, ExpireDate, StartDate, EndDate,
           NoEndDate, ItemExpiryDate, MinionCards, EquipmentDatas, MsgKey, MsgMail, platformIgnore);
}

}  // namespace game
