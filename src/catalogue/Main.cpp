// Writes the catalogue of a content folder; the build runs it:  catalogue FOLDER FILE
#include <cstdio>
#include <exception>

#include "engine/content/Catalogue.h"
#include "engine/records/Files.h"

int main(int count, char** arguments) {
    if (count != 3) return 2;
    try {
        engine::Files::Write(arguments[2], engine::Catalogue::Scan(arguments[1]).ToJson());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "catalogue: %s\n", error.what());
        return 1;
    }
}
