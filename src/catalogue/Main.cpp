// Writes the catalogue of a content folder; the build runs it:  catalogue FOLDER FILE
#include <cstdio>
#include <exception>

#include "engine/content/Catalogue.h"
#include "engine/content/FaultWatch.h"
#include "engine/records/Files.h"

int main(int count, char** arguments) {
    if (count != 3) return 2;
    try {
        bool isSound = true;
        const engine::FaultWatch watch([&](const std::string&) { isSound = false; });
        const std::string catalogue = engine::Catalogue::Scan(arguments[1]).ToJson();
        if (!isSound) return 1;
        engine::Files::Write(arguments[2], catalogue);
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "catalogue: %s\n", error.what());
        return 1;
    }
}
