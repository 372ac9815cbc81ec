#include "game/progression/expeditions/ExpeditionMinionOrderViewController.h"

#include "engine/views/Views.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/progression/expeditions/ExpeditionViewController.h"

namespace game {

REGISTER(ExpeditionMinionOrderViewController);

constexpr const char* SORT_PREFERENCE = "SortingMinionOption_exped";

int ExpeditionMinionOrderViewController::StoredSort() { return NewPlayerPrefs::GetInt(SORT_PREFERENCE); }

void ExpeditionMinionOrderViewController::Init() {
    requestedSort = StoredSort();
    requestedEthnic = Ethnicity::None;
    requestedTag.clear();
    for (const Tag tag : ExpeditionViewController::MainOrderTags) {
        if (const auto ethnicity = ValueNamed<Ethnicity>(NameOf(tag))) requestedEthnic = *ethnicity;
        else requestedTag.push_back(tag);
    }
    ShowChoice();
}

void ExpeditionMinionOrderViewController::MainButtonClickHandle() {
    if (object->ActiveSelf()) return Cancel();
    Init();
    object->SetActive(true);
}

void ExpeditionMinionOrderViewController::SortButtonClicked(int sortMethod) {
    requestedSort = sortMethod;
    ShowChoice();
}

void ExpeditionMinionOrderViewController::FilterButtonClicked(Tag tag) {
    if (std::erase(requestedTag, tag) == 0) requestedTag.push_back(tag);
    ShowChoice();
}

void ExpeditionMinionOrderViewController::FilterEthnicClicked(Ethnicity tag) {
    requestedEthnic = tag == requestedEthnic ? Ethnicity::None : tag;
    ShowChoice();
}

void ExpeditionMinionOrderViewController::Apply() {
    NewPlayerPrefs::SetInt(SORT_PREFERENCE, requestedSort);
    ExpeditionViewController::MainOrderTags = ChosenTags();
    ExpeditionViewController::instance->InitMinionList();
    object->SetActive(false);
}

void ExpeditionMinionOrderViewController::Cancel() { object->SetActive(false); }

std::vector<MinionScriptData::Tag> ExpeditionMinionOrderViewController::ChosenTags() const {
    std::vector<Tag> tags = requestedTag;
    if (const auto tag = ValueNamed<Tag>(NameOf(requestedEthnic))) tags.push_back(*tag);
    return tags;
}

void ExpeditionMinionOrderViewController::ShowChoice() {
    const std::vector<Tag> chosen = ChosenTags();
    for (int sort = 0; sort < std::ssize(btns_sort); ++sort)
        btns_sort[sort]->style = sort == requestedSort ? img_btnSelected : img_btnDeselected;
    for (int tag = 0; tag < std::ssize(btns_tag); ++tag)
        btns_tag[tag]->style = std::ranges::count(chosen, static_cast<Tag>(tag)) > 0 ? img_btnSelected : img_btnDeselected;
}

void ExpeditionMinionOrderViewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(img_btnDeselected, img_btnSelected, btns_sort, btns_tag);
    CALLS(MainButtonClickHandle, SortButtonClicked, FilterButtonClicked, FilterEthnicClicked, Apply, Cancel);
}

}  // namespace game
