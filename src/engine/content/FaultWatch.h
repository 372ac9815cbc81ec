#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// The engine logs an exception or a mistake in content and goes on, which is right for a player and would blind a test.
// While a watch lives, it tells of every such line that nobody expected.
class FaultWatch {
public:
    explicit FaultWatch(std::function<void(const std::string& fault)> onFault);
    FaultWatch(const FaultWatch&) = delete;
    FaultWatch& operator=(const FaultWatch&) = delete;
    ~FaultWatch();

    // From now on, lines that hold these words are no faults. At least one such line, of any kind, is to come.
    void Expect(std::string words);
    std::vector<std::string> Unmet() const;  // expected, and not logged

private:
    struct Expected {
        std::string words;
        bool met = false;
    };
    bool Meet(const std::string& line);

    std::vector<Expected> expected;
    int listener = 0;
};

}  // namespace engine
