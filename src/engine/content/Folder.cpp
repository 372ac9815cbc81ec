// The only source file that knows where this checkout's content lies, so that all others compile alike everywhere.
#include <filesystem>

#include "engine/content/Content.h"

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
    const auto beside = std::filesystem::read_symlink("/proc/self/exe", missing).parent_path() / "content";
    Chosen() = std::filesystem::is_directory(beside, missing) ? beside.string() : BuiltFolder();
    return Chosen();
}

std::string Content::BuiltFolder() { return CONTENT_FOLDER; }

void Content::SetFolder(std::string folder) { Chosen() = std::move(folder); }

}  // namespace engine
