#pragma once

#include <memory>
#include <set>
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

    // The one writer of gifts, also for the game itself.
    static void UploadCode(const std::string& targetPath, const RedeemCodeData& data, std::function<void()> stored = {},
                           std::function<void(const std::string& reason)> failed = {});

    // These throw a Form::Mistake before anything is written.
    const RedeemCodeData& SetUpRedeemCodeContent(const GiftTarget& target);  // what the form holds now
    void Upload(const GiftTarget& target);  // sends that. After a failure the same again reaches only those who lack it
    std::vector<std::string> ListOf(const GiftTarget& target) const;  // readable ids
    void LoadPlayersFromJson();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    struct Sending;
    void UploadTo(const std::string& path, const std::string& id, const std::shared_ptr<Sending>& sending);
    void UploadCodeToUser(const std::string& id, const std::shared_ptr<Sending>& sending);
    void Answered(const std::string& id, const std::string& reason, Sending& sending);  // no reason: it is there
    void AddPlayerOf(const std::string& userID);

    void ExpiryChanged(std::string text);
    void AddMinion();
    void AddEquipment();
    void ClearMinions();
    void ClearEquipment();
    void Redraw();

    RedeemCodeData gift;
    std::string giftID;             // of that gift
    std::string lastContent;        // what it is and to whom; empty: it is sent
    std::set<std::string> reached;  // who has it
};

}  // namespace game
