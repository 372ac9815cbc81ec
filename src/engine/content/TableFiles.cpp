#include "engine/content/TableFiles.h"

#include <map>
#include <utility>

#include "engine/content/Library.h"
#include "engine/core/Log.h"

namespace engine {

namespace {
std::map<std::string, std::shared_ptr<const Value>> joinedTables;

std::vector<const ContentFile*> FilesOfTable(const std::string& name) {
    std::vector<const ContentFile*> files;
    for (const ContentFile& file : Library::List().Files())
        if (file.IsJson() && (file.path == "tables/" + name + ".json" || file.path.starts_with("tables/" + name + "/")))
            files.push_back(&file);
    return files;
}

void Overlay(Value& base, const Value& change) {
    if (!base.IsObject() || !change.IsObject()) {
        base = change;
        return;
    }
    for (const auto& [name, member] : change.Fields()) {
        Value merged = std::as_const(base)[name];
        Overlay(merged, member);
        base.Set(name, std::move(merged));
    }
}

class TableJoiner {
public:
    void Add(const ContentFile& file) {
        const std::shared_ptr<const Value> written = Library::Parsed(file);
        for (const auto& [key, row] : written->Fields()) {
            if (key == "shared")
                for (const auto& [sharedKey, sharedRow] : row.Fields()) Keep(sharedKey, sharedRow, file);
            else if (Keep(key, row, file)) order.push_back(key);
        }
    }

    Value Table() {
        Value::Members table;
        for (const std::string& key : order) table.emplace_back(key, Whole(key));
        return table;
    }

private:
    struct Row {
        Value value;
        std::string path;
        bool isOpen = false;  // what it uses is being put together
    };

    bool Keep(const std::string& key, const Value& row, const ContentFile& file) {
        const auto [known, isNew] = rows.try_emplace(key, row, file.path);
        if (!isNew) Log::Fault("content/" + file.path + ": " + key + ": " + known->second.path + " has such a row already");
        return isNew;
    }

    const Value& Whole(const std::string& key) {
        Row& row = rows.at(key);
        const Value use = std::as_const(row.value)["use"];
        if (use.IsNull()) return row.value;

        Value whole = Value::EmptyObject();
        row.isOpen = true;
        for (const Value& name : use.IsArray() ? use.Items() : Value::Array{use}) {
            const auto base = rows.find(name.ToText());
            if (base != rows.end() && !base->second.isOpen) Overlay(whole, Whole(base->first));
            else Log::Fault("content/" + row.path + ": " + key + ": use: " + name.ToText() + " is no row, or uses this one");
        }
        row.isOpen = false;
        row.value.Remove("use");
        Overlay(whole, row.value);
        return row.value = std::move(whole);
    }

    std::map<std::string, Row> rows;
    std::vector<std::string> order;  // of those that aren't shared
};
}  // namespace

std::shared_ptr<const Value> TableFiles::Joined(const std::string& name) {
    Library::List();  // forgets the tables when the content folder has changed
    if (const auto known = joinedTables.find(name); known != joinedTables.end()) return known->second;
    const std::vector<const ContentFile*> files = FilesOfTable(name);
    if (files.empty()) return nullptr;
    TableJoiner joiner;
    for (const ContentFile* file : files) joiner.Add(*file);
    return joinedTables[name] = std::make_shared<const Value>(joiner.Table());
}

std::string TableFiles::PathOf(const std::string& name, const std::string& row) {
    for (const ContentFile* file : FilesOfTable(name))
        if (Library::Parsed(*file)->Find(row)) return file->path;
    return "tables/" + name + ".json";
}

void TableFiles::Forget() { joinedTables.clear(); }

}  // namespace engine
