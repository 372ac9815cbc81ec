#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/records/Value.h"
#include "engine/text/DateTime.h"
#include "services/server/Rights.h"
#include "services/server/Serve.h"
#include "services/server/Sql.h"
#include "services/server/Tree.h"

namespace services {

// What several games may share: one database file. Each game, or the server program, works on it itself, under the rights of who asks.
class Server {
public:
    static Server& Get();  // opened at the first use; throws when that can't be done
    static std::unique_ptr<Server> Open(const std::string& path);
    // `isOwn`: a damaged file there begins anew; else others share it, and it isn't touched.
    // `isInGame`: a write doesn't wait for the disk, or the game would; a power cut may undo the latest ones.
    static void SetFolder(std::string folder, bool isOwn, bool isInGame = false);
    static bool IsOwn();
    static const std::string& Folder();  // empty: it is in memory only
    // Brings a mail to its reader, where the server runs within a game. Its text has a place for the command that answers it with the code.
    static inline std::function<void(const std::string& address, const std::string& text, const std::string& code)> post;
    static inline std::string address;  // of a server program, as it prints it

    std::int64_t Now() const;  // ms since 1970
    // A season of live events may begin on it. To be called before anything is read; a full disk stops no read of what is there.
    void BeginDay();
    // Whose session it is. Throws when that has ended, as after the account was deleted elsewhere.
    Caller CallerOf(const Asker& asker);
    // All of the work or nothing. Throws when a stranger has stored too much today, or it takes too long.
    void Transaction(const Asker& asker, const std::function<void()>& work);

    Sql sql;
    Tree tree;
    const Rights rights;

private:
    explicit Server(const std::string& path);
    void MakeTables();

    engine::DateTime day;  // that has begun last
    double nextTry = 0;    // real time before which no other one can
};

}  // namespace services
