#include <algorithm>
#include <cmath>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include <curl/curl.h>
#include <dlfcn.h>

#include "engine/core/Time.h"
#include "engine/text/SteadyClock.h"
#include "services/Conditions.h"
#include "services/online/Way.h"

namespace services {

using engine::SteadyClock;
using engine::Value;

namespace {
// Each start would take 12 ms longer if libcurl were linked.
void* FromCurl(const char* function) {
    static void* const library = dlopen("libcurl.so.4", RTLD_NOW);
    void* const found = library ? dlsym(library, function) : nullptr;
    if (!found) throw std::runtime_error("libcurl.so.4 is missing");
    return found;
}
#define LIBCURL(function) reinterpret_cast<decltype(&function)>(FromCurl(#function))

// One to a server program; `src/server/Main.cpp` is the other end. A POST brings it all questions that wait, and their answers back:
//     [{"session": …, "device": …, "game": …, "request": "Write", "arguments": {"path": …, "value": …}}, …]
//     [[the answer], [7, "why it is refused"], [], …]       the third one has failed
// Those that it leaves out at the end had no effect, and are asked again.
class Connection {
    static constexpr long PATIENCE = 5;  // seconds until it is connected; libcurl notices a silence after 8 to 11

public:
    // https://HOST:PORT/#FINGERPRINT, of the server's key. Without one the system's authorities decide.
    explicit Connection(const std::string& address) {
        constexpr std::string_view OWN = "http://127.0.0.1:";
        const std::size_t end = std::min(address.find('#'), address.size());
        const std::string server = address.substr(0, end);
        const bool isOwn = server.starts_with(OWN) && server.find_first_not_of("0123456789/", OWN.size()) == std::string::npos;
        if (!isOwn && !server.starts_with("https://"))
            throw std::invalid_argument(address + ": a server's address is https://HOST:PORT/#…, as it prints when it starts");
        Set(CURLOPT_URL, server.c_str());
        Set(CURLOPT_POST, 1L);
        Set(CURLOPT_FAILONERROR, 1L);
        Set(CURLOPT_NOSIGNAL, 1L);
        // A search for the name that goes on holds nobody up. 21 is CURLMOPT_QUICK_EXIT, which libcurl has since 8.20.
        Set(CURLOPT_QUICK_EXIT, 1L);
        LIBCURL(curl_multi_setopt)(transfers.get(), static_cast<CURLMoption>(21), 1L);
        Set(CURLOPT_CONNECTTIMEOUT, PATIENCE);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_READFUNCTION, &Read);
        Set(CURLOPT_READDATA, &unsent);
        Set(CURLOPT_WRITEFUNCTION, &Write);
        Set(CURLOPT_WRITEDATA, &heard);
        if (isOwn) Set(CURLOPT_PROXY, "");  // which may be another machine
        if (end < address.size()) {
            Set(CURLOPT_PINNEDPUBLICKEY, ("sha256//" + address.substr(end + 1)).c_str());  // whoever has signed it
            Set(CURLOPT_SSL_VERIFYPEER, 0L);
            Set(CURLOPT_SSL_VERIFYHOST, 0L);
        }
        thread = std::jthread([this](const std::stop_token& over) { Work(over); });
    }

    std::future<Value> Ask(std::string question) {
        asked.push_back({std::move(question), {}});
        return asked.back().answer.get_future();
    }
    void Send() {
        if (asked.empty()) return;
        const std::lock_guard alone(mutex);
        std::ranges::move(std::exchange(asked, {}), std::back_inserter(sent));
        news.notify_one();
    }

private:
    struct Question {
        std::string text;
        std::promise<Value> answer;
    };

    template <class T> void Set(CURLoption option, T value) { LIBCURL(curl_easy_setopt)(curl.get(), option, value); }

    void Work(const std::stop_token& over) {
        constexpr std::size_t ENOUGH = 256 << 10;  // bytes of a message; one question may have more
        std::unique_lock lock(mutex);
        while (news.wait(lock, over, [this] { return !sent.empty(); })) {
            std::string message;
            for (const Question& each : sent)
                if (message.size() < ENOUGH) message += (message.empty() ? "[" : ",") + each.text;
            const std::size_t waiting = sent.size();
            lock.unlock();
            Value::Array answers = Post(message + "]", over);
            lock.lock();
            if (answers.empty()) answers.assign(waiting, Value::EmptyArray());  // whoever asks later gets a new connection
            for (std::size_t i = 0; i < answers.size() && !sent.empty(); ++i, sent.pop_front()) Settle(sent.front().answer, answers[i]);
        }
    }

    // An empty list: nothing was heard, or something else than a server's answers.
    Value::Array Post(const std::string& message, const std::stop_token& over) try {
        constexpr long SLOWEST = 16'000;  // bytes a second: the system takes all at once, and sends it silently
        unsent = message;
        heard.clear();
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(message.size()));
        Set(CURLOPT_LOW_SPEED_TIME, PATIENCE + static_cast<long>(message.size()) / SLOWEST);
        const CURLcode result = Perform(over);
        Way::isAnother = result == CURLE_SSL_PINNEDPUBKEYNOTMATCH || result == CURLE_PEER_FAILED_VERIFICATION;
        if (result != CURLE_OK) return {};
        Value answers = Value::Parse(heard);
        return std::move(answers.Items());
    } catch (const std::exception&) {
        Way::isAnother = true;
        return {};
    }

    // Ends at once when all is over. curl_easy_perform goes on for up to a second, and with libcurl 8.22 until it is connected.
    CURLcode Perform(const std::stop_token& over) {
        CURLM* const all = transfers.get();
        const std::stop_callback wake(over, [all] { LIBCURL(curl_multi_wakeup)(all); });
        // Each message has its own: one whose connection broke would fail the next message, too, and with libcurl 8.14 all of them.
        const decltype(curl) transfer{LIBCURL(curl_easy_duphandle)(curl.get()), LIBCURL(curl_easy_cleanup)};
        LIBCURL(curl_multi_add_handle)(all, transfer.get());
        int left = 0;
        while (!over.stop_requested() && LIBCURL(curl_multi_perform)(all, &left) == CURLM_OK && left > 0)
            LIBCURL(curl_multi_poll)(all, nullptr, 0, /*milliseconds=*/1000, nullptr);
        const CURLMsg* const end = LIBCURL(curl_multi_info_read)(all, &left);
        const CURLcode result = end ? end->data.result : CURLE_ABORTED_BY_CALLBACK;
        LIBCURL(curl_multi_remove_handle)(all, transfer.get());
        return result;
    }

    static void Settle(std::promise<Value>& question, Value& answer) try {
        Value::Array& parts = answer.Items();
        if (parts.empty()) throw Way::NoAnswer("the server doesn't answer");
        if (parts.size() > 1) throw Refused(static_cast<int>(parts[0].Whole()), parts[1].Text());
        question.set_value(std::move(parts[0]));
    } catch (...) {
        question.set_exception(std::current_exception());
    }

    // What was read from here can't be sent again. From a text libcurl would repeat a message whose connection broke, though it may have
    // taken effect.
    static std::size_t Read(char* to, std::size_t, std::size_t most, std::string_view* unsent) {
        const std::size_t count = unsent->copy(to, most);
        unsent->remove_prefix(count);
        return count;
    }
    static std::size_t Write(const char* bytes, std::size_t, std::size_t count, std::string* heard) {
        constexpr std::size_t MOST = 64 << 20;       // bytes; an operator reads all rankings at once
        if (heard->size() + count > MOST) return 0;  // one that never ends would fill the player's memory
        heard->append(bytes, count);
        return count;
    }

    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl{LIBCURL(curl_easy_init)(), LIBCURL(curl_easy_cleanup)};
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> transfers{LIBCURL(curl_multi_init)(), LIBCURL(curl_multi_cleanup)};
    std::string_view unsent;      // of the message
    std::string heard;            // of its answer
    std::vector<Question> asked;  // in this frame
    std::mutex mutex;
    std::deque<Question> sent;  // and not answered yet
    std::condition_variable_any news;
    std::jthread thread;
};

class FarServer : public Way {
public:
    explicit FarServer(const std::string& address) : address(address), questions(address) {}

    std::future<Value> Ask(const Request& request) override {
        const Asker& asker = request.asker;
        Value question =
            Value::Members{{"session", asker.session}, {"device", asker.device}, {"game", asker.game}, {"request", request.name}};
        if (SteadyClock::IsSimulated()) {  // a server for tests goes by it
            const std::int64_t now = SteadyClock::Now().Milliseconds() + std::llround(Conditions::serverAhead * 1000);
            question.Set("clock", Value::Array{now, Conditions::seasonDay});
        }
        std::string text = question.ToJson();
        text.back() = ',';
        text += "\"arguments\":" + request.arguments.ToJson() + "}";
        if (!request.IsOfFile()) return questions.Ask(std::move(text));
        if (!files) files.emplace(address);
        return files->Ask(std::move(text));
    }

    void Send() override {
        questions.Send();
        if (files) files->Send();
    }

    // Nobody tells when it is written, so it is read now and then.
    std::int64_t State() override {
        const double interval = SteadyClock::IsSimulated() ? 0.1 : 3;  // seconds
        return static_cast<std::int64_t>(engine::Time::real / interval);
    }

private:
    const std::string address;
    Connection questions;             // which take effect in their order
    std::optional<Connection> files;  // which may take minutes
};
}  // namespace

std::unique_ptr<Way> Way::ToFarServer(const std::string& address) { return std::make_unique<FarServer>(address); }

}  // namespace services
