#pragma once

#include <map>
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

    // A gift and to whom it goes.
    struct Parcel {
        std::string content;  // what it is, to whom: the same once more is the same parcel until all have it
        std::string id;
        RedeemCodeData gift;
        GiftTarget::Kind kind{};
        std::vector<std::string> receivers;  // readable ids, of a ranking those of their accounts
        std::set<std::string> reached;
    };
    // What the form holds now. Throws a Form::Mistake.
    std::shared_ptr<const Parcel> SetUpRedeemCodeContent(const GiftTarget& target);
    void Upload();  // sends that to those who don't have it yet
    void LoadPlayersFromJson();

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    struct Sending;
    std::vector<std::string> ListOf(const GiftTarget& target) const;
    void UploadTo(const std::string& path, const std::string& id, const std::shared_ptr<Sending>& sending);
    void UploadCodeToUser(const std::string& id, const std::shared_ptr<Sending>& sending);
    void Answered(const std::string& id, const std::string& reason, Sending& sending);  // no reason: it is there
    void Finish(const Sending& sending);
    void AddPlayerOf(const std::string& userID);

    void ExpiryChanged(std::string text);
    void AddMinion();
    void AddEquipment();
    void ClearMinions();
    void ClearEquipment();
    void Redraw();

    std::shared_ptr<Parcel> parcel;                         // of the last question
    std::map<std::string, std::shared_ptr<Parcel>> unsent;  // by content: those that haven't reached everybody
};

}  // namespace game
