#pragma once

#include "game/Prelude.h"

namespace game {

struct RedeemCodeData;

// The row of one gift.
class GiftBoxItemCell : public Component {
public:
    Ref<Image> RedeemReasonImage;
    Ref<Text> ContentText;
    Ref<Text> ExpireDateText;
    Ref<Object> RedeemButton;
    Ref<Object> RedeemedBlock;
    std::vector<Ref<Object>> LockedGiftObjects;  // of a gift that never ends: unlocked, locked

    std::string key;
    std::shared_ptr<RedeemCodeData> data;  // the record in the save manager's GiftDatas

    void Init(const std::string& _key, const std::shared_ptr<RedeemCodeData>& _data);
    void ShowState();
    void OnClickHandle();
    void LockGiftOnClickHandle();

    void Describe(Fields& f) override;

private:
    void ShowIcon();
};

}  // namespace game
