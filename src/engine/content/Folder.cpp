// The only source file that knows where this checkout's content lies, so that all others compile alike everywhere.
#include <filesystem>

#include "engine/content/Content.h"
#include "engine/records/Files.h"

namespace engine {

namespace {
std::string& Chosen() {
    static std::string folder;
    return folder;
}
}  // namespace

const std::string& Content::Folder() {
    if (!Chosen().empty()) return Chosen();
    std::error_code missing;
    const std::string beside = Files::ProgramFolder() + "/content";
    Chosen() = std::filesystem::is_directory(beside, missing) ? beside : BuiltFolder();
    return Chosen();
}

std::string Content::BuiltFolder() { return CONTENT_FOLDER; }

void Content::SetFolder(std::string folder) { Chosen() = std::move(folder); }

}  // namespace engine
