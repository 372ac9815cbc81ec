#include "services/online/OnlineFunctions.h"

#include "services/Secrets.h"
#include "services/online/Line.h"
#include "services/online/Way.h"

namespace services {

using engine::Value;

void OnlineFunctions::Call(std::string name, Value argument, Reply<Value> reply) {
    Line::Ask<Value>("Call " + name, std::move(reply), Request(name, std::move(argument)));
}

void OnlineFileStore::Get(std::string path, std::int64_t cap, Reply<std::string> reply) {
    Line::Ask<std::string>(
        "Get file " + path, std::move(reply),
        [get = Request("GetFile", Value::Members{{"path", path}, {"cap", cap}})]() mutable { return FromBase64(get().Text()); });
}

void OnlineFileStore::Put(std::string path, std::string bytes, Reply<> reply) {
    Line::Ask("Put file " + path, std::move(reply), Request("PutFile", Value::Members{{"path", path}, {"bytes", ToBase64(bytes)}}));
}

}  // namespace services
