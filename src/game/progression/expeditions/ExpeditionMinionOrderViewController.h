#pragma once

#include "game/data/tables/MinionScriptData.h"

namespace game {

// The panel that sorts and filters the minions for an expedition. What is chosen on it counts only by Apply.
class ExpeditionMinionOrderViewController : public Component {
public:
    using Tag = MinionScriptData::Tag;
    using Ethnicity = MinionScriptData::EthnicitySet;

    std::string img_btnDeselected, img_btnSelected;  // styles of the theme
    std::vector<Ref<Image>> btns_sort;               // as PartyViewController::SortingListCompareTo counts
    std::vector<Ref<Image>> btns_tag;                // by Tag

    int requestedSort = 0;
    Ethnicity requestedEthnic = Ethnicity::None;  // a minion has one, so only one can be asked for
    std::vector<Tag> requestedTag;                // all others

    static int StoredSort();

    void Init();  // shows what is in force
    void MainButtonClickHandle();
    void SortButtonClicked(int sortMethod);
    void FilterButtonClicked(Tag tag);
    void FilterEthnicClicked(Ethnicity tag);
    void Apply();
    void Cancel();

    void Describe(Fields& f) override;

private:
    std::vector<Tag> ChosenTags() const;
    void ShowChoice();
};

}  // namespace game
