#pragma once

#include <csignal>
#include <cstdint>
#include <string>
#include <utility>

#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/records/Files.h"

// A server program of the test's own.
struct ServerProgram {
    // `clock`: "games" makes it go by the clocks of those who ask. After an end it starts again at the same address.
    // `proxy`: "http://" for one that a proxy stands before.
    explicit ServerProgram(const char* clock = "", const char* proxy = "") : proxy(proxy) { Start(clock); }
    ~ServerProgram() { End(); }
    ServerProgram(const ServerProgram&) = delete;

    void Start(const char* clock = "") {
        int output[2];
        if (pipe(output) != 0) return;
        const std::string program = engine::Files::ProgramFolder() + "/server", listen = proxy + "127.0.0.1:" + std::to_string(port);
        process = fork();
        if (process == 0) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);  // a test that crashes leaves nothing behind
            dup2(output[1], STDOUT_FILENO);
            execl(program.c_str(), program.c_str(), "--listen", listen.c_str(), "--data", folder.c_str(), "--clock", clock, nullptr);
            _exit(1);
        }
        close(output[1]);
        address.clear();
        for (char letter = 0; read(output[0], &letter, 1) == 1 && letter != '\n';) address += letter;
        close(output[0]);
        port = static_cast<std::uint16_t>(std::stoi(address.substr(address.rfind(':') + 1)));
    }
    void End(int signal = SIGTERM) {
        if (process != 0) kill(process, signal);
        waitpid(std::exchange(process, 0), nullptr, 0);
    }

    const std::string proxy;
    const std::string folder = engine::Files::DataFolder() + "/far";
    std::string address;
    std::uint16_t port = 0;
    pid_t process = 0;
};
