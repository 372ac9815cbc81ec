#include "game/title/profile/PlayerEditNamePopUpView.h"

#include "engine/text/Numbers.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "engine/views/letters/CharacterKind.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/events/leaderboards/LeaderboardPopUpView.h"
#include "game/events/leaderboards/RankingEventManager.h"
#include "game/shell/screens/PopUpViewBase.h"
#include "game/shop/purchases/IAPManager.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(PlayerEditNamePopUpView);

// --- What a name may be ---

// No emoji, and no marks that pile up on other characters.
static bool MayBeTyped(char32_t character) { return character <= 0xFFFF && engine::KindOf(character) == CharacterKind::Other; }

bool PlayerEditNamePopUpView::IsIllegal(const std::string& name) {
    return std::ranges::any_of(NotAvailableChars, [&](const char* text) { return name.find(text) != std::string::npos; });
}

// Characters beyond the Latin ones are twice as wide.
bool PlayerEditNamePopUpView::CheckNameLength(const std::string& name) {
    constexpr int WIDEST = 20;
    const std::u32string characters = ToCharacters(name);
    return std::ssize(characters) + std::ranges::count_if(characters, [](char32_t character) { return character > 0xFF; }) <= WIDEST;
}

std::string PlayerEditNamePopUpView::GenerateRandomNameStatic() {
    constexpr int FIRST_WORDS = 72, SECOND_WORDS = 74;
    for (;;) {
        std::string name = Translations::Get("Player_RandomName_A_" + ToText(Random::Range(0, FIRST_WORDS)));
        name += Translations::Get("Player_RandomName_B_" + ToText(Random::Range(0, SECOND_WORDS)));
        if (CheckNameLength(name)) return name;
    }
}

// --- The pop-up ---

void PlayerEditNamePopUpView::Init() {
    PopUpViewBase::Init();
    isTitlePopUpEvent = true;
    EditNameInputField->text = Save().pl_playerName.value_or("");
    EditNameInputField->filter = &MayBeTyped;
    if (EditNameInputField->text.empty()) EditNameInputField->Focus();  // who has a keyboard may type at once
    backKeyLock.Set(this);
}

std::string PlayerEditNamePopUpView::TypedName() const {
    constexpr std::array<std::string_view, 3> BLANKS{" ", "\u00A0", "\u3000"};
    std::string name = EditNameInputField->text;
    for (std::size_t before = 0; before != name.size();) {
        before = name.size();
        for (const std::string_view blank : BLANKS) {
            if (name.starts_with(blank)) name.erase(0, blank.size());
            if (name.ends_with(blank)) name.resize(name.size() - blank.size());
        }
    }
    return name;
}

void PlayerEditNamePopUpView::CheckEditingName() {
    const std::string name = TypedName();
    const char* objection = IsIllegal(name) ? "PlayerProfile_IllegalName" : !CheckNameLength(name) ? "PlayerProfile_NameTooLong" : nullptr;
    EditingNameWarningText->text = objection ? Translations::Get(objection) : "";
    ConfirmButton->interactable = !objection && !name.empty();
}

void PlayerEditNamePopUpView::GenerateRandomName() {
    EditNameInputField->text = GenerateRandomNameStatic();
    CheckEditingName();
}

bool PlayerEditNamePopUpView::IsNameChanged() const { return Save().pl_playerName.value_or("") != TypedName(); }

void PlayerEditNamePopUpView::ConfirmButtonOnClick() {
    if (!IsNameChanged()) return;
    SaveName();
    ClosePopUp();
}

void PlayerEditNamePopUpView::SaveName() {
    Save().pl_playerName = TypedName();
    SaveChanged(Save().pl_playerName);
    NameUpdatedHandle();
}

void PlayerEditNamePopUpView::ClosePopUp() {
    if (TypedName().empty()) {  // shown, but not saved: the player is asked again
        EditNameInputField->text = PlayerSaveData::GetDefaultName();
        NameUpdatedHandle();
    }
    backKeyLock.Release();
    PopUpViewBase::ClosePopUp();
}

// --- Where the name is shown ---

std::vector<Ref<LeaderboardCell>> PlayerEditNamePopUpView::OwnLeaderboardCells() {
    const Ref<LeaderboardPopUpView> board = LeaderboardPopUpView::Opened();
    if (!board) return {};
    std::vector cells{board->SelfLeaderboardCell};
    if (RankingEventManager::myScoreData && RankingEventManager::myScoreData->score > 0)
        cells.push_back(board->GetCell(RankingEventManager::myRanking));
    std::erase(cells, nullptr);
    return cells;
}

void PlayerEditNamePopUpView::NameUpdatedHandle() {
    const std::string name = RankingEventManager::MyName();
    for (const Ref<LeaderboardCell>& cell : OwnLeaderboardCells()) cell->NameText->text = name;
    for (const std::string& event : IAPManager::instance->RankingEventKeys) {
        if (RankingEventManager::myScoreData) RankingEventManager::myScoreData->userName = name;
        for (int hero = 0; hero < PartyManager::instance->heroDatabase->datas.Size(); ++hero)
            RankingEventManager::UploadEditedName(event, hero);
    }
    if (TitleViewMenuManager::instance) TitleViewMenuManager::instance->PlayerNameText->text = name;
}

void PlayerEditNamePopUpView::Describe(Fields& f) {
    PopUpViewBase::Describe(f);
    FIELDS(EditNameInputField, EditingNameWarningText, ConfirmButton);
    CALLS(ConfirmButtonOnClick, CheckEditingName, GenerateRandomName);
}

}  // namespace game
