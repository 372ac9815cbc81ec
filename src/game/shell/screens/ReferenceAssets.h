#pragma once

#include <functional>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "engine/text/DateTime.h"
#include "engine/text/Texts.h"
#include "game/shell/screens/BackEntry.h"
#include "game/shell/screens/Holds.h"
#include "game/shell/screens/RedeemItemCell.h"

namespace game {

class AbilityScriptableObject;
class Equipment;
class EquipmentBriefView;
class MinionScriptData;
struct BundleContent;

class UIHold;

// What every scene carries once: shared pictures, colours and content keys, the parents of pop-ups,
// messages to the player, and the input block.
class ReferenceAssets : public Component {
public:
    static inline Ref<ReferenceAssets> instance;
    static const DateTime START_DATETIME;  // 1970-01-01 UTC: stored times are milliseconds since then

    // --- Masks of physics layers ---
    static constexpr int GROUND_LAYER = 131072;         // layer 17
    static constexpr int PROP_LAYER = 16384;            // layer 14
    static constexpr int WORLD_AND_PROP_LAYER = 16898;  // layers 1, 9 and 14
    // What hides a unit, and stops a shot.
    static constexpr int COVER_LAYER = 1 << 9 | PROP_LAYER;

    // --- Content keys ---
    static constexpr const char* AddCoinItemKey = "Item_Coin";
    static constexpr const char* PotionItemKey = "Item_Potion";
    static constexpr const char* SPPotionItemKey = "Item_SPPotion";
    static constexpr const char* HealPotionParticleKey = "HealFX";
    static constexpr const char* HeroDeathEffectKey = "HeroDeathFX";
    static constexpr const char* EnemyDeathEffectKey = "EnemyDeathFX";
    static constexpr const char* BossDeathEffectKey = "BossDeathFX";
    static constexpr const char* GetMinionEffectKey = "MinionGetFX";
    static constexpr const char* TeleportEffectKey = "TeleportFX";
    static constexpr const char* GenerateEnemyEffectKey = "EnemySpawnFX";
    static constexpr const char* LevelUpEffectKey = "LevelUp";

    // --- Tables ---
    std::vector<Ref<Object>> CharacterFXs;                                    // templates by BuffVisualEffect
    std::vector<std::string> OnHitParticleAssetKeys{"", "SwordHitFX_ver1"};   // by kind of hit effect
    std::vector<std::shared_ptr<AbilityScriptableObject>> HellRandomAbility;  // for elite enemies; the first one heals
    std::vector<std::shared_ptr<Picture>> MPTokenSprites;                     // amethyst, ruby, stone, emerald, from the rewards' table
    std::vector<std::shared_ptr<Picture>> MinionUpgradeItemSprite;            // legendary, epic, from there too
    std::vector<std::shared_ptr<Picture>> characterTypeSprites;
    std::vector<std::shared_ptr<Picture>> EquipmentTypeSprites;  // by Equipment::Part
    std::vector<glm::vec4> AbilityRarityColors;
    std::vector<glm::vec4> RareBorderColors;
    std::vector<glm::vec4> CharacterRareColors;
    std::vector<glm::vec4> CharacterTypeColors;
    std::vector<glm::vec4> CharacterSkillTypeColors;
    std::vector<glm::vec4> EquipmentRareColors;
    std::vector<glm::vec4> EquipmentTypeColors;

    // --- The scene's shared parts ---
    Ref<Text> CoinText;
    Ref<Text> GemText;
    Ref<Object> UIBlock;  // this and the next two are shown by holds alone
    Ref<Object> BlackUIBlock;
    Ref<Object> IAPUIBlock;
    Ref<Object> MessageBoxContainer;  // parent of toasts
    Ref<Object> SafetyArea;           // parent of pop-ups
    std::string SuccessMessageBoxRef = "SuccessMessageBox";
    std::string FailureMessageBoxRef = "FailureMessageBox";

    // --- Toasts ---
    void DisplayFailureMessage(const std::string& term, bool isSuccess);
    void DisplayFailureMessage(const std::string& term, const FormatArgument& value, bool isSuccess);  // {0} is the value
    void DisplayFailureMessageNoTranslate(const std::string& message, bool isSuccess);

    // --- The input block, with the back key locked ---
    enum class Cover { None, Black, Waiting };  // that is seen meanwhile; Waiting has a spinner
    std::shared_ptr<UIHold> HoldUI(const Ref<Entity>& owner = nullptr, Cover cover = Cover::None);
    void SetUIBlock(bool enable);  // in pairs, for what has no place for a hold; lowering what is not raised does nothing
    void ResetUIBlock();           // ends all holds; what releases them later changes nothing
    int UIBlockCount() const;

    // --- Cards and rewards ---
    void DisplayNewCardView(const std::shared_ptr<MinionScriptData>& data, bool showNewLabel, int level, int playerLevel);
    void DisplayNewEquipmentView(const std::shared_ptr<Equipment>& equipment, bool showNewLabel, bool myEquipment);
    void DisplayNewEquipmentView(int dataTreeID, int rareInt, bool showNewLabel);
    void CloseNewPopUpView() { --NewPopUpViewCount; }

    // Shows the rewards and, with `apply`, grants them: once, even when the view can't be loaded.
    void SetUpRewardView(std::vector<std::shared_ptr<BundleContent>> rewards, bool apply);
    using RewardEntry = std::tuple<RedeemItemCell::Type, int, int, int>;  // kind, amount, id, rarity
    void SetUpRewardView(std::vector<RewardEntry> rewards, bool isTimeLimit, const std::string& msg);
    void CloseRewardView();  // the newest one

    // Lays out `ui` again after this much game time, 10 s at most.
    static Routine LayoutRebuildHelper(Ref<Object> ui, float wait);

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;
    void Describe(Fields& f) override;

private:
    friend class UIHold;

    struct RewardView {
        Ref<Object> view;
        BackEntry back;
    };
    void ShowCovers();
    void OpenEquipmentView(bool showNewLabel, std::function<void(EquipmentBriefView&)> fill);
    void ShowNewPopUp(const Ref<Object>& view, const Ref<Object>& newLabel, bool showNewLabel);
    Ref<Object> OpenRewardView(const Ref<Object>& view, const std::string& msg);  // answers the container of its cells
    static void AddRewardCell(const Ref<Object>& cells, std::function<void(RedeemItemCell&)> fill);
    void CloseRewardView(const Ref<Object>& view);

    std::vector<std::weak_ptr<UIHold>> holds;
    std::vector<std::shared_ptr<UIHold>> countedHolds;  // by SetUIBlock
    int NewPopUpViewCount = 0;
    std::vector<RewardView> rewardViews;
};

// A hold on the input block. It ends when the last copy of its pointer goes, with its owner, or by Release().
// Captured in the callback of a load, it ends also when that is dropped.
class UIHold {
public:
    UIHold(const Ref<ReferenceAssets>& assets, const Ref<Entity>& owner, ReferenceAssets::Cover cover)
        : assets(assets), backKey(owner), cover(cover) {}
    UIHold(const UIHold&) = delete;
    UIHold& operator=(const UIHold&) = delete;
    ~UIHold() { Release(); }
    void Release();

private:
    friend class ReferenceAssets;

    Ref<ReferenceAssets> assets;
    BackKeyLock backKey;  // the hold lasts as long as this
    ReferenceAssets::Cover cover;
};

}  // namespace game
