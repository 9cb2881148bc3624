#include "base/Utf8.hpp"
#include "tests/Test.hpp"

using namespace Base;

TEST_CASE("UTF-8 round trip; invalid sequences are reported or replaced") {
    const std::u32string all = U"a\u0080é\u07FF\u0800油\uD7FF\uE000\U00010000🛢\U0010FFFF";
    CHECK(ReadUtf8(ToUtf8(all)) == all);
    CHECK(ToLetters(ToUtf8(all)) == all);

    struct Case {
        std::string Text;
        std::u32string Shown;
    };
    for (const Case& c : {Case{"a\x80z", U"a\uFFFDz"},            // a continuation byte without a start byte
                          Case{"\xE6\xB2", U"\uFFFD"},            // an incomplete code point
                          Case{"\xE6\xB2z", U"\uFFFDz"},          // incomplete; the next letter must not be lost
                          Case{"\xC1\x81", U"\uFFFD"},            // an overlong encoding
                          Case{"\xED\xA0\x80", U"\uFFFD"},        // half of a surrogate pair
                          Case{"\xF4\x90\x80\x80z", U"\uFFFDz"},  // above the highest code point
                          Case{"\xFF\xFF", U"\uFFFD\uFFFD"}}) {
        CHECK_FALSE(ReadUtf8(c.Text));
        CHECK(ToLetters(c.Text) == c.Shown);
    }
}
