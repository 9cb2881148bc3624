#include "base/Binary.hpp"
#include "tests/Test.hpp"

using namespace Base;

TEST_CASE("values survive writing and reading") {
    BinaryWriter writer;
    writer.Int32(-5);
    writer.UInt16(0xBEEF);
    writer.Int64(-(1LL << 40));
    writer.Float(1.5f);
    writer.Bool(true);
    writer.String(std::string(300, 'x') + "\xE7\x9F\xB3");
    BinaryReader reader(writer.Data());
    CHECK(reader.Int32() == -5);
    CHECK(reader.UInt16() == 0xBEEF);
    CHECK(reader.Int64() == -(1LL << 40));
    CHECK(reader.Float() == 1.5f);
    CHECK(reader.Bool());
    CHECK(reader.String() == std::string(300, 'x') + "\xE7\x9F\xB3");
    CHECK(reader.AtEnd());
    CHECK_THROWS_AS(reader.Byte(), BinaryError);
}

TEST_CASE("counts and lengths are checked against the data left") {
    BinaryWriter writer;
    writer.Int32(1'000'000'000);
    writer.Int32(-1);
    BinaryReader reader(writer.Data());
    CHECK_THROWS_AS(reader.Count(4), BinaryError);
    CHECK_THROWS_AS(reader.Count(4), BinaryError);
    const Bytes endless{0xFF, 0xFF, 0xFF, 0xFF, 0x0F, 'a'};
    CHECK_THROWS_AS(BinaryReader(endless).String(), BinaryError);
}

TEST_CASE("gzip and Base64 round trips") {
    for (const size_t size : {0, 1, 2, 3, 100'000}) {
        Bytes bytes(size);
        for (size_t i = 0; i < size; ++i) bytes[i] = static_cast<uint8_t>(i * i >> 3);
        CHECK(FromBase64(ToBase64(bytes)) == bytes);
        CHECK(GzipDecompress(GzipCompress(bytes)) == bytes);
    }
    CHECK(ToBase64(Bytes{'M', 'a'}) == "TWE=");
    for (const char* bad : {"TWE", "T=E=", "TW!=", "TWE=TWE=", "TWF=", "TR=="})
        CHECK_THROWS_AS(FromBase64(bad), BinaryError);
}

TEST_CASE("gzip bombs and damaged streams are refused") {
    const Bytes bomb = GzipCompress(Bytes(20'000'000));
    CHECK_THROWS_AS(GzipDecompress(bomb), BinaryError);
    Bytes cut = GzipCompress(Bytes(1000, 7));
    cut.resize(cut.size() / 2);
    CHECK_THROWS_AS(GzipDecompress(cut), BinaryError);
}
