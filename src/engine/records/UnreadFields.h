#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "engine/records/Value.h"

namespace engine {

// While it lives, it notices which fields records read on this thread. So a misspelt one can be told, wherever it stands.
class UnreadFields {
public:
    UnreadFields();
    ~UnreadFields();
    UnreadFields(const UnreadFields&) = delete;
    UnreadFields& operator=(const UnreadFields&) = delete;

    // What `written` holds that no record has asked for: "actions[1].CDTme".
    std::vector<std::string> In(const Value& written) const;

    static void Notice(const Value& record, const Value* field);  // by whoever reads records

private:
    void Look(const Value& value, const std::string& path, std::vector<std::string>& unread) const;

    std::unordered_set<const Value*> records, fields;
    UnreadFields* outer;  // what is read for a record may read others
};

}  // namespace engine
