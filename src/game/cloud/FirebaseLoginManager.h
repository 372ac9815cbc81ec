#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "game/Prelude.h"

namespace game {

// The player's account, and the online copy of the save document. One for the whole application.
//
// It signs the player in, decides at the start which copy of the save goes on, mirrors every change of it, and
// binds the account to one device. Operations with a callback give it an empty text when all went well,
// otherwise a term or the service's message.
class FirebaseLoginManager : public Component {
public:
    static inline Ref<FirebaseLoginManager> instance;
    static constexpr int DATA_STRUCTURE_VERSION = 9;            // of the save documents that this build writes
    using TextCallback = std::function<void(const std::string& error)>;

    // --- The account in use ---
    static inline std::string userID;                   // empty: nobody is signed in
    static inline std::string myUserDB;                 // path of its node; empty: nothing is mirrored
    static inline std::vector<std::string> providerIds; // linked ones; empty for an anonymous account
    static inline bool noLoadData = false;              // the start found no local save
    static std::int64_t UserCreationTime();             // ms since 1970; 1 when nobody is signed in
    static std::string GetUserEmail();                  // empty for an anonymous account

    // --- Mirroring the save ---
    // Queues one change for the online copy: "/iap_gem", "/eq_equipments/12". Nothing while nobody is signed in.
    // Every change of the save document calls it, and PlayerSaveDataManager::SaveData for the local copy.
    //     FirebaseLoginManager::SaveData("/iap_gem", data->iap_gem, false);
    //     FirebaseLoginManager::SaveData("/p_minionCards", data->p_minionCards, true);
    //     FirebaseLoginManager::SaveData("/eq_equipments/12", nullptr, false);        // removes it
    // `jsonRawUpdate`: for maps, lists and records. A field of the document itself, and a record held by
    // shared_ptr, is written as it is when its batch is sent. `hideIAPBlock`: hides the purchase block afterwards.
    template <class T>
    static void SaveData(const std::string& key, const T& value, bool jsonRawUpdate = false, bool hideIAPBlock = false) {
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
    void SaveAllNow();
    bool IsUploading() const { return isUploading; }

    // --- Start ---
    void Init(std::function<void()> callback, std::function<void(float percent)> progress = {});    // `callback`: the save is final
    static void LoadLocalData();
    void isLatestVersion(std::function<void(bool)> callback);
    void SetUpDeviceSync();                             // from now on another device's sign-in logs this one out
    void DataStructureUpdate();
    // Where the save in use came from: 0 not decided, 1 the local copy, 2 the online copy was chosen, 3 the local
    // copy was uploaded, 4 the online copy was loaded.
    int dataFrom = 0;
    bool AutoLogDebug = false;                          // uploads the testers' log at intervals
    std::function<void()> loginCallback;                // run when a sign-in has settled the save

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
    void ClearData();                                   // all local data; signs out
    void LogOut();                                      // keeps the device's settings; back to the start screen
    void UnlinkAccount(const std::string& provider, TextCallback callback);
    void GetAuth(TextCallback callback, const std::string& password);       // an empty password: by the social network
    void DeleteAccount(TextCallback callback);
    void UpdateEmail(const std::string& newEmail, TextCallback callback);
    void UpdatePassword(const std::string& newPassword, TextCallback callback);
    void FacebookLinkToEmail(const std::string& email, const std::string& password, TextCallback callback);
    void FacebookLinkToEmailv2(const std::string& email, const std::string& password, TextCallback callback);   // moves to a new account

    void OnCreate() override;
    void Describe(Fields& f) override;

private:
    template <class T>
    static Value Written(const T& value) {
        Value written;
        Fields::Writer(written).Write(value);
        return written;
    }
    static void Queue(const std::string& key, std::function<Value()> value, bool jsonRawUpdate, bool hideIAPBlock);
    static std::shared_ptr<const void> DocumentAround(const void* field);      // none when it is no field of the save in use

    bool isUploading = false;
};

} // namespace game
