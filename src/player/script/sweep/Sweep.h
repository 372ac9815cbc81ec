#pragma once

#include <cstdint>
#include <string>

namespace script {

// Repeats each playthrough once for every request, load and stored file that comes after its `mark`, and lets that one
// fail, come late, stay unanswered or end in a kill. A calm start follows. What the player then has must be whole: each step
// has given and taken all of its own or nothing, and what was paid for with money is there.
//
// `where` is a file or a folder of them. With `sample` above 0 only so many faults are tried, drawn by the seed.
// Prints what it finds; answers the exit code.
int Sweep(const std::string& where, int sample, std::uint64_t seed);

}  // namespace script
