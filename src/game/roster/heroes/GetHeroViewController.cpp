#include "game/roster/heroes/GetHeroViewController.h"

#include "engine/content/Content.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/NotBuilt.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/HeroScriptData.h"
#include "game/title/menu/TitleViewMenuManager.h"

namespace game {

REGISTER(GetHeroViewController);

void GetHeroViewController::GetNewHero(int ID) {
    NotBuilt("GetHeroViewController's stage");
    const std::string& name = PartyManager::instance->heroDatabase->datas[ID]->Name;
    GetComponentInChildren<Text>()->SetTerm("Msg_HeroJoinsParty", {Translations::Get("C_" + name)});
    object->FindDeep("Picture")->GetComponent<Image>()->SetPicture("Icon_" + name);
    back.Push(this, [this] { BackToTitle(); });
}

void GetHeroViewController::BackToTitle() {
    if (TitleViewMenuManager::instance->isRedeemingLevel) TitleViewMenuManager::instance->DisplayNextLandmarkAnim();
    back.Pop();
    TitleViewMenuManager::instance->ClosePopUpEvent();
    Content::ReleaseInstance(object);
}

void GetHeroViewController::Describe(Fields& f) {
    Component::Describe(f);
    CALLS(BackToTitle);
}

}  // namespace game
