// Gifts that wait online, and one-time codes.
#include <algorithm>

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "game/cloud/database/ReadDated.h"
#include "game/cloud/database/SnapshotReader.h"
#include "game/data/save/PlayerSaveData.h"
#include "game/data/save/PlayerSaveDataManager.h"
#include "game/progression/gifts/RedeemCodeData.h"
#include "game/tools/gifts/RedeemCodeUploadManager.h"
#include "services/Services.h"

namespace game {

using services::Answer;
using services::Snapshot;

namespace {
// Offers the signed-in player the gifts waiting online and claims typed-in codes. GetGiftItems
// reads the player's own node first; GiftsJsonHandle decodes it and stores the result in
// PersonalCachedGift. Only then is the public node read, because IsOffered uses that cache to
// leave out public gifts the player already has. A public gift that is offered and not yet
// redeemed is also uploaded below the player's id. A typed-in code takes another path and is
// claimed by a transaction on its MsgKey.
bool Holds(const std::vector<std::string>& codes, const std::string& code) {
    return std::find(codes.begin(), codes.end(), code) != codes.end();
}

// Both lists are taken out of the copy before FromValue and converted from the node itself by
// SnapshotReader. Exceptions are left to the callers: GiftsJsonHandle skips that gift,
// InputQooAppRedeemCode answers with an error.
std::shared_ptr<RedeemCodeData> ReadGift(const Snapshot& node) {
    auto gift = std::make_shared<RedeemCodeData>();
    Value rest = node.Get();
    rest.Remove("MinionCards");
    rest.Remove("EquipmentDatas");
    FromValue(rest, *gift);
    // A text that doesn't parse as a date stays as it was; 5 March 2024 becomes 03-05-2024.
    if (const auto day = DateTime::Parse(gift->ItemExpiryDate)) gift->ItemExpiryDate = day->Format("MM-dd-yyyy");  // from a season's file
    SnapshotReader::Convert(node.Child("MinionCards"), gift->MinionCards);
    SnapshotReader::Convert(node.Child("EquipmentDatas"), gift->EquipmentDatas);
    return gift;
}

// Is it offered to this player now? Marks it when it was redeemed before.
bool IsOffered(const std::string& code, RedeemCodeData& gift, bool isPublic, const DateTime& now) {
    // The platform field is a set of bits, so other bits may be set beside ANDROID. The start is
    // inclusive: a gift is offered from StartDate itself.
    if (gift.platformIgnore & RedeemCodeData::ANDROID || now < gift.StartDate) return false;
    const PlayerSaveData& save = *PlayerSaveDataManager::data;
    const bool isCached = FirebaseUtility::PersonalCachedGift.contains(code);
    // Asked before the expiry check, so a redeemed gift can still be listed after its ExpireDate.
    if (Holds(save.r_redeemedCodes, code)) {
        gift.isRedeemed = true;
        return !isCached;
    }
    if (Holds(save.r_receivedGifts, code) || (!gift.NoEndDate && now >= gift.ExpireDate)) return false;
    // An EndDate in the year 2000 or earlier means no end to the handing out. This limit binds
    // public gifts only: with EndDate 10 May and ExpireDate 20 May, on 15 May a public gift is no
    // longer offered, but one in the player's own node still is.
    const bool isHandedOut = gift.NoEndDate || gift.EndDate.Year() <= 2000 || now < gift.EndDate;
    return !isPublic || (isHandedOut && !isCached);
}
}  // namespace

// A child that can't be decoded is logged and left out, and the others still go through.
FirebaseUtility::Gifts FirebaseUtility::GiftsJsonHandle(const Snapshot& node, bool isPublic) {
    Gifts gifts;
    const DateTime now = GetDateTime();
    for (const Snapshot& child : node.Children()) {
        const std::string& code = child.Key();
        try {
            const std::shared_ptr<RedeemCodeData> gift = ReadGift(child);
            if (!IsOffered(code, *gift, isPublic, now)) continue;
            // A gift without an end gets a lock instead of a countdown. Otherwise 90500 ms left
            // give 90 seconds, capped so that a far end fits an int. A redeemed gift past its end
            // gets zero or a negative number.
            if (gift->NoEndDate) gift->isLocked = !Holds(PlayerSaveDataManager::data->r_unlockedGifts, code);
            else gift->remainSecond = static_cast<int>(std::min<std::int64_t>((gift->ExpireDate - now).milliseconds / 1000, INT32_MAX));
            gifts[code] = gift;
            // Redeemed gifts aren't uploaded, or a used one would turn up among the player's own
            // again.
            if (isPublic && !gift->isRedeemed)
                RedeemCodeUploadManager::UploadCode("RedeemCode/" + FirebaseLoginManager::userID + "/" + code, *gift);
        } catch (const std::exception& error) {
            Log::Error("!!! GiftsJsonHandle - JsonConvert error: " + code + ": " + error.what());
        }
    }
    // Replaced as a whole and only after the loop, so IsOffered sees the same cache for every
    // child of this pass.
    if (!isPublic) PersonalCachedGift = gifts;
    return gifts;
}

// If the public read fails, the reply carries that failed answer together with the personal gifts,
// so a caller may get both.
void FirebaseUtility::GetGiftItems(services::Reply<Gifts> reply) {
    auto report = [](const Answer& answer) {
        if (!answer) ErrorMessageHandle("FirebaseLoginManager.GetGiftItems Error Caught: " + answer.message);
    };
    if (FirebaseLoginManager::userID.empty()) return reply(Answer::Failed(services::NOT_SIGNED_IN, "Nobody is signed in."), {});
    auto read = [report, reply = std::move(reply)](const Answer& answer, const Snapshot& personal) {
        report(answer);
        if (!answer) return reply(answer, {});  // else the public ones would be offered a second time
        // Must run before the public read is handled, since it fills the cache that IsOffered
        // checks there.
        const Gifts own = GiftsJsonHandle(personal, /*isPublic=*/false);
        ReadDated("RedeemCode/Public", [report, reply, own](const Answer& answer, const Snapshot& shared) {
            report(answer);
            Gifts all = own;
            for (const auto& [code, gift] : GiftsJsonHandle(shared, /*isPublic=*/true)) all.insert_or_assign(code, gift);
            reply(answer, all);
        });
    };
    ReadDated("RedeemCode/" + FirebaseLoginManager::userID, read);
}

// An empty value deletes the child of that key. The removed callback runs only after success, and
// not at all when nobody is signed in.
void FirebaseUtility::RemovePlayerRedeemCodes(const std::vector<std::string>& codes, std::function<void()> removed) {
    if (FirebaseLoginManager::userID.empty()) return;
    Value::Members nothing;
    for (const std::string& code : codes) nothing.emplace_back(code, Value());
    services::Get().database->Update("RedeemCode/" + FirebaseLoginManager::userID, std::move(nothing), [removed](const Answer& answer) {
        if (!answer) ErrorMessageHandle("FirebaseUtility.RemovePlayerRedeemCode Error Caught: " + answer.message);
        else if (removed) removed();
    });
}

// The callback gets a message key and no gift on failure, or an empty text and the gift on
// success.
void FirebaseUtility::InputQooAppRedeemCode(const std::string& code,
                                            std::function<void(const std::string&, std::shared_ptr<RedeemCodeData>)> callback) {
    // The code becomes a part of a path.
    const bool isCode = !code.empty() && std::all_of(code.begin(), code.end(), [](unsigned char letter) {
        // Only ASCII letters and digits, '-' and '_' pass: "AB-12_x" is accepted, "a/b" isn't, as
        // its slash would lead to another node. The unsigned type keeps isalnum defined for bytes
        // above 127.
        return (letter < 0x80 && std::isalnum(letter)) || letter == '-' || letter == '_';
    });
    if (!isCode) return callback("Msg_InvalidCode", nullptr);
    const std::string path = "QooAppRedeemCode/" + code;
    services::Get().database->Read(path, [path, callback = std::move(callback)](const Answer& answer, const Snapshot& node) {
        if (!answer) return callback("ErrorExistPleaseContactUs", nullptr);
        if (!node.Exists()) return callback("Msg_InvalidCode", nullptr);
        std::shared_ptr<RedeemCodeData> gift;
        // Decoded before the claim, so that a code with unreadable data isn't used up.
        if (!World::Try("the code " + node.Key(), [&] { gift = ReadGift(node); })) return callback("ErrorExistPleaseContactUs", nullptr);
        // Only one player gets it, however many ask at once.
        const auto isTaken = std::make_shared<bool>(false);
        // Whoever claims is appended after a '|': "Hello" becomes "Hello|u1", and the next player
        // finds the '|' and is refused. An empty result abandons the transaction. The database may
        // call this again with a newer value, so isTaken is set afresh each time.
        auto claim = [isTaken, user = FirebaseLoginManager::userID](const Value& message) -> std::optional<Value> {
            *isTaken = message.ToText().find('|') != std::string::npos;
            if (*isTaken) return {};
            return Value(message.ToText() + "|" + user);
        };
        const auto claimed = [callback, gift, isTaken](const Answer& answer, const Snapshot& message) {
            // Asked before the answer, so a taken code gets its own message even if the abandoned
            // transaction is reported as failed.
            if (*isTaken) return callback("Msg_RedeemedAlready", nullptr);
            if (!answer) return callback("ErrorExistPleaseContactUs", nullptr);
            gift->MsgKey = message.Text();
            callback("", gift);
        };
        services::Get().database->Transact(path + "/MsgKey", claim, claimed);
    });
}

}  // namespace game
