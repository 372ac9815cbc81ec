#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "game/Prelude.h"
#include "game/cloud/account/Session.h"

namespace services {
struct Account;
struct Answer;
class Snapshot;
}  // namespace services

namespace game {

class UIHold;

// The player's account, and the online copy of the save document. One for the whole application.
//
// It signs the player in, decides at the start which copy of the save goes on, mirrors every change of it, and
// binds the account to one device. Operations with a callback give it an empty text when all went well,
// otherwise a term or the service's message.
class FirebaseLoginManager : public Component {
    static inline Session session;

public:
    static inline Ref<FirebaseLoginManager> instance;
    static constexpr int DATA_STRUCTURE_VERSION = 9;  // of the save documents that this build writes
    using TextCallback = std::function<void(const std::string& error)>;

    // --- The account in use ---
    static constexpr const std::string& userID = session.userID;  // what they mean stands in Session.h
    static constexpr const std::string& myUserDB = session.myUserDB;
    static constexpr const std::vector<std::string>& providerIds = session.providerIds;
    static constexpr const bool& noLoadData = session.noLoadData;
    bool IsSaveOnline() const;                                                  // all of the save in use
    bool IsSaveBehind() const { return myUserDB.empty() || isWholeUploadDue; }  // an upload has failed, and wasn't made up yet
    // The game on this device would be lost for good if the player logged in to that address.
    static bool IsGameLostBy(const std::string& email);
    static const std::string& LastAddress() { return session.address; }
    static std::string TakeWhyLeft() { return std::exchange(session.whyLeft, {}); }  // see Session
    static std::int64_t UserCreationTime();                                          // ms since 1970; 1 when nobody is signed in
    static std::string GetUserEmail();                                               // empty: the account has none
    void EnterAccount(const services::Account& account);

    // --- Mirroring the save ---
    // Queues one change for the online copy: "/iap_gem", "/eq_equipments/12". Nothing while nobody is signed in.
    // The game calls SaveChanged, which finds the path and writes the local copy, too. A value of nullptr removes.
    // `jsonRawUpdate`: for maps, lists and records. A field of the document itself, and a record held by
    // shared_ptr, is written as it is when its batch is sent. `hideIAPBlock`: hides the purchase block afterwards.
    template <class T> static void SaveData(const std::string& key, const T& value, bool jsonRawUpdate = false, bool hideIAPBlock = false) {
        if constexpr (std::is_null_pointer_v<T>) {
            Queue(key, [] { return Value(); }, jsonRawUpdate, hideIAPBlock);
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            Queue(key, [text = std::string(std::string_view(value))] { return Value(text); }, jsonRawUpdate, hideIAPBlock);
        } else if constexpr (requires { value.use_count(); }) {
            Queue(key, [value] { return Written(value); }, jsonRawUpdate, hideIAPBlock);
        } else if (auto document = jsonRawUpdate ? DocumentAround(&value) : nullptr) {
            Queue(key, [document, &value] { return Written(value); }, jsonRawUpdate, hideIAPBlock);
        } else {
            Queue(key, [written = Written(value)] { return written; }, jsonRawUpdate, hideIAPBlock);
        }
    }
    static void Queue(const std::string& key, std::function<Value()> value, bool jsonRawUpdate, bool hideIAPBlock = false);
    // What the time or a look alone changes, or what every copy of the save can have: another device may have taken the account meanwhile,
    // and this is no game to ask about. Until the server is there it waits for the next change.
    void CatchUp(const std::function<void()>& change, bool isServerThere = true);
    void ShowIAPBlock();
    void HideIAPBlockAfterUpload();  // at once when nothing is on its way
    void SaveAllNow();
    bool IsUploading() const { return isUploading; }

    // --- Start ---
    void Init(std::function<void()> callback, std::function<void(float percent)> progress = {});  // `callback`: the save is final
    static void LoadLocalData();
    void isLatestVersion(std::function<void(bool)> callback);
    static int VersionCode();  // of this build: 3.7 is 300007
    void SetUpDeviceSync();    // from now on another device's sign-in logs this one out
    void DataStructureUpdate();
    // Where the save in use came from: 0 not decided, 1 the local copy, 2 the online copy was chosen, 3 the local
    // copy was uploaded, 4 the online copy was loaded.
    int dataFrom = 0;
    bool AutoLogDebug = false;            // uploads the testers' log at intervals
    std::function<void()> loginCallback;  // run when a sign-in has settled the save

    // --- Signing in ---
    void ShowLinkAccountUI();
    void ClearLoginPopUp();
    void AnonymousLoginToFirebase();
    void EmailLogin(const std::string& email, const std::string& password);
    void LinkAccountWithEmail(const std::string& email, const std::string& password, TextCallback callback = {});
    void ForgotPassword(const std::string& email);
    void FacebookLogin();
    void ConfirmMergeFacebookAccount();
    void CompareTwoFacebookAccount(const std::string& email);

    // --- Changing the account ---
    void ClearData();                                    // all local data but saves that were kept aside; signs out
    void ClearDownloads();                               // and the settings; the player's game stays
    void LogOut();                                       // keeps the device's settings; back to the start screen
    void LogOutOnceSaved(std::function<void()> failed);  // `failed`: the save can't be brought online, and the player stays
    void UnlinkAccount(const std::string& provider, TextCallback callback);
    void GetAuth(TextCallback callback, const std::string& password);  // an empty password: by the social network
    void DeleteAccount(TextCallback callback);
    void UpdateEmail(const std::string& newEmail, TextCallback callback);
    void UpdatePassword(const std::string& newPassword, TextCallback callback);
    void FacebookLinkToEmail(const std::string& email, const std::string& password, TextCallback callback);
    void FacebookLinkToEmailv2(const std::string& email, const std::string& password, TextCallback callback);  // moves to a new account
    static std::string ReasonOf(const services::Answer& answer);  // of a failure: a term, or the service's message

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    template <class T> static Value Written(const T& value) {
        Value written;
        Fields::Writer(written).Write(value);
        return written;
    }
    // --- Which save goes on ---
    void ReadOldMark() const;
    void CheckLogin();
    void CheckUploadCurrDataToServer(bool cachedLogin);
    void CheckIfUsingLocal(bool isTakenMeanwhile = false);
    // A request of the choice that fails ends it, with the offer of a new try: its next step doesn't come.
    void ReadForChoice(const std::string& path, std::function<void(const services::Snapshot&)> next);
    void OfferNewTry(const services::Answer& answer);
    void SelectUsingData(bool isUsingLocal, bool isChangedDevice);
    void AskWhichGoesOn(const services::Snapshot& online);
    void GoOnWithLocalCopy();
    void ShowUnreadable();
    void UploadLocalCopy();
    void MirrorLocalCopy();
    void LocalCopyKept(const services::Answer& answer);
    enum class Loading { Done, Nothing, Moved, Unreadable };
    // Makes the account's online copy the save in use and binds the account to this device. Whatever the end, it is safe to go on.
    void LoadOnlineCopy(bool isChangedDevice, std::function<void(Loading)> done);
    // Makes the account this device's. `isSame`: its save still has the onlineVersion.
    void Bind(std::function<void(bool isSame)> done);
    void LoadAccountSave(float percent);
    void MovedAway(const std::string& mark = {});  // none: nothing that was played here is to be kept
    bool TakeMovedSave();
    void RefuseMovedAccount();
    void StopMirroring();
    void LeaveAccount();
    void SessionEnded();  // the local copy goes on alone, and the player is asked to log in again
    Routine LeaveWhenAtTitle();
    void LeaveForStart(const char* why);
    void Settled(float percent);  // the save is final: reports, and runs loginCallback
    void IDChangeHandle(const services::Answer& answer, const services::Snapshot& device);
    void TakenOver();  // by another device
    void StopDeviceSync();

    void Report(float percent) const;
    static void DisplayErrorMessage(const services::Answer& answer);

    // --- Upload queue ---
    using Updates = OrderedMap<std::string, std::function<Value()>>;
    struct Batch;
    static std::shared_ptr<const void> DocumentAround(const void* field);  // none when it is no field of the save in use
    void NotePlay();
    void RaiseVersion();
    static void RaiseAbove(int version);
    void BeginUpload();
    Routine UploadSoon();
    void SendBatch();
    Value WholeSave();  // as this device sends it
    void BatchAnswered(const Batch& batch, const services::Answer& answer);
    void BatchFailed(const Batch& batch, const services::Answer& answer);
    void BatchEnded();
    Routine MakeUpLater();
    void SendAllNow();  // before the account changes

    // --- Account changes ---
    void GenerateID();
    void AdoptID(const std::string& id, const std::string& user);
    void EquipHeroesAsBefore();
    void SocialLogIn(bool isLink);
    void UseSocialToken(const std::string& token, bool isLink);
    // How linking or unlinking has ended. When only the answer was lost, the account itself tells.
    void LinkChanged(const std::string& provider, bool isLinked, const services::Answer& answer,
                     std::function<void(const services::Answer&)> ended);
    void LinkRefused(const services::Answer& answer, const TextCallback& callback);
    void Linked(const TextCallback& callback);
    void LoginTaskDone(const services::Account& account);
    void LoginTaskFailed(const services::Answer& answer);
    void EmailErrorMsgHandle(const services::Answer& answer);
    static void ShowMessage(const std::string& message);  // in the sign-in pop-up, while there is one
    void EnterMovedAccount(const std::string& email, const std::string& password, std::function<void(const services::Answer&)> tell);
    static void ForgetGame();
    void RemoveUserLocalData();
    void RestartWithSave();
    void BackToStart();

    std::string start;  // names the turn that is played, see Turns
    std::function<void(float)> progressUpdate;
    Updates childUpdates;
    Updates jsonUpdates;
    bool isUploading = false;
    bool isCatchingUp = false;
    bool isPlayed = false;  // the player has done something that isn't known to be online
    bool isRaised = false;  // the save's version is newer than all that was sent
    bool hideIAPBlockAfterUpload = false;
    std::shared_ptr<UIHold> iapBlock;
    bool isWholeUploadDue = false;  // the online copy lacks what only a whole upload gives it
    Routine makingUp;
    std::string facebookToken;  // the credential last used
    std::string facebookEmail;
    std::string saveLastKey;  // last step of the upload, for its error report
    static constexpr int ANY_VERSION = -1;
    int onlineVersion = ANY_VERSION;  // of the online copy when it was looked at, before it was bound
    std::string unreadableID;         // of the player whose online copy can't be read
    int deviceListener = 0;
};

}  // namespace game
