#include "client/devtools/FieldTexts.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;
using namespace Gushmere::Client;

TEST_CASE("A typed number is only accepted if it is complete and in range") {
    Fix32 small(7);
    for (const char* text : {"", "1,5", "12x", "40000", "-40000", "nan", "inf", "0x10"}) {
        CAPTURE(text);
        CHECK_FALSE(ReadFieldText(text, small));
        CHECK(small == 7);
    }
    CHECK(ReadFieldText(" -1.5 ", small));
    CHECK(ToFieldText(small) == "-1.5");
    CHECK(ToFieldText(Fix32(0.02)) == "0.02");  // shows 0.02 although the stored value is slightly smaller
    Fix64 large;
    CHECK(ReadFieldText("40000.25", large));
    CHECK(ToFieldText(large) == "40000.25");
    int32_t whole = 3;
    CHECK_FALSE(ReadFieldText("2.5", whole));
    CHECK_FALSE(ReadFieldText("3000000000", whole));
    CHECK(ReadFieldText("-12", whole));
    uint64_t seed = 0;
    CHECK_FALSE(ReadFieldText("-1", seed));
    CHECK(ReadFieldText("18446744073709551615", seed));
}
