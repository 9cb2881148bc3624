#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <csignal>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Chance.hpp"
#include "base/Log.hpp"
#include "tests/ReadNumber.hpp"

namespace {

// Counts the random numbers drawn by Draw, which replaces the random generator of the game and its server. Each test
// starts from 0, so that it gives the same results when it runs alone.
std::atomic<uint64_t> drawn = 0;
uint64_t Draw() {
    uint64_t number = (uint64_t{ReadSeed(1)} << 32) + ++drawn;  // the splitmix64 generator
    number *= 0x9e3779b97f4a7c15;
    number = (number ^ (number >> 30)) * 0xbf58476d1ce4e5b9;
    number = (number ^ (number >> 27)) * 0x94d049bb133111eb;
    return number ^ (number >> 31);
}

// Makes a test fail if a warning or an error is logged, such as a missing sprite, sound, text or clip, which players
// would hardly notice. A test that expects such a message sets its own log target. A test that hangs is stopped, and
// doctest prints its name.
class SilentFaultReporter : public doctest::IReporter {
public:
    explicit SilentFaultReporter(const doctest::ContextOptions&) {}
    void test_case_start(const doctest::TestCaseData&) override {
        drawn = 0;
        constexpr unsigned MostSeconds = 3600;  // generous, as a busy machine can be ten times slower than an idle one
        std::signal(SIGALRM, [](int) { std::raise(SIGTERM); });
        ::alarm(MostSeconds);
        Base::ConfigureLogging(
            [](auto level, std::string_view line) {
                std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
                if (level < Base::LogLevel::Error) return;
                constexpr std::array Loggers{"[Resources]", "[Layout]", "[Audio]",    "[Motions]",     "[ClipPlayer]",
                                             "[Figure]",    "[Fonts]",  "[Graphics]", "[Localization]"};
                if (std::ranges::any_of(Loggers, [&](std::string_view name) { return line.starts_with(name); }))
                    FAIL_CHECK(std::string(line));
            },
            Base::LogLevel::Warn);
    }
    void test_case_end(const doctest::CurrentTestCaseStats&) override {
        ::alarm(0);
        Base::ConfigureLogging({}, Base::LogLevel::Warn);
    }
    void report_query(const doctest::QueryData&) override {}
    void test_run_start() override {}
    void test_run_end(const doctest::TestRunStats&) override {}
    void test_case_reenter(const doctest::TestCaseData&) override {}
    void test_case_exception(const doctest::TestCaseException&) override {}
    void subcase_start(const doctest::SubcaseSignature&) override {}
    void subcase_end() override {}
    void log_assert(const doctest::AssertData&) override {}
    void log_message(const doctest::MessageData&) override {}
    void test_case_skipped(const doctest::TestCaseData&) override {}
};

DOCTEST_REGISTER_LISTENER("silent faults", 1, SilentFaultReporter);

}  // namespace

// Each test program has its own folder for temporary files, because the same program may run several times at once.
int main(int count, char** words) {
    std::string folder = (std::filesystem::temp_directory_path() / "gushmere-test-XXXXXX").string();
    if (!::mkdtemp(folder.data())) {
        std::perror(folder.c_str());
        return 1;
    }
    ::setenv("TMPDIR", folder.c_str(), 1);
    Base::SetRandomSource(Draw);
    const int result = doctest::Context(count, words).run();
    if (result != 0) std::fprintf(stderr, "To repeat this run: GUSHMERE_SEED=%u\n", ReadNumber("GUSHMERE_SEED", 0));
    std::filesystem::remove_all(folder);
    return result;
}

// Tells the leak sanitizer to ignore libraries that keep memory until the program ends. Only called in builds with
// sanitizers.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libglib\nleak:libgio\nleak:libgallium\n"; }
