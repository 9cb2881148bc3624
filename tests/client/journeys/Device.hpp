#pragma once
#include <poll.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <functional>
#include <sstream>
#include <string>

#include "tests/Test.hpp"

namespace Gushmere::Client {

// The game's answer to a command: the result, and all messages that were shown since the previous command.
struct Heard {
    std::string Result;  // the result of the command; empty if the game has ended
    std::vector<std::string> Words;
};

// Runs the game in a separate process, which can be killed, and controls it by text commands. A second instance can run
// at the same time.
class Device {
public:
    using Life = std::function<void(int orders, int answers)>;

    explicit Device(std::filesystem::path folder) : Folder(std::move(folder)) {
        std::filesystem::create_directories(Folder);
    }
    ~Device() { Kill(); }
    Device(const Device&) = delete;

    Heard Open(const Life& life) {
        int ordering[2], answering[2];
        REQUIRE((::pipe(ordering) == 0 && ::pipe(answering) == 0));
        game = ::fork();
        REQUIRE(game >= 0);
        if (game == 0) {
            ::prctl(PR_SET_PDEATHSIG, SIGKILL);
            ::close(ordering[1]);
            ::close(answering[0]);
            try {
                life(ordering[0], answering[1]);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "%s\n", error.what());
                ::_exit(1);
            }
            ::_exit(0);
        }
        ::close(ordering[0]);
        ::close(answering[1]);
        orders = ordering[1];
        answers = answering[0];
        return Listen();
    }
    Heard Do(const std::string& order) {
        const std::string line = order + "\n";
        // The game may have ended since its last answer, because it writes files in the background. Listen notices it.
        const auto usual = std::signal(SIGPIPE, SIG_IGN);
        [[maybe_unused]] const ssize_t written = ::write(orders, line.data(), line.size());
        std::signal(SIGPIPE, usual);
        return Listen();
    }
    void Kill() {
        if (!IsOpen()) return;
        ::kill(game, SIGKILL);
        End();
    }
    // Waits until the process has ended, and returns how it ended. Must be called after the last answer was read.
    int WaitForEnd() {
        Listen();
        return ExitCode;
    }
    bool IsOpen() const { return game > 0; }
    int ExitCode = 0;  // the exit code of the last run

    const std::filesystem::path Folder;

private:
    // Reads the game's output up to an empty line.
    Heard Listen() {
        std::string text;
        while (!text.ends_with("\n\n")) {
            pollfd waiting{answers, POLLIN, 0};
            constexpr int Patience = 90'000;
            if (::poll(&waiting, 1, Patience) != 1) {
                Kill();
                FAIL("the game hangs");
            }
            char letter = 0;
            if (::read(answers, &letter, 1) != 1) {
                End();
                return {};
            }
            text += letter;
        }
        std::istringstream lines(text);
        Heard heard;
        std::getline(lines, heard.Result);
        for (std::string line; std::getline(lines, line) && !line.empty();) heard.Words.push_back(line);
        return heard;
    }
    void End() {
        ::close(orders);
        ::close(answers);
        ::waitpid(game, &ExitCode, 0);
        game = 0;
    }

    pid_t game = 0;
    int orders = -1, answers = -1;
};

}  // namespace Gushmere::Client
