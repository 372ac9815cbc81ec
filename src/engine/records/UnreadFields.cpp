#include "engine/records/UnreadFields.h"

#include <utility>

namespace engine {

static thread_local UnreadFields* current = nullptr;

UnreadFields::UnreadFields() : outer(std::exchange(current, this)) {}
UnreadFields::~UnreadFields() { current = outer; }

void UnreadFields::Notice(const Value& record, const Value* field) {
    if (!current) return;
    current->records.insert(&record);
    if (field) current->fields.insert(field);
}

std::vector<std::string> UnreadFields::In(const Value& written) const {
    std::vector<std::string> unread;
    Look(written, "", unread);
    return unread;
}

void UnreadFields::Look(const Value& value, const std::string& path, std::vector<std::string>& unread) const {
    if (value.IsArray())
        for (std::size_t i = 0; i < value.Size(); ++i) Look(value.Items()[i], path + "[" + std::to_string(i) + "]", unread);
    if (!value.IsObject()) return;
    for (const auto& [name, member] : value.Fields()) {
        const std::string there = path.empty() ? name : path + "." + name;
        if (records.contains(&value) && !fields.contains(&member)) unread.push_back(there);
        else Look(member, there, unread);
    }
}

}  // namespace engine
