#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

#include <SDL2/SDL.h>
#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "Options.h"
#include "Window.h"
#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/drawing/Gl.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/models/Model.h"
#include "engine/drawing/pictures/PictureFile.h"
#include "engine/drawing/pictures/Portrait.h"
#include "engine/records/Files.h"
#include "engine/text/DateTime.h"
#include "engine/text/Translations.h"
#include "game/cloud/account/Session.h"
#include "game/data/preferences/NewPlayerPrefs.h"
#include "game/data/tables/Tables.h"
#include "game/tools/operator/OperatorSettings.h"
#include "player/script/Script.h"
#include "player/script/sweep/Sweep.h"
#include "services/Device.h"
#include "services/Secrets.h"
#include "services/Services.h"
#include "services/embedded/desktop/Desktop.h"
#include "services/embedded/desktop/EmbeddedNotifications.h"
#include "services/online/Line.h"
#include "services/online/OnlineAccounts.h"
#include "services/server/Server.h"

using namespace engine;

namespace {
const std::string ownPath = std::filesystem::read_symlink("/proc/self/exe").string();  // another one, once a build has replaced the program

std::string DataFolder(const Options& options) {
    if (!options.data.empty()) return options.data;
    char* own = SDL_GetPrefPath(nullptr, "quillmere");
    if (!own)
        throw std::runtime_error("There is no place for the save: " + std::string(SDL_GetError()) + ". --data FOLDER keeps it elsewhere.");
    const std::string folder = own;
    SDL_free(own);
    return folder;
}

// Two games on one save would undo each other's changes. The lock ends with the process, however that ends: one whose window has just
// closed takes a moment, and with a silent server some seconds.
void ClaimDataFolder(int patience) {
    const int lock = open((Files::DataFolder() + "/lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    for (int waited = 0; flock(lock, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK; ++waited) {
        if (waited == patience) throw std::runtime_error("The game is running already.");
        SDL_Delay(100);
    }
}

// Each server elsewhere has a game and a session of its own on this device. The game begins as a copy of the one that is played alone,
// which stays as it is.
void UseFolderFor(const std::string& server) {
    const std::size_t certificate = server.find('#');  // with it the server may move
    const std::string known = certificate == server.npos ? server.substr(0, server.find_last_not_of('/') + 1) : server.substr(certificate);
    const std::string alone = Files::DataFolder(), save = "/PlayerPrefs.txt", locksOfItems = "/preferences.json";
    Files::SetDataFolder(alone + "/servers/" + services::HashToken(known).substr(0, 16));
    if (Files::Exists(Files::DataFolder() + save) || !Files::Exists(alone + save)) return;
    for (const std::string& file : {locksOfItems, save})
        if (Files::Exists(alone + file)) Files::Write(Files::DataFolder() + file, Files::Read(alone + file));
    game::NewPlayerPrefs::DeleteKey(game::Session::ADDRESS_KEY);  // there it leads to nothing, or to another game
    game::NewPlayerPrefs::SetString(game::Session::OWNER_KEY, game::Session::HOME);
    game::NewPlayerPrefs::Flush();
}

// From the front, from behind as the game sees it, from the side, and its portrait.
Pixels PictureOfModel(const std::string& key) {
    constexpr int SIZE = 384;  // pixels of each view
    const Ref<Object> model = Model::Template(key);
    if (!model) throw std::runtime_error("There is no model " + key + ".");
    std::vector<Portrait> views(3);
    views[0].from = {0.3f, 0.3f, 1};
    views[1].from = {0, 1.1f, -1};
    views[2].from = {1, 0.25f, 0.1f};
    views.push_back(Model::PortraitOf(key));
    Pixels sheet(SIZE * static_cast<int>(views.size()), SIZE);
    if (!gl::Context::OpenOffscreen()) throw std::runtime_error("Nothing can be drawn here: " + gl::Context::Problem());
    for (std::size_t i = 0; i < views.size(); ++i) {
        const gl::Texture texture(SIZE, SIZE);
        views[i].Take(model, texture);
        const std::vector<std::uint8_t> view = texture.Read();
        for (int y = 0; y < SIZE; ++y)
            std::copy_n(&view[static_cast<std::size_t>(y) * SIZE * 4], SIZE * 4, sheet.At(static_cast<int>(i) * SIZE, y));
    }
    return sheet;
}

void TakePicture(const Options& options) {
    if (!options.model.empty()) return PictureFile::Save(PictureOfModel(options.model), options.picture);
    Screen::Resize(options.width, options.height);
    World::Run(options.after);
    PictureFile::Save(Screen::Capture(), options.picture);
}

// Without a window a run repeats: its clock goes with the frames, and its chance from a known seed.
void Prepare(const Options& options) {
    if (!options.content.empty()) Content::SetFolder(options.content);
    const bool isScripted = !options.script.empty() || !options.sweep.empty();
    const bool hasWindow = !isScripted && options.picture.empty() && !options.headless;
    const bool keepsSave = !isScripted && options.picture.empty() && !options.isSceneNamed;
    if (keepsSave || !options.data.empty()) Files::SetDataFolder(DataFolder(options));
    const bool isFar = options.server.find("://") != std::string::npos;
    if (options.mailCode.empty() && options.newOperator.empty()) ClaimDataFolder(/*tenths of a second=*/isFar ? 50 : 20);
    if (isFar) services::SetServerAddress(options.server);
    if (isFar && options.mailCode.empty()) UseFolderFor(options.server);
    const std::string server = options.server.empty() || isFar ? Files::DataFolder() + "/server" : options.server;
    services::SetServerFolder(server);
    Content::remoteFolder = server + "/content";
    if (!options.settings.empty()) game::OperatorSettings::Read(Files::Read(options.settings));
    if (options.trace) Log::quietest = Log::Kind::Info;
    const DateTime now = DateTime::UtcNow();
    if (options.seed || hasWindow) Random::Seed(options.seed.value_or(static_cast<std::uint64_t>(now.Milliseconds())));
    if (hasWindow) return;
    if (isScripted) Screen::FitWindow(options.width, options.height);
    const std::optional<DateTime> start = options.clock.empty() ? now : DateTime::Parse(options.clock);
    if (!start) throw std::runtime_error("A time is written as 2025-09-10T12:00:00.");
    DateTime::SetClock(start);
}

// On the command line others could see it, and the shell would remember it.
std::string TypedPassword(const char* prompt) {
    const char* typed = getpass(prompt);
    return typed ? typed : "";
}

std::string OperatorPassword() {
    const std::string set = game::OperatorSettings::Password();
    return set.empty() ? TypedPassword("Password: ") : set;
}

// Twice, as nobody sees a slip. Ctrl+C is typed, too: it doesn't end the question.
std::string NewPassword() {
    const std::string typed = TypedPassword("New password: ");
    if (typed != TypedPassword("The same again: ")) throw std::runtime_error("These were two passwords, so the old one stays.");
    return typed;
}

void AnswerMail(const Options& options) {
    const bool asks = options.newPassword.empty() && services::NeedsNewPassword(options.mailCode);
    services::UseMailCode(options.mailCode, asks ? NewPassword() : options.newPassword);
}

// The first start speaks the device's language, if the game has it. What the player chooses in the settings takes its place.
void SpeakLikeTheDevice() {
    SDL_Locale* const wished = SDL_GetPreferredLocales();
    for (const SDL_Locale* locale = wished; locale && locale->language; ++locale) {
        const std::string language = locale->language;
        if (Translations::SetLanguage(language == "zh" ? "Chinese" : language == "en" ? "English" : language)) break;
    }
    SDL_free(wished);
}

void Play(const Options& options) {
    if (options.headless) {
        while (!World::quitting) World::Frame();
        return;
    }
    game::NewPlayerPrefs::writesBeside = true;
    services::Desktop::program = ownPath;
    if (char name[65] = ""; gethostname(name, sizeof name - 1) == 0 && *name) services::Device::model = name;
    SpeakLikeTheDevice();
    try {
        Window::Run(options);
    } catch (const Window::NoDisplay& problem) {
        throw std::runtime_error("There is no display to show the game on (" + std::string(problem.what()) +
                                 "). ./play --script FILE plays it without one.");
    }
}
}  // namespace

int main(int count, char** arguments) {
    int result = 0;
    try {
        const Options options = Options::Read(count, arguments);
        if (options.help) {
            std::fputs(Options::Help(), stdout);
            return 0;
        }
        if (!options.remind.empty()) {
            services::Desktop::program = ownPath;
            services::ShowDueNotifications(options.remind);
            return 0;
        }
        Prepare(options);
        if (!options.mailCode.empty() || !options.newOperator.empty()) {
            if (options.mailCode.empty()) services::MakeOperator(options.newOperator, OperatorPassword());
            else AnswerMail(options);
            std::puts("Done.");
            return 0;
        }
        script::CurrentSession() = {.scene = options.scene, .folder = Content::Folder() + "/../tests/playthroughs"};
        if (!options.isSceneNamed) game::Tables::Require();
        else if (!Scene::findBuilder(options.scene)) throw std::runtime_error("There is no scene " + options.scene + ".");
        if (!options.sweep.empty()) return script::Sweep(options.sweep, options.sample, options.seed.value_or(1));
        if (options.model.empty() && options.script.empty()) Scene::Load(options.scene);
        if (!options.script.empty()) result = script::Play(options.script);
        else if (options.picture.empty()) Play(options);
        else TakePicture(options);
    } catch (const std::exception& problem) {
        std::fprintf(stderr, "%s\n", problem.what());
        result = 1;
    }
    World::Shutdown();
    return result;
}
