#pragma once

#include <string>
#include <vector>

#include "game/Prelude.h"

namespace services {
struct Account;
struct Answer;
}  // namespace services

namespace game {

// Who is signed in, and whose the save in use is: the one answer to both. FirebaseLoginManager alone takes it from step to step;
// all others read it there.
struct Session {
    static constexpr const char *OWNER_KEY = "dataUserID", *ADDRESS_KEY = "dataAddress";  // local preferences: see OwnerOfLocalSave
    static constexpr const char* HOME = "home";  // owner of a copy of the game that is played alone, which nobody has played yet
    static constexpr const char* OTHER_SAVE_KEY = "otherSave";  // local preference: the copy that the player didn't choose, for support
    // Local preference: what was played here when another device moved the account, behind the mark that tells where it went.
    static constexpr const char* MOVED_SAVE_KEY = "movedSave";

    std::string userID;                    // empty: nobody is signed in
    std::string myUserDB;                  // path of its node; empty: the save in use isn't mirrored there
    std::vector<std::string> providerIds;  // linked ones; empty for an anonymous account
    bool noLoadData = false;               // the start found no local save
    bool isLocalSaveDamaged = false;       // some of it was lost: it counts as behind the online copy
    bool hasEnded = false;                 // as by a new password: the server takes nothing more until the player signs in again
    std::string address;                   // of the latest account, which is offered for the next log-in
    std::string whyLeft;                   // term that the start screen shows once: the player didn't log out
    bool isElsewhere = false;              // another device has taken the account: here it goes on when the player says so
    int number = 0;                        // rises when the account or its save changes, so that what comes late is told apart

    void Enter(const services::Account& account);
    void ReadProviders();   // as the account service knows them now
    void OwnLocalSave();    // the save in use is the account's from now on
    void BeginMirroring();  // and goes online from now on; only once it is bound
    void StopMirroring();   // until it is decided anew which save goes on
    // Notes it when the server says that the session has ended, and is true once.
    bool EndsBy(const services::Answer& answer);
    void Leave();

    // A sign-in that was cut short can leave another account's save on this device.
    bool IsLocalSaveForeign() const;
    static std::string OwnerOfLocalSave();    // its account's id; empty: it was never stored online
    static std::string AddressOfLocalSave();  // and that account's e-mail address; empty: it has none
};

}  // namespace game
