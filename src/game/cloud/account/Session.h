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
    std::string userID;                    // empty: nobody is signed in
    std::string myUserDB;                  // path of its node; empty: the save in use isn't mirrored there
    std::vector<std::string> providerIds;  // linked ones; empty for an anonymous account
    bool noLoadData = false;               // the start found no local save
    bool hasEnded = false;                 // as by a new password: the server takes nothing more until the player signs in again
    int number = 0;                        // rises when the account or its save changes, so that what comes late is told apart

    void Enter(const services::Account& account);
    void ReadProviders();                         // as the account service knows them now
    void BeginMirroring();                        // the save in use is the account's from now on
    void StopMirroring();                         // until it is decided anew which save goes on
    bool EndsBy(const services::Answer& answer);  // notes it when the server says that the session has ended
    void Leave();

    // A sign-in that was cut short can leave another account's save on this device.
    bool IsLocalSaveForeign() const;
    static std::string OwnerOfLocalSave();  // its account's id; empty: it was never stored online
};

}  // namespace game
