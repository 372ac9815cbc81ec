#include "game/progression/gifts/GiftBoxItemCell.h"

#include "engine/content/Content.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/data/abilities/Attaching.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/events/records/LimitEventBase.h"
#include "game/progression/gifts/GiftBoxViewController.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/shell/screens/ReferenceAssets.h"
#include "game/shell/screens/ShowOnly.h"
#include "game/shop/screen/ShopViewController.h"

namespace game {

REGISTER(GiftBoxItemCell);

// All gifts for an event's ranks say the same, so each also names its event, by whose key it goes.
static std::string MessageOf(const std::string& key, const RedeemCodeData& gift) {
    const std::string event = key.starts_with("Self-") ? LimitEventBase::TermOf(key.substr(5), "_Title") : "";
    return event.empty() ? gift.Message() : Translations::Get(event) + "\n" + gift.Message();
}

void GiftBoxItemCell::Init(const std::string& _key, const std::shared_ptr<RedeemCodeData>& _data) {
    key = _key;
    data = _data;
    object->name = "Gift " + key;
    ContentText->text = MessageOf(key, *data);
    ShowIcon();
    if (!data->NoEndDate) {
        const double seconds = std::min<double>((data->ExpireDate - FirebaseUtility::GetDateTime()).TotalSeconds(), INT32_MAX);
        data->remainSecond = static_cast<int>(seconds);
        ExpireDateText->SetTerm("TimeLeft", {ShopViewController::SecondToDateString(data->remainSecond, /*shortForm=*/true)});
    }
    ShowState();
}

void GiftBoxItemCell::ShowIcon() {
    const auto& pictures = GiftBoxViewController::instance->GiftReasonImages;
    const auto reason = static_cast<std::size_t>(data->RedeemType);
    RedeemReasonImage->picture = pictures.at(reason < pictures.size() ? reason : 0);
    if (data->GiftIconKey.empty() || !Picture::Exists(data->GiftIconKey)) return;
    RedeemReasonImage->object->SetActive(false);
    Content::Load<Picture>(data->GiftIconKey, this, [this](const ContentHandle& icon) {
        RedeemReasonImage->object->SetActive(true);
        if (icon.Failed()) return;
        ReleaseWithScene(icon);
        RedeemReasonImage->picture = icon.Get<Picture>();
    });
}

void GiftBoxItemCell::ShowState() {
    constexpr int YEAR = 365 * 86400;  // seconds: who has longer needs no reminder
    const bool endsSoon = !data->NoEndDate && data->remainSecond <= YEAR;
    RedeemButton->SetActive(!data->isRedeemed);
    RedeemedBlock->SetActive(data->isRedeemed);
    ExpireDateText->object->SetActive(!data->isRedeemed && endsSoon);
    ShowOnly(LockedGiftObjects, data->NoEndDate ? data->isLocked : -1);
}

void GiftBoxItemCell::OnClickHandle() {
    if (data->isRedeemed) return;
    if (!data->HasExpired()) return GiftBoxViewController::instance->RedeemGift(*this);
    ReferenceAssets::instance->DisplayFailureMessage("Msg_GiftIsExpired", /*isSuccess=*/false);
    ExpireDateText->SetTerm("Expired");
}

void GiftBoxItemCell::LockGiftOnClickHandle() {
    data->isLocked = !data->isLocked;
    if (data->isLocked) std::erase(Save().r_unlockedGifts, key);
    else Save().r_unlockedGifts.push_back(key);
    SaveChanged(Save().r_unlockedGifts);
    ShowState();
    GiftBoxViewController::instance->UpdateClearAllButton();
}

void GiftBoxItemCell::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(RedeemReasonImage, ContentText, ExpireDateText, RedeemButton, RedeemedBlock, LockedGiftObjects);
    CALLS(OnClickHandle, LockGiftOnClickHandle);
}

}  // namespace game
