// Icons and cards of minions and equipment: who or what it is, until their screens are built.
#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/views/Views.h"
#include "game/data/equipment/Equipment.h"
#include "game/data/equipment/EquipmentDataTree.h"
#include "game/data/party/PartyManager.h"
#include "game/data/tables/MinionScriptData.h"
#include "game/roster/cards/CharacterIcon.h"
#include "game/roster/cards/EquipmentBriefView.h"
#include "game/roster/cards/EquipmentIcon.h"
#include "game/roster/minions/MinionDetailView.h"
#include "game/run/ending/GameEndViewController.h"
#include "game/run/flow/QuestManager.h"
#include "game/shell/screens/ReferenceAssets.h"

namespace game {

REGISTER(MinionDetailView);

static glm::vec4 ColourOf(const std::vector<glm::vec4>& colours, int rarity) {
    const auto index = static_cast<std::size_t>(rarity);
    return index < colours.size() ? colours[index] : glm::vec4(1);
}

static void Show(const Ref<Object>& view, const char* child, const std::shared_ptr<Picture>& picture) {
    if (const Ref<Object> image = view->FindDeep(child)) image->GetComponent<Image>()->picture = picture;
}
static void Tint(const Ref<Object>& view, const char* child, const glm::vec4& colour) {
    if (const Ref<Object> image = view->FindDeep(child)) image->GetComponent<Image>()->color = colour;
}
static void Write(const Ref<Object>& view, const char* child, const std::string& term) {
    if (const Ref<Object> text = view->FindDeep(child)) text->GetComponent<Text>()->SetTerm(term);
}

// False: the end screen of a run keeps the card open for now.
static bool LetEndScreenGoOn() {
    const Ref<GameEndViewController> screen = QuestManager::instance ? QuestManager::instance->gameEndViewController : nullptr;
    if (!screen) return true;
    if (!screen->CheckCanOpenNextCard()) return false;
    screen->OpenNextCard();
    return true;
}

// --- Minions and heroes ---

void MinionDetailView::InitView(const std::shared_ptr<MinionScriptData>& data, bool, int, int) {
    Show(object, "Picture", Picture::Named("Icon_" + data->Name));
    Tint(object, "Border", ColourOf(ReferenceAssets::instance->RareBorderColors, static_cast<int>(data->rare)));
    Write(object, "NameText", "C_" + data->Name);
    back.Push(this, [this] { Close(); });
}

void MinionDetailView::Close() {
    if (!LetEndScreenGoOn()) return;
    if (NewLabelObject && NewLabelObject->ActiveSelf()) ReferenceAssets::instance->CloseNewPopUpView();
    back.Pop();
    Content::ReleaseInstance(object);
}

void MinionDetailView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(NewLabelObject);
    CALLS(Close);
}

}  // namespace game
