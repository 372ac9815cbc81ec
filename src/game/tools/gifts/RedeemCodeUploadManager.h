#pragma once

#include <string>
#include <vector>

#include "game/tools/gifts/GiftForm.h"
#include "game/tools/gifts/GiftTarget.h"

namespace game {

// The operator's gift form, which writes gifts into the online database. It tells RedeemUploadManager how that goes.
class RedeemCodeUploadManager : public Component {
public:
    static inline Ref<RedeemCodeUploadManager> instance;

    Ref<Dropdown> MinionDrop, EquipDrop;
    Ref<TextField> MinionIdInput, MinionAmountInput, EquipIdInput, EquipRarityInput;
    Ref<TextField> MsgInput, CoinInput, ExpireInput;
    GiftForm form;
    std::vector<std::string> toPlayers;  // readable ids, from the player file

    // The one writer of gifts, also for the game itself, which doesn't wait for it. `stored` comes only after a success.
    static void UploadCode(const std::string& targetPath, const RedeemCodeData& data, std::function<void()> stored = {});

    void Upload(const GiftTarget& target);                            // throws a Form::Mistake before anything is written
    std::vector<std::string> ListOf(const GiftTarget& target) const;  // readable ids
    void LoadPlayersFromJson();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    RedeemCodeData SetUpRedeemCodeContent(const GiftTarget& target);
    void UploadCodeToUser(const std::string& id, const RedeemCodeData& data);
    void AddPlayerOf(const std::string& userID);

    void ExpiryChanged(std::string text);
    void AddMinion();
    void AddEquipment();
    void ClearMinions();
    void ClearEquipment();
    void Redraw();

    static inline int uploadTargetCount = 0;  // writes of the upload that are still to succeed
    std::string giftID;                       // of the latest upload
};

}  // namespace game
