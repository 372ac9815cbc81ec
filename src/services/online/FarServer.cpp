#include <algorithm>
#include <cmath>
#include <deque>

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
    if (!found) throw std::runtime_error(dlerror());
    return found;
}
#define LIBCURL(function) reinterpret_cast<decltype(&function)>(FromCurl(#function))

struct Question {
    std::string request, body;
    std::vector<std::string> headers;
    std::promise<Value> answer;
};

Value AnswerIn(const std::string& request, long status, const std::string& body) {
    if (status == 200) return request == "GetFile" ? Value(body) : Value::Parse(body);
    if (status == 500) throw std::runtime_error("INTERNAL");
    if (status != 400) throw Way::NoAnswer("HTTP " + std::to_string(status));
    const Value refused = Value::Parse(body);
    throw Refused(static_cast<int>(refused["code"].Whole()), refused["message"].Text());
}

// A server program; `src/server/Main.cpp` is the other end. It is asked one thing after another, on one connection that is kept.
//     POST /Write {"path": …, "value": …}     Session, Device and Game in the headers tell who asks
//     200 and the answer, or 400 {"code": 7, "message": …}
// A file's bytes are no JSON: they are the whole body, and its path is a header.
class FarServer : public Way {
public:
    // https://HOST:PORT/#FINGERPRINT, of the server's key. Without one the system's authorities decide.
    explicit FarServer(const std::string& address) {
        constexpr long PATIENCE = 5, LONGEST = 10;  // seconds, for a connection and for an answer
        constexpr std::string_view OWN = "http://127.0.0.1:";
        const std::size_t end = std::min(address.find('#'), address.size());
        server = address.substr(0, end);
        if (!server.ends_with('/')) server += '/';
        const bool isOwn = server.starts_with(OWN) && server.find_first_not_of("0123456789/", OWN.size()) == std::string::npos;
        if (!isOwn && !server.starts_with("https://"))
            throw std::invalid_argument(address + ": a server's address is https://HOST:PORT/#…, as it prints when it starts");
        Set(CURLOPT_POST, 1L);
        Set(CURLOPT_CONNECTTIMEOUT, PATIENCE);
        Set(CURLOPT_TIMEOUT, LONGEST);
        Set(CURLOPT_READFUNCTION, &Read);
        Set(CURLOPT_READDATA, &unsent);
        Set(CURLOPT_WRITEFUNCTION, &Write);
        Set(CURLOPT_WRITEDATA, &heard);
        if (isOwn) Set(CURLOPT_PROXY, "");  // which may be another machine
        if (end == address.size()) return;
        Set(CURLOPT_PINNEDPUBLICKEY, ("sha256//" + address.substr(end + 1)).c_str());  // whoever has signed it
        Set(CURLOPT_SSL_VERIFYPEER, 0L);
        Set(CURLOPT_SSL_VERIFYHOST, 0L);
    }

    std::future<Value> Ask(const Asker& asker, const std::string& request, const Value& arguments) override {
        const bool isFile = request == "PutFile";
        Question question{request, isFile ? arguments["bytes"].Text() : arguments.ToJson(), {}, {}};
        question.headers = {"Session: " + asker.session, "Device: " + asker.device, "Game: " + asker.game};
        if (isFile) question.headers.push_back("Path: " + arguments["path"].Text());
        if (SteadyClock::IsSimulated()) {  // a server for tests goes by it
            const std::int64_t now = SteadyClock::Now().Milliseconds() + std::llround(Conditions::serverAhead * 1000);
            question.headers.push_back("Clock: " + std::to_string(now) + " " + std::to_string(Conditions::seasonDay));
        }
        questions.push_back(std::move(question));
        std::future<Value> answer = questions.back().answer.get_future();
        Hear(0);
        return answer;
    }

    void Hear(double seconds) override {
        using namespace std::chrono;
        auto end = steady_clock::now() + duration_cast<milliseconds>(duration<double>(seconds));
        while (!questions.empty()) {
            int count = 0;
            if (!headers) Begin();
            LIBCURL(curl_multi_perform)(all.get(), &count);
            if (const CURLMsg* const message = LIBCURL(curl_multi_info_read)(all.get(), &count)) {
                Take(message->data.result);
                end = {};
            } else if (const auto rest = ceil<milliseconds>(end - steady_clock::now()).count(); rest > 0) {
                LIBCURL(curl_multi_poll)(all.get(), nullptr, 0, static_cast<int>(rest), nullptr);
            } else return;
        }
    }

    // Nobody tells when it is written, so it is read now and then.
    std::int64_t StateOf(const std::string&) override {
        const double interval = SteadyClock::IsSimulated() ? 0.1 : 3;  // seconds
        return static_cast<std::int64_t>(engine::Time::real / interval);
    }

private:
    template <class T> void Set(CURLoption option, T value) { LIBCURL(curl_easy_setopt)(one.get(), option, value); }

    void Begin() {
        const Question& next = questions.front();
        for (const std::string& header : next.headers) headers.reset(LIBCURL(curl_slist_append)(headers.release(), header.c_str()));
        unsent = next.body;
        heard.clear();
        Set(CURLOPT_URL, (server + next.request).c_str());
        Set(CURLOPT_HTTPHEADER, headers.get());
        Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(unsent.size()));
        LIBCURL(curl_multi_add_handle)(all.get(), one.get());
    }

    void Take(CURLcode result) {
        long status = 0;
        LIBCURL(curl_easy_getinfo)(one.get(), CURLINFO_RESPONSE_CODE, &status);
        LIBCURL(curl_multi_remove_handle)(all.get(), one.get());
        headers.reset();
        if (result != CURLE_OK) {  // the others would wait as long, one after another
            const auto lost = std::make_exception_ptr(NoAnswer(LIBCURL(curl_easy_strerror)(result)));
            for (Question& each : std::exchange(questions, {})) each.answer.set_exception(lost);
            return;
        }
        Question first = std::move(questions.front());
        questions.pop_front();
        try {
            first.answer.set_value(AnswerIn(first.request, status, heard));
        } catch (...) {
            first.answer.set_exception(std::current_exception());
        }
    }

    // What was read from here can't be sent again. From a text libcurl would repeat a question whose connection broke, though it may have
    // taken effect.
    static std::size_t Read(char* to, std::size_t, std::size_t most, std::string_view* unsent) {
        const std::size_t count = unsent->copy(to, most);
        unsent->remove_prefix(count);
        return count;
    }
    static std::size_t Write(const char* bytes, std::size_t, std::size_t count, std::string* heard) {
        heard->append(bytes, count);
        return count;
    }

    // Of the first question; none: it isn't asked yet.
    std::unique_ptr<curl_slist, decltype(&curl_slist_free_all)> headers{nullptr, LIBCURL(curl_slist_free_all)};
    const std::unique_ptr<CURLM, decltype(&curl_multi_cleanup)> all{LIBCURL(curl_multi_init)(), LIBCURL(curl_multi_cleanup)};
    const std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> one{LIBCURL(curl_easy_init)(), LIBCURL(curl_easy_cleanup)};
    std::string server;
    std::deque<Question> questions;  // that aren't answered yet
    std::string_view unsent;         // of the first one's body
    std::string heard;               // of its answer
};
}  // namespace

std::unique_ptr<Way> Way::ToFarServer(const std::string& address) { return std::make_unique<FarServer>(address); }

}  // namespace services
