#include "engine/content/Content.h"
#include "engine/core/Log.h"

namespace engine {

static std::shared_ptr<Content::Download> NothingMissing(const char* operation) {
    Log::Warning(std::string("not built yet: ") + operation);
    auto answer = std::make_shared<Content::Download>();
    answer->done = true;
    return answer;
}

std::shared_ptr<Content::Download> Content::AskMissingBytes(const std::vector<std::string>&) { return NothingMissing("Content::AskMissingBytes"); }
std::shared_ptr<Content::Download> Content::FetchLabel(const std::string&) { return NothingMissing("Content::FetchLabel"); }
std::vector<std::string> Content::CachedVersions(const std::string&) { return {}; }
void Content::DeleteCached(const std::string&, const std::string&) {}
void Content::DeleteUnlisted() {}

} // namespace engine
