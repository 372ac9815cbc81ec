#pragma once

#include <memory>
#include <string>

#include "engine/records/Value.h"

namespace engine {

// Puts a table together from content/tables/NAME.json and the files of content/tables/NAME/.
//
// A row with "use" begins as the rows that it names, one after the other, and changes them: objects member by member, all
// else as a whole. Rows within a file's "shared" are there only to be used.
class TableFiles {
public:
    // None when it has no file. Mistakes are logged with file and row.
    static std::shared_ptr<const Value> Joined(const std::string& name);
    // Of the file that holds the row, below the content folder; for messages.
    static std::string PathOf(const std::string& name, const std::string& row);
    static void Forget();
};

}  // namespace engine
