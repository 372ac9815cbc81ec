#pragma once

#include <chrono>
#include <cstdint>
#include <functional>
#include <future>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/records/Value.h"

struct sqlite3;
struct sqlite3_stmt;

namespace services {

// An SQLite file. Statements are kept prepared; failures throw, Busy when another process holds the file.
class Sql {
public:
    // Thrown for a file that SQLite calls malformed or no database.
    struct Damaged : std::runtime_error {
        using std::runtime_error::runtime_error;
    };

    explicit Sql(const std::string& path);
    ~Sql();
    Sql(const Sql&) = delete;
    Sql& operator=(const Sql&) = delete;

    // One run of a statement. Parameters are ?1, ?2, … in order.
    class Run {
    public:
        ~Run();
        Run(const Run&) = delete;
        Run& operator=(const Run&) = delete;
        bool Next();                            // false: no further row
        engine::Value Column(int index) const;  // a blob of one byte is a truth value
        std::string Text(int index) const;
        std::int64_t Whole(int index) const;

    private:
        friend class Sql;
        Run(Sql& sql, sqlite3_stmt* statement) : sql(sql), statement(statement) {}
        Sql& sql;
        sqlite3_stmt* statement;
    };
    template <class... P> Run Query(const char* text, const P&... parameters) {
        sqlite3_stmt* statement = Prepare(text);
        [[maybe_unused]] int index = 0;
        (Bind(statement, ++index, parameters), ...);
        return Run(*this, statement);
    }
    template <class... P> void Do(const char* text, const P&... parameters) { Query(text, parameters...).Next(); }

    // All of the work or nothing. Nobody else writes meanwhile.
    // `most`: it fails once the processor has worked on it for so long. Waiting for the disk isn't counted.
    void Transaction(const std::function<void()>& work, std::chrono::nanoseconds most = std::chrono::hours(24));
    static std::chrono::nanoseconds Worked();  // by the processor for this thread

    std::int64_t Version();  // changes when another process or connection has written
    int Changes() const;     // rises when this one has
    std::int64_t Size();     // bytes that the file needs

private:
    void Open();
    void Close();
    sqlite3_stmt* Prepare(const char* text);
    void Bind(sqlite3_stmt* statement, int index, std::string_view text);
    void Bind(sqlite3_stmt* statement, int index, const std::string& text) { Bind(statement, index, std::string_view(text)); }
    void Bind(sqlite3_stmt* statement, int index, const char* text) { Bind(statement, index, std::string_view(text)); }
    void Bind(sqlite3_stmt* statement, int index, std::int64_t number);
    void Bind(sqlite3_stmt* statement, int index, int number) { Bind(statement, index, static_cast<std::int64_t>(number)); }
    void Bind(sqlite3_stmt* statement, int index, const engine::Value& value);
    void Check(int result) const;
    static int OnCommit(void* self, sqlite3* file, const char* name, int pages);

    const std::string path;
    sqlite3* file = nullptr;
    std::future<void> checkpoint;                             // the latest
    std::unordered_map<const char*, sqlite3_stmt*> prepared;  // texts are literals
    int depth = 0;
};

}  // namespace services
