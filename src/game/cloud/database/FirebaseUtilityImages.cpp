// Pictures in the online file store.
#include <deque>

#include "game/cloud/account/FirebaseLoginManager.h"
#include "game/cloud/database/FirebaseUtility.h"
#include "services/Services.h"

namespace game {

using services::Answer;

namespace {
// Loads pictures with a limit on large ones and a few retries, and uploads them.
// LoadImageFromStorage either starts a download or queues it in waiting. A success starts the next
// queued request at once, while a failure may queue its request again and starts the queue after a
// delay. All requests share the queue, the counters and the retry flag, which are reset at
// shutdown.
constexpr std::int64_t LARGE = 100000;  // bytes above which at most two load at once
constexpr int LARGE_RETRIES = 3;
constexpr int SMALL_RETRIES = 1;
constexpr float IMAGE_RETRY_AFTER = 2;  // seconds

struct Request {
    std::string path;
    std::int64_t size;
    std::function<void(const std::string&)> callback;
};
std::deque<Request> waiting;
std::unordered_map<std::string, int> failures;  // by path; never forgotten, so that a missing picture isn't asked for forever
int loading = 0;
bool isRetryDue = false;

void StartNext() {
    if (waiting.empty()) return;
    const Request next = std::move(waiting.front());
    waiting.pop_front();
    FirebaseUtility::LoadImageFromStorage(next.path, next.size, next.callback);
}

// One timer at a time is enough, and it starts a single request.
void RetryLater() {
    if (isRetryDue || waiting.empty()) return;
    isRetryDue = true;
    FirebaseLoginManager::instance->CallLater(IMAGE_RETRY_AFTER, [] {
        // Cleared first, so that a failure of the request started next can set a new timer.
        isRetryDue = false;
        StartNext();
    });
}

void Failed(const Request& request, const std::string& message) {
    Log::Error(request.path + ":LoadImageFromStorage: " + message);
    int& count = failures[request.path];
    const bool isLarge = request.size > LARGE;
    // A large picture gets four attempts in all, a small one two. The count belongs to the path,
    // so later requests for it share what is left.
    if (count < (isLarge ? LARGE_RETRIES : SMALL_RETRIES)) {
        ++count;
        waiting.push_back(request);
    } else if (isLarge) {
        Log::Error(request.path + " try count reach maximum!");
    }
    // Also needed when this request is given up, as others may be waiting with no download left to
    // start them.
    RetryLater();
}
}  // namespace

void FirebaseUtility::LoadImageFromStorage(const std::string& path, std::int64_t size, std::function<void(const std::string&)> callback) {
    Log::Info("LoadImageFromStorage: " + path);
    Request request{path, size, std::move(callback)};
    // Small downloads count towards the two but never wait themselves. With two running, 150000
    // bytes wait and 100000 start.
    if (size > LARGE && loading > 1) return waiting.push_back(std::move(request));
    ++loading;
    services::Get().files->Get(path, size, [request](const Answer& answer, const std::string& bytes) {
        // Lowered before anything else, so that StartNext finds the place free.
        --loading;
        if (!answer) return Failed(request, answer.message);
        World::Try(request.path, [&] { request.callback(bytes); });
        StartNext();
    });
}

void FirebaseUtility::UploadImageToStorage(const std::string& path, const std::string& bytes,
                                           std::function<void(const std::string&)> callback) {
    services::Get().files->Put(path, bytes, [callback = std::move(callback)](const Answer& answer) {
        if (!answer) Log::Error(answer.message);
        callback(answer ? "" : answer.message);
    });
}

static const FrameHook forget(Stage::Shutdown, 0, [] {
    waiting.clear();
    failures.clear();
    loading = 0;
    isRetryDue = false;
});

}  // namespace game
