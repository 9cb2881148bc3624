#include <fmt/format.h>

#include <functional>
#include <string>

#include "base/Log.hpp"
#include "core/level/BinaryRecords.hpp"
#include "core/level/ConfigModifiers.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/level/Fixture.hpp"

using namespace Gushmere;
using Base::BinaryError;
using Base::BinaryReader;
using Base::BinaryWriter;

TEST_CASE("a rule record can be written and read; missing fields keep their values, and unknown ones are ignored") {
    LevelConfig rules = Testing::ClassicRules();
    rules.DepthTarget = Fix64::FromRaw(0x123456789ABCDEF);
    const std::string text = ToJson(rules);
    CHECK(ToJson(FromJson<LevelConfig>(text)) == text);
    CHECK(FromJsonStrictly<LevelConfig>(text).DepthTarget == rules.DepthTarget);

    const auto sparse = FromJson<LevelConfig>(R"({"LastMonth": 4, "NoSuchRule": 1, "SiloPrice": null})");
    CHECK(sparse.LastMonth == 4);
    CHECK(sparse.CompanyMinPrices.Count() == 2);
    CHECK(sparse.MoleSpeedMultiplier == 1);
    CHECK_FALSE(sparse.SiloPrice.Present());
}

TEST_CASE("a strict reader reports all unknown and missing keys") {
    std::string problems;
    try {
        FromJsonStrictly<std::vector<SerializableModifier>>(
            R"([{"Type": "additive", "Name": "RigPrice", "Value": {"m_rawValue": 1}, "Teir": 2}])");
    } catch (const JsonError& error) {
        problems = error.what();
    }
    CHECK(problems.find("missing: 0.Tier") != std::string::npos);
    CHECK(problems.find("unknown: 0.Teir") != std::string::npos);
}

TEST_CASE("values of a wrong type are refused, not converted") {
    for (const char* text :
         {R"({"LastMonth": "x"})", R"({"LastMonth": 2.5})", R"({"LastMonth": 3000000000})", R"({"Calendar": 3})",
          R"({"IsDeepMode": 1})", R"({"RigPrice": {"m_rawValue": 3000000000}})", R"([])", R"({"RigPrice")"}) {
        CAPTURE(text);
        CHECK_THROWS_AS(FromJson<LevelConfig>(text), JsonError);
    }
}

TEST_CASE("named modifiers change a rule record") {
    struct Case {
        SerializableModifier Edit;
        std::function<bool(const LevelConfig&)> Holds;
        bool Logged = false;
    };
    const Fix32 half = Fix32::Half();
    const Case cases[] = {
        {{"replacement", "RigPrice", Fix32(7), 0}, [](auto& c) { return c.RigPrice == 7; }},
        {{"additive", "RigPrice", half, 0}, [](auto& c) { return c.RigPrice == Fix32(100.5); }},
        {{"multiplier", "RigPrice", half, 0}, [](auto& c) { return c.RigPrice == 50; }},
        {{"multiplier", "StartingDiamonds", Fix32(1.5), 0}, [](auto& c) { return c.StartingDiamonds == 4; }},
        {{"additive", "StartingDiamonds", -half, 0}, [](auto& c) { return c.StartingDiamonds == 2; }},
        {{"settier", "SiloPrice", Fix32(9), 3},
         [](auto& c) {
             return c.SiloPrice == Tiers<Fix32>{Fix32(1), Fix32(2), Fix32(0), Fix32(9)};
         }},
        {{"replacement", "StartingDiamonds", Fix32(9), 0}, [](auto& c) { return c.StartingDiamonds == 3; }, true},
        {{"additive", "SiloPrice", Fix32(9), 0}, [](auto& c) { return c.SiloPrice.Count() == 2; }, true},
        {{"additive", "DepthTarget", Fix32(9), 0}, [](auto& c) { return c.DepthTarget == 0; }, true},
        {{"settier", "WagonTransfer", Fix32(9), 0}, [](auto& c) { return !c.WagonTransfer.Present(); }, true},
        {{"settier", "SiloPrice", Fix32(9), -1}, [](auto& c) { return c.SiloPrice.Count() == 2; }, true},
        {{"settier", "SiloPrice", Fix32(9), 2'000'000'000}, [](auto& c) { return c.SiloPrice.Count() == 2; }, true},
        {{"multiplier", "rigprice", Fix32(9), 0}, [](auto& c) { return c.RigPrice == 100; }, true},
    };
    std::vector<std::string> lines;
    Base::ConfigureLogging([&](auto, std::string_view line) { lines.emplace_back(line); });
    for (const Case& test : cases) {
        CAPTURE(test.Edit.Type);
        CAPTURE(test.Edit.Name);
        lines.clear();
        LevelConfig config;
        config.RigPrice = Fix32(100);
        config.StartingDiamonds = 3;
        config.SiloPrice = {Fix32(1), Fix32(2)};
        test.Edit.Deserialize()->Apply(config);
        CHECK(test.Holds(config));
        CHECK(lines.size() == (test.Logged ? 1 : 0));
        if (test.Logged) CHECK(lines[0].find("Could not apply modifier " + test.Edit.Name) != std::string::npos);
    }
    Base::ConfigureLogging([](auto, std::string_view) {});
    CHECK_THROWS_WITH((SerializableModifier{"Additive", "RigPrice", Fix32(1), 0}.Deserialize()),
                      "Modifier.Type(Additive) did not match anything. Modifier name: 'RigPrice'");
}

TEST_CASE("a command is stored in 15 bytes") {
    BinaryWriter writer;
    Write(writer, LevelCommand{5, CommandIDs::BUYRIG, -1, {Fix32(2.5)}});
    CHECK(writer.Data() == Base::Bytes{5, 0, 0, 0, 100, 0, 0xFF, 0xFF, 0xFF, 0xFF, 1, 0, 0x80, 2, 0});
    BinaryReader reader(writer.Data());
    CHECK(ReadLevelCommand(reader) == LevelCommand{5, CommandIDs::BUYRIG, -1, {Fix32(2.5)}});
}

TEST_CASE("a command list is stored as text, and additional data is refused") {
    const std::vector<LevelCommand>& commands = Testing::Recordings("classic").front().ReplayData.Commands;
    CHECK(LevelCommandListFromBase64(ToBase64(commands)) == commands);
    CHECK(LevelCommandListFromBase64(ToBase64({})).empty());

    const auto packed = [](const Base::Bytes& bytes) { return Base::ToBase64(Base::GzipCompress(bytes)); };
    CHECK_THROWS_WITH(LevelCommandListFromBase64(packed({0, 0, 0, 0, 1})),
                      "Did not reach end of stream after reading cloudsave.");
    CHECK_THROWS_AS(LevelCommandListFromBase64(packed({0xFF, 0xFF, 0xFF, 0x7F})), BinaryError);
    CHECK_THROWS_AS(LevelCommandListFromBase64("AAAA"), BinaryError);
}

TEST_CASE("dictionaries keep their entries; keys without values are refused") {
    const std::map<std::string, int32_t> finds{{"urn", 3}, {"vase", -1}};
    BinaryWriter writer;
    Write(writer, finds);
    Write(writer, std::map<int32_t, std::string>{});
    BinaryReader reader(writer.Data());
    CHECK(ReadStringInt32Dictionary(reader) == finds);
    CHECK(reader.Left() == 4);
    CHECK(ReadInt32StringDictionary(reader).empty());

    for (const std::vector<std::string>& keys : {std::vector<std::string>{"urn"}, {"urn", "urn"}}) {
        BinaryWriter damaged;
        damaged.Int32(2);
        Write(damaged, keys);
        Write(damaged, std::vector<int32_t>{3, 4});
        BinaryReader damagedReader(damaged.Data());
        CHECK_THROWS_AS(ReadStringInt32Dictionary(damagedReader), BinaryError);
    }
}

TEST_CASE("statistics are stored, and older versions can be read") {
    LevelStats stats(Testing::ClassicRules(), 3);
    stats.WaterDepletedBonus = Fix64(5);
    stats.OilSoldToCompany = {Fix64(7), Fix64(8)};
    stats.PetrolSoldToCompany = {Fix64(9), Fix64(10)};
    stats.FoundArtifact = "urn";
    stats.FogUncoverFraction = Fix32(1);
    BinaryWriter writer;
    Write(writer, stats);
    BinaryReader reader(writer.Data());
    CHECK(ToJson(ReadLevelStats(reader)) == ToJson(stats));
    CHECK(reader.AtEnd());

    // Writes a record of version 1, which had no water bonus, refineries or petrol.
    BinaryWriter old;
    old.Int32(1);
    old.Int32(2);
    old.Bool(true);
    for (int i = 0; i < 10; ++i) old.Int64(i);  // ten amounts, from the debt to the bonus for selling all oil
    for (int i = 0; i < 4; ++i) old.Int32(0);   // four empty lists of amounts spent on upgrades and pipes
    for (int i = 0; i < 9; ++i) old.Int64(0);   // nine amounts spent on buildings, tools and wagons
    for (int i = 0; i < 9; ++i) old.Int32(0);   // nine empty lists of daily values
    Write(old, std::vector<Fix64>{Fix64(1)});   // earnings from oil
    Write(old, std::vector<Fix64>{Fix64(2)});   // oil sold
    old.Int32(0);
    old.String("urn");
    old.Bool(true);
    old.Int64(0);
    old.Int32(0);
    old.Int64(0);
    old.Int32(77);
    BinaryReader oldReader(old.Data());
    const LevelStats read = ReadLevelStats(oldReader);
    CHECK(oldReader.AtEnd());
    CHECK(read.OilSold() == 2);
    CHECK(read.PetrolSoldToCompany.empty());
    CHECK(read.WaterDepletedBonus == 0);
    CHECK(read.FogUncoverFraction.m_rawValue == 77);

    const int newest = BinaryReader(writer.Data()).Int32();
    for (const int version : {0, newest + 1}) {
        BinaryWriter wrong;
        wrong.Int32(version);
        BinaryReader wrongReader(wrong.Data());
        CHECK_THROWS_WITH(ReadLevelStats(wrongReader), fmt::format("Expecting LevelStats savefile version 1-{}, but "
                                                                   "got {}.",
                                                                   newest, version)
                                                           .c_str());
    }
}

TEST_CASE("a generation input in an old recording has no water or hard rock") {
    LevelGenInput input = LevelGenInput::SampleInput(5);
    input.HardRockAmount = 3;
    BinaryWriter writer;
    Write(writer, input);
    BinaryReader now(writer.Data());
    CHECK(ToJson(ReadLevelGenInput(now, 4)) == ToJson(input));

    BinaryWriter old;
    old.UInt64(5);
    old.Bool(false);
    for (const int number : {2000, 1000, 1000, 6, 2}) old.Int32(number);
    old.Bool(true);
    old.Bool(false);
    old.String("forest");
    BinaryReader reader(old.Data());
    const LevelGenInput read = ReadLevelGenInput(reader, 3);
    CHECK(reader.AtEnd());
    CHECK(read.RockAmount == 6);
    CHECK(read.WaterSupply == 0);
    CHECK(read.HasDiamond);
}

TEST_CASE("a server's time stamp is read as big-endian") {
    CHECK(MySQLTimeStampToDateTime(Base::Bytes{0, 0, 0, 0, 0, 0, 0, 1}).Ticks == 1);
    CHECK_THROWS_AS(MySQLTimeStampToDateTime(Base::Bytes{1, 2, 3}), BinaryError);
    CHECK_THROWS_AS(MySQLTimeStampToDateTime(Base::Bytes{0x7F, 0, 0, 0, 0, 0, 0, 0}), BinaryError);
}
