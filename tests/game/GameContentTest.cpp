#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/content/Library.h"
#include "engine/records/Files.h"

using namespace engine;

namespace {

// Of a template that others are made from, the operations that its buttons call may come with those others.
bool IsUsedByOthers(const std::string& key) {
    static const std::string all = [] {
        std::string written;
        for (const ContentFile& file : Library::List().Files())
            if (file.IsJson()) written += Files::Read(Library::PathOf(file));
        return written;
    }();
    return all.find("\"use\": \"" + key + "\"") != std::string::npos;
}

// Everything that a designer wrote, as the game loads it. With UNBOUND=1 it prints the links that were left out and
// found no child of their name: most are for the code to set, but a misspelt child shows up there.
TEST(GameContent, LoadsWithoutAMistake) {
    std::vector<std::string> unbound;
    if (std::getenv("UNBOUND")) Library::unbound = &unbound;
    std::string loading;
    const int listener = Log::AddListener([&](const std::string& message, const std::string&, Log::Kind kind) {
        const bool isOpen = message.find("nothing has the operation") != std::string::npos && IsUsedByOthers(loading);
        if ((kind == Log::Kind::Error || kind == Log::Kind::Exception) && !isOpen) ADD_FAILURE() << message;
    });
    for (const char* folder : {"templates", "views"}) {
        for (const std::string& key : Content::Keys(folder)) {
            loading = key;
            try {
                EXPECT_TRUE(Content::GetTemplate(key)) << key;
            } catch (const std::exception& error) {
                ADD_FAILURE() << error.what();
            }
        }
    }
    Library::unbound = nullptr;
    Log::RemoveListener(listener);
    for (const std::string& link : unbound) std::printf("%s\n", link.c_str());
}

}  // namespace
