#pragma once

#include <functional>
#include <string>
#include <vector>

// Plays the game from a file with one command a line, as a finger would; docs/script.md lists them. Answers the exit
// code: 0, or 1 when a command couldn't be done, after an error that names the line.
int RunScript(const std::string& file);

// What the script prints of the running game.
std::string DescribeTree(const std::string& name = {});
