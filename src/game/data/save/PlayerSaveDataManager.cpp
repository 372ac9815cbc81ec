#include "game/data/save/PlayerSaveDataManager.h"

#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/text/Numbers.h"
#include "engine/text/Texts.h"
#include "engine/views/widgets/Text.h"
#include "game/SingleInstance.h"
#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/requests/UntilKnown.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/progression/missions/MissionManager.h"
#include "game/run/levels/MapLevelSetting.h"
#include "game/shell/screens/Open.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/title/menu/TitleViewMenuManager.h"
#include "game/title/profile/PlayerProfilePopUpView.h"

namespace game {

REGISTER(PlayerSaveDataManager);

void PlayerSaveDataManager::OnCreate() { BecomeOnlyInstance(*this); }

// --- Writing the document ---

void PlayerSaveDataManager::SaveData(bool) {
    if (isSavePending) return;
    Log::Info("SaveData Called");
    isSavePending = true;
    isSavePending = static_cast<bool>(StartRoutine(SaveDataDelay()));
}

void PlayerSaveDataManager::FieldChanged(const void* address) {
    const PlayerSaveData::Field field = data->FieldAt(address);
    // The only one that has another name online.
    const std::string path = address == &data->clearedLevelNames ? "/clearedDailyBuiltMissionNames" : "/" + field.name;
    if (field.isCollection)
        FirebaseLoginManager::Queue(path, [keptAlive = data, field] { return field.written(); }, /*jsonRawUpdate=*/true);
    else FirebaseLoginManager::Queue(path, [value = field.written()] { return value; }, /*jsonRawUpdate=*/false);
    SaveData();
}

void PlayerSaveDataManager::FieldCaughtUp(const void* field) {
    FirebaseLoginManager::instance->CatchUp([this, field] { FieldChanged(field); });
}

void PlayerSaveDataManager::EntryChanged(const void* map, const std::string& key, bool isRemoved) {
    const PlayerSaveData::Field field = data->FieldAt(map);
    const std::string path = "/" + field.name + "/" + key;
    if (isRemoved) FirebaseLoginManager::SaveData(path, nullptr);
    else FirebaseLoginManager::Queue(path, [keptAlive = data, field, key] { return Value(field.written()[key]); }, /*jsonRawUpdate=*/true);
    SaveData();
}

// Tells that the save or a run's state can't be written: once in a scene, with which the message goes, until it is written again. What is
// played meanwhile goes with the game when the server's file lies on the same full disk.
void PlayerSaveDataManager::OnUpdate() {
    static Ref<ReferenceAssets> toldIn;
    if (NewPlayerPrefs::IsWriting()) return;
    const Ref<ReferenceAssets> scene = NewPlayerPrefs::Finish() ? nullptr : ReferenceAssets::instance;
    if (std::exchange(toldIn, scene) != scene && scene)
        scene->DisplayFailureMessage("Msg_NotSaved", Files::DataFolder(), /*isSuccess=*/false);
}

static bool IsPurchaseBlocking() { return IAPManager::instance->IsServerBlocking(); }

Routine PlayerSaveDataManager::SaveDataDelay() {
    constexpr double DELAY = 0.2;  // real seconds, in which a burst of changes becomes one write
    co_await RealSeconds(DELAY);
    while (IsPurchaseBlocking()) co_await NextFrame();
    isSavePending = false;  // what changes from now on is written by the next one
    Write();
    while (NewPlayerPrefs::IsWriting()) co_await NextFrame();
    const bool isWritten = NewPlayerPrefs::Finish();
    // What was bought while the file was written is in the next one, which then tells it.
    if (isSavePending) co_return;
    if (isWritten) IAPManager::instance->PurchaseSaveFinish(/*localSide=*/true);
    else IAPManager::instance->PurchaseSaveFailed(/*localSide=*/true);
}

void PlayerSaveDataManager::Write() {
    if (data) {
        NewPlayerPrefs::SetString("data", ToJson(*data));
        writtenVersion = data->versionIndex;
    }
    NewPlayerPrefs::Flush();
}

void PlayerSaveDataManager::WritePending() {
    if (isSavePending && !IsPurchaseBlocking()) Write();
    else NewPlayerPrefs::Flush();
}

void PlayerSaveDataManager::WriteBeforeLeaving() {
    WritePending();
    NewPlayerPrefs::Finish();
}

void PlayerSaveDataManager::OnPause(bool paused) {
    if (paused) WriteBeforeLeaving();
}
void PlayerSaveDataManager::OnFocus(bool focused) {
    if (!focused) WriteBeforeLeaving();
}
void PlayerSaveDataManager::OnQuit() { WriteBeforeLeaving(); }

void PlayerSaveDataManager::SaveUsingMinionList() { SaveChanged(data->p_usingMinion); }

void PlayerSaveDataManager::SaveMinionCardCount() { SaveChanged(data->p_minionCards); }

void PlayerSaveDataManager::SaveUpgrade() { SaveData(); }

// --- Loading ---

void PlayerSaveDataManager::ReInit() {
    inited = false;
    data = std::make_shared<PlayerSaveData>();
    showLevelBundlePopUp = 0;
    GiftDatas = nullptr;
    IAPManager::instance->passes = nullptr;
}

void PlayerSaveDataManager::LoadAllData() {
    std::string step = "Start";
    try {
        if (!inited) {
            LoadFirstTime(step);
        } else if (const Ref<ReferenceAssets> assets = ReferenceAssets::instance) {
            Log::Info("Load All Data: ReferenceAssets.instance set coin and gem");
            assets->CoinText->text = LongToShortString(data->iap_coin);
            assets->GemText->text = ToText(data->iap_gem);
        }
    } catch (...) {
        const std::exception_ptr error = std::current_exception();
        FirebaseUtility::ErrorFunctionTryCatch([&] { std::rethrow_exception(error); }, "PlayerSaveDataManager.LoadAllData > " + step);
    }
}

void PlayerSaveDataManager::LoadFirstTime(std::string& step) {
    ConvertOldLevels();
    if (FirebaseUtility::IsClockSet()) data->CapChestTimers(FirebaseUtility::GetDateTime());
    step = "PlayerRequiredExp";
    playerRequiredExp = PlayerRequiredExp(data->pl_playerLevel);
    currGameMode = static_cast<GameMode>(NewPlayerPrefs::GetInt("CurrGameMode", 0));
    startGameWeekday = NewPlayerPrefs::GetInt("startGameWeekday", 0);

    step = "MapLevelSetting.instance.Init";
    MapLevelSetting::instance->Init();
    step = "MissionManager.instance.Init";
    MissionManager::instance->Init();
    step = "FirebaseUtility.GetGiftItems";
    ReadGifts();

    MoveOldEventTokens();
    SeeLatestLevel();
    RankingEventManager::PLAYER_TAG_INT = data->pl_tagInt;
    inited = true;
}

void PlayerSaveDataManager::ReadGifts() {
    const auto take = [this](const services::Answer& answer, const FirebaseUtility::Gifts& gifts) {
        if (!answer) return;
        const auto known = std::exchange(GiftDatas, std::make_shared<FirebaseUtility::Gifts>(gifts));
        // The open box shows the known records. What a pass gives may still be on its way to the server.
        for (const auto& [code, gift] : known ? *known : FirebaseUtility::Gifts()) {
            const std::shared_ptr<RedeemCodeData> read = GiftDatas->Get(code);
            if (read && !gift->isRedeemed) *gift = *read;
            const bool isOfPass = gift->RedeemType >= RedeemCodeData::RedeemReasonType::MonthlyPassResource;
            if (read || gift->isRedeemed || isOfPass) (*GiftDatas)[code] = gift;
        }
        if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->UpdateGiftCount();
        if (GiftBoxViewController::instance) GiftBoxViewController::instance->Refresh();
    };
    UntilKnown<FirebaseUtility::Gifts>(&FirebaseUtility::GetGiftItems, {this, take});
}

// Documents of the oldest layout count levels by acts of other lengths.
void PlayerSaveDataManager::ConvertOldLevels() {
    constexpr std::size_t RESULT = 10;  // entry of m_redeemRecords that keeps the result of an earlier conversion
    PlayerSaveData& save = *data;
    if (save.normal_level != 0 || save.t_tutorialPhase <= 1) return;

    std::vector<int>& records = save.m_redeemRecords;
    if (records.size() > RESULT && records[RESULT] > 0) {
        save.level = 0;
        save.normal_level = records[RESULT];
        save.nightmare_level = save.eq_equipings[0];
        save.hell_level = save.eq_equipings[1];
    } else if (save.level > 0) {
        const int normal = UpdateNewLevel(save.level), nightmare = UpdateNewLevel(save.nightmare_level);
        const int hell = UpdateNewLevel(save.hell_level), worldEnd = UpdateNewLevel(save.worldend_level);
        if (records.size() > 15) {
            records[14] = records[4] = records[11] = 0;
            records[RESULT] = normal;
            save.eq_equipings[0] = save.nightmare_level;
            save.eq_equipings[1] = save.hell_level;
            SaveChanged(save.eq_equipings);
        }
        save.level = 0;
        save.normal_level = normal;
        save.nightmare_level = nightmare;
        save.hell_level = hell;
        save.worldend_level = worldEnd;
        Log::Info(Format("Updated Normal Level: {0}, Nightmare: {1}, Hell: {2}", normal, nightmare, hell));
    }
    SaveChanged(save.level, save.normal_level, save.nightmare_level, save.hell_level, save.worldend_level);
}

// Older documents knew one event at a time.
void PlayerSaveDataManager::MoveOldEventTokens() {
    const std::string event = data->mp_eventRecordID.value_or("");
    if (event.empty()) return;
    if (!data->mp_eventMPRecords.contains(event)) data->mp_eventMPRecords[event] = static_cast<int>(data->mp_eventMP);
    OrderedMap<std::string, int>& bought = data->mp_eventPurchaseRecords[event];
    for (const auto& [product, count] : data->mp_eventPurchaseRecord)
        if (!bought.contains(product)) bought[product] = count;
    data->mp_eventPurchaseRecord.clear();
    data->mp_eventMP = 0;
    data->mp_eventRecordID = "";
    SaveData();
}

void PlayerSaveDataManager::SeeLatestLevel() {
    if (data->latestSeenLevel != 0 || data->normal_level <= 0) return;
    const int highest = std::max({data->normal_level, data->nightmare_level, data->hell_level, data->worldend_level});
    data->latestSeenLevel = MapLevelSetting::instance->GetLevelFromInt(highest).x + 1;
    SaveData();
}

void PlayerSaveDataManager::UpdateDataFromOldVersion() {}  // a document always has its list of redeemed codes

// --- Gifts and profile ---

int PlayerSaveDataManager::GetGiftCount() const {
    if (!GiftDatas) {
        Log::Error("PlayerSaveDataManager.GetGiftCount: ");
        return 0;
    }
    const auto waits = [](const auto& gift) { return gift.second && !gift.second->isRedeemed && !gift.second->HasExpired(); };
    return static_cast<int>(std::ranges::count_if(*GiftDatas, waits));
}

void PlayerSaveDataManager::ShowEditProfilePopUp() { OpenPopUp<PlayerProfilePopUpView>("PlayerProfileUpdatePopUp", this); }

// --- Texts ---

std::string PlayerSaveDataManager::LongToShortString(std::int64_t i) {
    if (i == 0) return "0";
    if (i < 0) return "-" + LongToShortString(i == INT64_MIN ? INT64_MAX : -i);

    constexpr std::string_view SUFFIXES = "kMGTPEZY";
    const int thousands = static_cast<int>(static_cast<float>(std::log10(static_cast<double>(i))) / 3);
    if (thousands == 0) return ToText(i);
    std::string text = ToText(static_cast<float>(static_cast<double>(i) / std::pow(1000.0, thousands)));
    text.resize(std::min<std::size_t>(text.size(), text.find('.') >= 3 ? 3 : 4));
    return text + SUFFIXES[static_cast<std::size_t>(thousands - 1)];
}

std::string PlayerSaveDataManager::FormatTimeSpan(TimeSpan t) {
    std::string text;
    const auto add = [&text](int value) { text += (value <= 9 && !text.empty() ? "0" : "") + std::to_string(value) + ":"; };
    if (t.TotalDays() >= 1) add(t.Days());
    if (t.TotalHours() >= 1) add(t.Hours());
    if (t.TotalMinutes() >= 1) add(t.Minutes());
    else text += "0:";
    return text + (t.Seconds() <= 9 ? "0" : "") + std::to_string(t.Seconds());
}

}  // namespace game
