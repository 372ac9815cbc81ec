#include "services/server/Tree.h"

#include <algorithm>
#include <optional>

#include "engine/text/Numbers.h"
#include "services/Answer.h"
#include "services/Conditions.h"
#include "services/server/Serve.h"

namespace services {

using engine::Value;

namespace {
// Whoever reads a node goes through all below it, and each value there has its whole path for itself.
bool IsTooLong(std::string_view path) {
    constexpr int DEEPEST = 32;            // parts
    constexpr std::size_t LONGEST = 1000;  // bytes
    return path.size() > LONGEST || std::ranges::count(path, '/') >= DEEPEST;
}
void CheckLength(std::string_view path) {
    if (IsTooLong(path)) throw Refused(INVALID_ARGUMENT, "The path is too long.");
}

void CheckKey(std::string_view key) {
    const bool isGood = !key.empty() && std::none_of(key.begin(), key.end(), [](char letter) {
        return static_cast<unsigned char>(letter) < 0x20 || letter == 0x7f ||
               std::string_view(".#$[]/").find(letter) != std::string_view::npos;
    });
    if (!isGood) throw Refused(INVALID_ARGUMENT, "no node may be named \"" + std::string(key) + "\"");
}

// The number that a key is, when it is written as one.
std::optional<int> NumberOf(const std::string& key) {
    const std::optional<int> number = engine::ParseInt(key);
    return number && engine::ToText(*number) == key ? number : std::nullopt;
}

// Whole-number keys first, in their order.
void Sort(Value::Members& members) {
    std::vector<std::pair<std::optional<int>, std::size_t>> order(members.size());
    for (std::size_t i = 0; i < members.size(); ++i) order[i] = {NumberOf(members[i].first), i};
    std::sort(order.begin(), order.end(), [&](const auto& a, const auto& b) {
        if (a.first && b.first) return *a.first < *b.first;
        if (a.first || b.first) return a.first.has_value();
        return members[a.second].first < members[b.second].first;
    });
    Value::Members sorted;
    sorted.reserve(members.size());
    for (const auto& entry : order) sorted.push_back(std::move(members[entry.second]));
    members = std::move(sorted);
}

// A list when the keys are those of one; its gaps hold nulls.
Value AsRead(Value::Members members) {
    Sort(members);
    const std::optional<int> first = NumberOf(members.front().first), last = NumberOf(members.back().first);
    const int count = static_cast<int>(members.size());
    const bool isDense = last && *last == count - 1, isSparse = last && *last < 2 * count - 1 && Conditions::sparseLists;
    if (!first || *first < 0 || (!isDense && !isSparse)) return members;
    Value::Array items(static_cast<std::size_t>(*last) + 1);
    for (auto& [key, value] : members) items[static_cast<std::size_t>(*NumberOf(key))] = std::move(value);
    return items;
}
}  // namespace

Tree::Tree(Sql& sql) : sql(sql) {
    sql.Do("CREATE TABLE IF NOT EXISTS node(path TEXT PRIMARY KEY, value) WITHOUT ROWID");
    // By it a deletion finds which ids were the player's, however many others have taken.
    sql.Do("CREATE INDEX IF NOT EXISTS readable ON node(value) WHERE path > 'UserID/' AND path < 'UserID0'");
}

std::string Tree::Clean(std::string_view path) {
    if (path.starts_with('/')) path.remove_prefix(1);
    CheckLength(path);
    for (std::size_t begin = 0; !path.empty() && begin <= path.size();) {
        const std::size_t end = std::min(path.find('/', begin), path.size());
        CheckKey(path.substr(begin, end - begin));
        begin = end + 1;
    }
    return std::string(path);
}

std::string Tree::Join(const std::string& path, const std::string& below) {
    const std::string rest = Clean(below);
    return path.empty() ? rest : rest.empty() ? path : path + "/" + rest;
}

Value Tree::Read(const std::string& path, std::int64_t most) {
    if (IsTooLong(path)) return {};
    if (!path.empty()) {
        Sql::Run run = sql.Query("SELECT value FROM node WHERE path = ?1", path);
        if (run.Next()) return run.Column(0);
    }
    // All that begins with the path and a "/"; the character after that one is "0".
    Leaves leaves;
    Sql::Run run = path.empty()
                       ? sql.Query("SELECT path, value FROM node ORDER BY path")
                       : sql.Query("SELECT path, value FROM node WHERE path > ?1 AND path < ?2 ORDER BY path", path + "/", path + "0");
    while (run.Next()) {
        Leaf leaf{run.Text(0), run.Column(1)};
        most -= std::ssize(leaf.path) + (leaf.value.IsText() ? std::ssize(leaf.value.Text()) : 0);
        if (most < 0) throw Refused(RESOURCE_EXHAUSTED, "There is too much at " + path + " to read it at once.");
        if (!IsTooLong(leaf.path)) leaves.push_back(std::move(leaf));
    }
    return leaves.empty() ? Value() : Build(leaves, 0, leaves.size(), path.empty() ? 0 : path.size() + 1);
}

// Goes from one to the next, however much lies below each.
std::vector<std::string> Tree::Keys(const std::string& path) {
    std::vector<std::string> keys;
    const std::string begin = path.empty() ? "" : path + "/";
    std::string after = begin;
    while (true) {
        Sql::Run run = sql.Query("SELECT path FROM node WHERE path >= ?1 ORDER BY path LIMIT 1", after);
        const std::string next = run.Next() ? run.Text(0) : "";
        if (next.empty() || !next.starts_with(begin)) return keys;
        const std::size_t slash = next.find('/', begin.size());
        keys.push_back(next.substr(begin.size(), slash - begin.size()));
        after = slash == std::string::npos ? next + '\x01' : begin + keys.back() + "0";  // the character after "/"
    }
}

bool Tree::HasValueAbove(std::string_view path) {
    for (std::size_t slash = path.find('/'); slash != std::string_view::npos; slash = path.find('/', slash + 1))
        if (sql.Query("SELECT 1 FROM node WHERE path = ?1", path.substr(0, slash)).Next()) return true;
    return false;
}

bool Tree::HasValueBelow(const std::string& path) {
    return sql.Query("SELECT 1 FROM node WHERE path > ?1 AND path < ?2", path + "/", path + "0").Next();
}

// `offset`: where the key begins in all these paths. Leaves below one key stand together.
Value Tree::Build(Leaves& leaves, std::size_t begin, std::size_t end, std::size_t offset) {
    Value::Members members;
    while (begin < end) {
        const std::string& path = leaves[begin].path;
        const std::size_t slash = path.find('/', offset);
        const std::string key = path.substr(offset, slash - offset);
        if (slash == std::string::npos) {
            members.emplace_back(key, std::move(leaves[begin++].value));
            continue;
        }
        std::size_t next = begin + 1;
        while (next < end && leaves[next].path.compare(offset, key.size() + 1, path, offset, key.size() + 1) == 0) ++next;
        members.emplace_back(key, Build(leaves, begin, next, slash + 1));
        begin = next;
    }
    return AsRead(std::move(members));
}

void Tree::Write(const std::string& path, const Value& value) {
    Leaves leaves;
    Flatten(path, value, leaves);
    if (path.empty()) {
        sql.Do("DELETE FROM node");
    } else {
        sql.Do("DELETE FROM node WHERE path = ?1", path);
        sql.Do("DELETE FROM node WHERE path > ?1 AND path < ?2", path + "/", path + "0");
    }
    if (leaves.empty()) return;
    // A value above makes room for what is now below it.
    for (std::size_t slash = path.rfind('/'); slash != std::string::npos && slash > 0; slash = path.rfind('/', slash - 1))
        sql.Do("DELETE FROM node WHERE path = ?1", std::string_view(path).substr(0, slash));
    for (const Leaf& leaf : leaves) sql.Do("INSERT OR REPLACE INTO node(path, value) VALUES(?1, ?2)", leaf.path, leaf.value);
}

void Tree::Flatten(const std::string& path, const Value& value, Leaves& into) {
    if (value.IsNull()) return;  // an older server took longer paths, which may go
    CheckLength(path);
    if (value.IsObject()) {
        for (const auto& [key, member] : value.Fields()) {
            CheckKey(key);
            Flatten(path.empty() ? key : path + "/" + key, member, into);
        }
    } else if (value.IsArray()) {
        for (std::size_t i = 0; i < value.Items().size(); ++i) Flatten(path + "/" + std::to_string(i), value.Items()[i], into);
    } else {
        if (path.empty()) throw Refused(INVALID_ARGUMENT, "the root can't be a value");
        into.push_back({path, value});
    }
}

}  // namespace services
