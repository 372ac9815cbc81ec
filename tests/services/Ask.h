#pragma once

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/Engine.h"
#include "engine/records/Files.h"
#include "services/Services.h"
#include "services/online/Way.h"
#include "services/server/Server.h"

// Asks a service and runs frames until it has answered.
template <class T> struct Heard {
    services::Answer answer;
    T result{};
    int times = 0;

    services::Reply<T> Reply() {
        return [this](const services::Answer& how, const T& what) {
            answer = how;
            result = what;
            ++times;
        };
    }
    Heard& Wait() {
        EXPECT_EQ(times, 0) << "answered within the call";
        EXPECT_TRUE(engine::World::RunUntil([this] { return times > 0; }, 60)) << "no answer";
        return *this;
    }
};
template <> struct Heard<void> {
    services::Answer answer;
    int times = 0;

    services::Reply<> Reply() {
        return [this](const services::Answer& how) {
            answer = how;
            ++times;
        };
    }
    Heard& Wait() {
        EXPECT_EQ(times, 0) << "answered within the call";
        EXPECT_TRUE(engine::World::RunUntil([this] { return times > 0; }, 60)) << "no answer";
        return *this;
    }
};

inline services::Database& TheTree() { return *services::Get().database; }

inline services::Snapshot Read(const std::string& path) {
    Heard<services::Snapshot> heard;
    TheTree().Read(path, heard.Reply());
    EXPECT_TRUE(heard.Wait().answer) << path << ": " << heard.answer.message;
    return heard.result;
}
inline services::Answer Write(const std::string& path, engine::Value value) {
    Heard<void> heard;
    TheTree().Write(path, std::move(value), heard.Reply());
    return heard.Wait().answer;
}
inline services::Answer Update(const std::string& path, engine::Value::Members values) {
    Heard<void> heard;
    TheTree().Update(path, std::move(values), heard.Reply());
    return heard.Wait().answer;
}
// The new account's id.
inline std::string SignInAnonymously() {
    Heard<services::Account> heard;
    services::Get().accounts->SignInAnonymously(heard.Reply());
    EXPECT_TRUE(heard.Wait().answer) << heard.answer.message;
    return heard.result.id;
}

inline std::string CodeInLatestMail() {
    const std::string &folder = services::Server::Folder(), server = folder.empty() ? engine::Files::DataFolder() : folder;
    std::string latest;
    for (const auto& mail : std::filesystem::directory_iterator(server + "/outbox")) latest = std::max(latest, mail.path().string());
    const std::string text = engine::Files::Read(latest);
    const std::size_t begin = text.find("--mail-code ") + 12;
    return text.substr(begin, text.find_first_of(" \n", begin) - begin);
}

// --- Past the rights, as operators work on the embedded server ---
inline void OperatorWrite(const std::string& path, const char* json) {
    services::Server& server = services::Server::Get();
    server.sql.Transaction([&] { server.tree.Write(path, engine::Value::Parse(json)); });
}
inline services::Snapshot OperatorRead(const std::string& path) {
    return services::Snapshot(path, services::Server::Get().tree.Read(path));
}
