#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <string_view>

#include "base/Log.hpp"

namespace {

// A missing sprite, sound, text or clip is only a line in the log while the game runs; here it is a failure. A test
// that means to provoke one sets a log target of its own. Who waits for what never comes fails, too: he is ended, and
// doctest says which test it was.
class SilentFaultsFail : public doctest::IReporter {
public:
    explicit SilentFaultsFail(const doctest::ContextOptions&) {}
    void test_case_start(const doctest::TestCaseData&) override {
        constexpr unsigned MostSeconds = 3600;  // a busy machine needs ten times as long as an idle one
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

DOCTEST_REGISTER_LISTENER("silent faults", 1, SilentFaultsFail);

}  // namespace

// Temporary files lie in a folder of its own: the same test may run beside it, with another database or for somebody
// else.
int main(int count, char** words) {
    std::string folder = (std::filesystem::temp_directory_path() / "gushmere-test-XXXXXX").string();
    if (!::mkdtemp(folder.data())) {
        std::perror(folder.c_str());
        return 1;
    }
    ::setenv("TMPDIR", folder.c_str(), 1);
    const int result = doctest::Context(count, words).run();
    std::filesystem::remove_all(folder);
    return result;
}

// What others' libraries keep to the end isn't our leak. Only asked for in builds with sanitizers.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() { return "leak:libglib\nleak:libgio\nleak:libgallium\n"; }
