// The list of minions, and who sits in which slot.
#include "game/progression/expeditions/ExpeditionViewController.h"

#include "engine/text/Numbers.h"
#include "game/data/party/PartyManager.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/expeditions/Expedition.h"
#include "game/progression/expeditions/ExpeditionCell.h"
#include "game/progression/expeditions/ExpeditionDatabase.h"
#include "game/progression/expeditions/ExpeditionMinionOrderViewController.h"
#include "game/progression/expeditions/ExpeditionNotices.h"
#include "game/progression/expeditions/ExpeditionScriptableObject.h"
#include "game/roster/cards/CharacterCell.h"
#include "game/roster/minions/MinionRules.h"
#include "game/roster/minions/PartyViewController.h"

namespace game {

static bool IsInParty(int minionID) { return std::ranges::count(Save().p_usingMinion, minionID) > 0; }

static bool IsListed(int minionID) {
    if (!ExpeditionDatabase::MayBeSent(minionID) || IsOnExpedition(minionID)) return false;
    return std::ranges::all_of(ExpeditionViewController::MainOrderTags,
                               [minionID](MinionScriptData::Tag tag) { return ExpeditionRequirement{tag}.IsCarriedBy(minionID); });
}

void ExpeditionViewController::InitMinionList() {
    std::vector<int> ids;
    for (const auto& [id, cards] : Save().p_minionCards)
        if (IsListed(id)) ids.push_back(id);
    const int sort = ExpeditionMinionOrderViewController::StoredSort();
    std::ranges::stable_sort(ids, [sort](int x, int y) { return PartyViewController::SortingListCompareTo(x, y, sort); });

    for (; characterCells.size() > ids.size(); characterCells.pop_back()) Destroy(characterCells.back()->object);
    while (characterCells.size() < ids.size()) characterCells.push_back(Instantiate(cardTemplate, CharacterCellsContainer));
    for (std::size_t i = 0; i < ids.size(); ++i) {
        characterCells[i]->object->name = "Recruit" + ToText(ids[i]);
        characterCells[i]->Init(ids[i], ExpeditionDatabase::IsMinionInUse(ids[i]), /*isHero=*/false);
    }
}

void ExpeditionViewController::ShowInUse(int minionID) {
    for (const Ref<CharacterCell>& card : characterCells) {
        if (card->ID != minionID) continue;
        card->isUsing = ExpeditionDatabase::IsMinionInUse(minionID);
        card->RefreshMinionListCard();
    }
}

void ExpeditionViewController::OpenMemberSelection(const Ref<ExpeditionCell>& row, int slot) {
    cell = row;
    place = slot;
    MinionListView->SetActive(true);
}

bool ExpeditionViewController::TakeCardTap(const Ref<CharacterCell>& card) {
    if (!MinionListView->Active()) return false;
    if (IsInParty(card->ID)) ConfirmUseMinionObj->Init(card);
    else SelectMember(card->ID, card->isUsing);
    return true;
}

void ExpeditionViewController::SelectMember(int minionID, bool isUsing) {
    MinionListView->SetActive(false);
    if (!cell) return;
    Expedition& expedition = *cell->expedition;
    DeselectMember(expedition.AssignedMinions.at(place), cell->expedition);
    if (isUsing && IsInParty(minionID)) PartyViewController::instance->UnuseMinion(minionID);
    DeselectMember(minionID);
    expedition.AssignedMinions.at(place) = minionID;
    SaveEntryChanged(Save().ex_expeditions, expedition.ExpeditionID);
    cell->ShowMembers();
    ShowInUse(minionID);
}

void ExpeditionViewController::DeselectMember(int minionID, std::shared_ptr<Expedition> fromExpedition) {
    if (minionID == Expedition::EMPTY_SLOT) return;
    if (!fromExpedition) fromExpedition = ExpeditionDatabase::ExpeditionOf(minionID);
    if (!fromExpedition) return;
    std::ranges::replace(fromExpedition->AssignedMinions, minionID, Expedition::EMPTY_SLOT);
    SaveEntryChanged(Save().ex_expeditions, fromExpedition->ExpeditionID);
    if (!isViewDisplaying) return;  // it is drawn anew when it opens
    CellOf(fromExpedition->ExpeditionID)->ShowMembers();
    ShowInUse(minionID);
}

void ExpeditionViewController::RemoveMember() {
    if (cell) DeselectMember(cell->expedition->AssignedMinions.at(place), cell->expedition);
    MinionListView->SetActive(false);
}

void ExpeditionViewController::FillMembers(const Ref<ExpeditionCell>& row) {
    for (const int id : std::array(row->expedition->AssignedMinions)) DeselectMember(id, row->expedition);
    cell = row;
    place = 0;
    for (const int id : row->expeditionData->AutoFillMinion()) {
        SelectMember(id, /*isUsing=*/false);
        ++place;
    }
    cell = nullptr;
    place = -1;
}

}  // namespace game
