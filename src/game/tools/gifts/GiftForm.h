#pragma once

#include <string>
#include <vector>

#include "game/progression/gifts/RedeemCodeData.h"

namespace game {

enum class RedeemMessageKey {
    Custom,
    DataLostApologize,
    GameBugApologize,
    AnniversaryCelebration,
    AnniversaryCelebrationCountdown,
    Tester_ThanksDebug,
    Questionnaire_rewards,
    Latest_version_delay,
    Tester_SendTestMaterials,
    RankingReward,
};

// All that an operator says about a gift: on the screen, or in the settings.
struct GiftForm {
    static constexpr const char* ITEM_DATE_FORM = "MM-dd-yyyy";

    // --- Lists of readable player ids ---
    std::vector<std::string> TESTER_IDS, TESTING_ACCOUNTS, TESTER_REWARD_IDS;
    std::string playersJsonPath;  // a file of user id → end of the pass, ms since 1970

    // --- What it says ---
    std::string RedeemCodeID;  // what the gifts' ids begin with
    RedeemCodeData::RedeemReasonType RedeemReason = RedeemCodeData::RedeemReasonType::Reward;
    std::string RedeemIconAddressableKey;
    RedeemMessageKey redeemMessageKey = RedeemMessageKey::Custom;
    std::string RedeemMessageTerm;  // for Custom
    std::string mail;

    // --- When. A count of days that is 0 gives way to the date beside it. ---
    bool NoEndDate = false;
    bool today = true;
    std::string RedeemCodeStartDate;
    int expireDayFromStart = 0;
    std::string RedeemCodeExpireDate;
    int endDayFromStart = 0;
    std::string RedeemCodeEndDate;
    int itemExpireDayFromStart = 0;  // negative: its cards and items stay
    std::string EquipmentMinionExpiryDate;
    bool ignoreAndroid = false, ignoreIOS = false, ignoreQooapp = false;

    // --- What it holds ---
    int RedeemCodeCoin = 0, RedeemCodeGem = 0, RedeemCodePlayerExp = 0, RedeemCodeStamina = 0;
    int RedeemCodeRuby = 0, RedeemCodeAmethyst = 0, RedeemCodeStone = 0;
    std::vector<int> RedeemMinionIDs, RedeemMinionCardAmounts;               // pairwise
    std::vector<int> RedeemEquipmentDataTreeIDs, RedeemEquipmentRarityInts;  // pairwise
    bool AddWelcomeBundle = false, AddForestBundle = false, AddBlazingBundle = false, AddHolyBundle = false;
    bool AddFishingBundle = false, AddHappyFishBundle = false, AddPirateBundle = false, AddBirthdayBundle = false;
    int PlayerLevel = 0;  // 0 to 90: the experience up to it is added

    // These throw a Form::Mistake.
    void AddMinion(int id, int amount);
    void AddEquipment(int id, int rarity);
    RedeemCodeData Compose(const DateTime& now) const;

    static std::string Contents(const RedeemCodeData& gift);  // for a question: "900 gems, 3 × Moss"; empty: nothing

    std::string MsgKey() const;
    void Describe(Fields& f);

private:
    void SetDates(RedeemCodeData& gift, const DateTime& now) const;
    void AddCards(RedeemCodeData& gift) const;
    void AddPresets(RedeemCodeData& gift) const;
};

}  // namespace game
