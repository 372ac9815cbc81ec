#include "engine/records/Files.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <stdexcept>

#include <fcntl.h>
#include <unistd.h>

#include "engine/core/Trouble.h"

namespace engine {

namespace {
namespace fs = std::filesystem;

// Removes the folder that stood in for one that was not set.
struct Temporary {
    std::string path;
    ~Temporary() {
        std::error_code ignored;
        if (!path.empty()) fs::remove_all(path, ignored);
    }
};

std::string& Data() {
    static std::string folder;
    return folder;
}

[[noreturn]] void Fail(const std::string& what, const std::string& path) {
    throw std::runtime_error(what + " " + path + ": " + std::strerror(errno));
}
}  // namespace

const std::string& Files::DataFolder() {
    static Temporary temporary;
    if (Data().empty()) {
        std::string made = (fs::temp_directory_path() / "game-XXXXXX").string();
        if (!mkdtemp(made.data())) Fail("can't make the folder", made);
        Data() = temporary.path = made;
    }
    return Data();
}

void Files::SetDataFolder(std::string path) {
    std::error_code ignored;  // the first write tells
    fs::create_directories(path, ignored);
    Data() = std::move(path);
}

std::string Files::ProgramFolder() {
    std::error_code ignored;
    return fs::read_symlink("/proc/self/exe", ignored).parent_path().string();
}

bool Files::Exists(const std::string& path) {
    std::error_code ignored;
    return fs::exists(path, ignored);
}

std::string Files::Read(const std::string& path) {
    if (std::error_code ignored; fs::is_directory(path, ignored)) {
        errno = EISDIR;
        Fail("can't read", path);
    }
    std::ifstream file(path, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(file), {}};
    if (!file) Fail("can't read", path);
    return bytes;
}

void Files::Write(const std::string& path, std::string_view bytes) {
    const Trouble::Kind trouble = Trouble::At(Trouble::Place::File, path);
    if (trouble == Trouble::Kind::Killed) Trouble::kill();
    if (trouble == Trouble::Kind::Failed) {
        errno = ENOSPC;
        Fail("can't write", path);
    }
    const fs::path folder = fs::path(path).parent_path();
    if (!folder.empty()) fs::create_directories(folder);
    const std::string fresh = path + ".new";
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    if (file < 0) Fail("can't write", fresh);
    bool good = true;
    while (good && !bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        good = written > 0 || errno == EINTR;
        if (written > 0) bytes.remove_prefix(static_cast<std::size_t>(written));
    }
    good = fsync(file) == 0 && good;
    good = close(file) == 0 && good;
    if (!good || std::rename(fresh.c_str(), path.c_str()) != 0) {
        const int reason = errno;
        std::remove(fresh.c_str());  // it would take the last space there is
        errno = reason;
        Fail("can't write", path);
    }
    if (trouble == Trouble::Kind::Unanswered) Trouble::kill();
}

void Files::Remove(const std::string& path) { fs::remove_all(path); }

void Files::SetAside(const std::string& path) {
    constexpr int MOST = 9;  // then the newest takes the place of the one before
    int number = 1;
    const auto name = [&] { return path + ".unread" + std::to_string(number); };
    while (number < MOST && Exists(name())) ++number;
    if (Exists(path)) fs::rename(path, name());
}

}  // namespace engine
