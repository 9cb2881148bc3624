#include <limits>

#include "base/Format.hpp"
#include "base/Log.hpp"
#include "tests/Test.hpp"

using namespace Base;

TEST_CASE("numbers are grouped and rounded, halves to even") {
    CHECK(FormatNumber(999) == "999");
    CHECK(FormatNumber(-1000) == "-1'000");
    CHECK(FormatNumber(std::numeric_limits<int64_t>::min()) == "-9'223'372'036'854'775'808");
    CHECK(FormatNumber(16777217.) == "16'777'217");  // doesn't fit into a 32-bit float
    CHECK(FormatNumber(1234567.891, {.Decimals = 2}) == "1'234'567.89");
    CHECK(FormatNumber(1234.5, {.Decimals = 2, .Group = ".", .Point = ","}) == "1.234,50");
    CHECK(FormatNumber(0.125, {.Decimals = 2}) == "0.12");
    CHECK(FormatNumber(12.5) == "12");
    CHECK(FormatNumber(13.5) == "14");
    CHECK(FormatNumber(-0.4) == "0");
    CHECK(FormatNumber(1500.5, {.Decimals = 3, .DropsZeros = true}) == "1'500.5");
    CHECK(FormatNumber(1500, {.Decimals = 3, .DropsZeros = true}) == "1'500");
    CHECK(FormatNumber(0. / 0.) == "-");
    CHECK(Round(2.5) == 2);
    CHECK(Round(-2.5) == -2);
    CHECK(Round(-3.5) == -4);
    CHECK(Round(62.5, 0) == 62);
    CHECK(Round(1250, -2) == 1200);
}

TEST_CASE("spans count hours and more") {
    CHECK(FormatSpan(3661) == "01:01:01");
    CHECK(FormatSpan(360000) == "100:00:00");
    CHECK(FormatSpan(-5) == "00:00:00");
}

TEST_CASE("texts from servers can't control the terminal through the log") {
    std::string heard;
    Base::ConfigureLogging([&](auto, std::string_view line) { heard = line; }, Base::LogLevel::Warn);
    Base::Log("Host").Warn("{}", "\x1b[2J油\xC2\x9B\n");
    Base::ConfigureLogging({}, Base::LogLevel::Warn);
    CHECK(heard == "[Host] Warn: ?[2J油??\n");
}
