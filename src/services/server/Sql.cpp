#include "services/server/Sql.h"

#include <cstring>
#include <ctime>
#include <filesystem>
#include <stdexcept>

#include <sqlite3.h>

#include "engine/text/Numbers.h"
#include "services/server/Serve.h"

namespace services {

using engine::Value;

namespace {
constexpr int PATIENCE = 2000;     // ms that a request waits for another process, which holds the file for less than one
constexpr int CHECKPOINT = 1000;   // pages in the log from which on they are moved into the file
constexpr int LONGEST_LOG = 5000;  // pages (20 MB)

void MoveLog(const std::string& path) {
    sqlite3* file = nullptr;
    if (sqlite3_open(path.c_str(), &file) == SQLITE_OK) {
        sqlite3_exec(file, "SELECT 1 FROM sqlite_schema", nullptr, nullptr, nullptr);  // only then it knows of the log
        sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    }
    sqlite3_close(file);
}
}  // namespace

Sql::Sql(const std::string& path) : path(path) {
    try {
        Open();
    } catch (...) {
        Close();
        throw;
    }
}

Sql::~Sql() { Close(); }

void Sql::Open() {
    const int result = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &file);
    if (result != SQLITE_OK) throw std::runtime_error("can't open " + path + ": " + sqlite3_errmsg(file));
    sqlite3_extended_result_codes(file, 1);
    sqlite3_busy_timeout(file, PATIENCE);
    std::error_code ignored;  // it holds password hashes
    if (!path.empty())
        std::filesystem::permissions(path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write, ignored);
    // A commit survives the end of the process at once, and that of the machine with the next checkpoint.
    Do("PRAGMA journal_mode=WAL");
    Do("PRAGMA synchronous=NORMAL");
    sqlite3_wal_hook(file, &OnCommit, this);
    Run check = Query("PRAGMA quick_check(1)");
    if (check.Next() && check.Text(0) != "ok") throw Damaged(path + ": " + check.Text(0));
}

void Sql::Close() {
    if (checkpoint.valid()) checkpoint.wait();
    for (const auto& [text, statement] : prepared) sqlite3_finalize(statement);
    sqlite3_close(file);
}

Sql::Run::~Run() {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

bool Sql::Run::Next() {
    const int result = sqlite3_step(statement);
    if (result == SQLITE_ROW) return true;
    if (result != SQLITE_DONE) sql.Check(result);
    return false;
}

Value Sql::Run::Column(int index) const {
    switch (sqlite3_column_type(statement, index)) {
        case SQLITE_INTEGER: return sqlite3_column_int64(statement, index);
        case SQLITE_FLOAT: return sqlite3_column_double(statement, index);
        case SQLITE_TEXT: return Text(index);
        case SQLITE_BLOB: return Text(index).find_first_not_of('\0') != std::string::npos;
        default: return {};
    }
}

std::string Sql::Run::Text(int index) const {
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(statement, index));
    return bytes ? std::string(bytes, static_cast<std::size_t>(sqlite3_column_bytes(statement, index))) : std::string();
}

std::int64_t Sql::Run::Whole(int index) const { return sqlite3_column_int64(statement, index); }

std::chrono::nanoseconds Sql::Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return std::chrono::seconds(time.tv_sec) + std::chrono::nanoseconds(time.tv_nsec);
}

void Sql::Transaction(const std::function<void()>& work, std::chrono::nanoseconds most) {
    if (depth > 0) return work();
    constexpr int STEPS = 1000;  // some 50 us
    Do("BEGIN IMMEDIATE");
    ++depth;
    std::chrono::nanoseconds end = Worked() + most;
    const auto isOver = [](void* end) -> int { return Worked() > *static_cast<std::chrono::nanoseconds*>(end); };
    sqlite3_progress_handler(file, STEPS, isOver, &end);
    try {
        work();
        sqlite3_progress_handler(file, 0, nullptr, nullptr);
        --depth;
        Do("COMMIT");
    } catch (...) {
        sqlite3_progress_handler(file, 0, nullptr, nullptr);
        depth = 0;
        if (!sqlite3_get_autocommit(file)) sqlite3_exec(file, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

// Takes the place of SQLite's own checkpoints, which wait for the disk within the frame.
int Sql::OnCommit(void* self, sqlite3* file, const char*, int pages) {
    std::future<void>& checkpoint = static_cast<Sql*>(self)->checkpoint;
    const bool isRunning = checkpoint.valid() && checkpoint.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (pages < CHECKPOINT || isRunning) return SQLITE_OK;
    // Commits that never pause always leave something in the log, which then can't begin anew.
    if (pages > LONGEST_LOG) sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    else checkpoint = std::async(std::launch::async, &MoveLog, static_cast<Sql*>(self)->path);
    return SQLITE_OK;
}

int Sql::Changes() const { return sqlite3_total_changes(file); }

std::int64_t Sql::Version() {
    Run run = Query("PRAGMA data_version");
    run.Next();
    return run.Whole(0);
}

std::int64_t Sql::Size() {
    Run run = Query("SELECT (page_count - freelist_count) * page_size FROM pragma_page_count, pragma_freelist_count, pragma_page_size");
    run.Next();
    return run.Whole(0);
}

sqlite3_stmt* Sql::Prepare(const char* text) {
    sqlite3_stmt*& statement = prepared[text];
    if (!statement) Check(sqlite3_prepare_v3(file, text, -1, SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
    return statement;
}

void Sql::Bind(sqlite3_stmt* statement, int index, std::string_view text) {
    Check(sqlite3_bind_text(statement, index, text.data() ? text.data() : "", static_cast<int>(text.size()), SQLITE_TRANSIENT));
}

void Sql::Bind(sqlite3_stmt* statement, int index, std::int64_t number) { Check(sqlite3_bind_int64(statement, index, number)); }

void Sql::Bind(sqlite3_stmt* statement, int index, const Value& value) {
    if (value.IsWhole()) return Bind(statement, index, value.Whole());
    if (value.IsBool()) {
        const char byte = value.Bool();
        return Check(sqlite3_bind_blob(statement, index, &byte, 1, SQLITE_TRANSIENT));
    }
    if (!value.IsFraction()) return Bind(statement, index, std::string_view(value.Text()));
    // A single is stored as the number that its shortest text means.
    const double number = value.IsSingle() ? std::stod(engine::ToText(static_cast<float>(value.Fraction()))) : value.Fraction();
    Check(sqlite3_bind_double(statement, index, number));
}

void Sql::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    const int kind = result & 0xff;
    if (kind == SQLITE_BUSY || kind == SQLITE_LOCKED) throw Busy();
    std::string problem = (path.empty() ? "the database" : path) + ": " + sqlite3_errmsg(file);
    const int cause = kind == SQLITE_IOERR ? sqlite3_system_errno(file) : 0;  // often a full disk; 0: unknown
    if (cause != 0) problem += std::string(": ") + std::strerror(cause);
    if (kind == SQLITE_CORRUPT || kind == SQLITE_NOTADB) throw Damaged(problem);
    throw std::runtime_error(problem);
}

}  // namespace services
