#pragma once

#include <string>

// Every exception and fault that is logged fails the test that is running. A test that provokes one says so first: lines
// that hold these words are then let through, and the test fails if none comes.
void ExpectLog(std::string words);
