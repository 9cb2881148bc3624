/*
 * Checks the messages between games and servers: their member names, their defaults and what is
 * refused on reading. Examples in messages.json are read and written again and must come back as
 * the same text. ReadAnswer must turn down oversized, deeply nested or broken answers with a
 * JsonError, yet accept large honest ones. The last cases convert estates and offers to messages
 * and back, and test which letters names may have.
 */
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>

#include "core/multiplayer/AnswerLimits.hpp"
#include "core/multiplayer/CharacterRanges.hpp"
#include "core/multiplayer/Messages.hpp"
#include "core/multiplayer/OtherMessages.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"
#include "tests/core/multiplayer/Game.hpp"
#include "tests/folders/Folders.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

// Checks that no name in these messages changes, because other clients and servers rely on them.
TEST_CASE("all members of messages keep their names") {
    std::ifstream file(SourceFolder + "/tests/core/multiplayer/messages.json");
    // The ordered type keeps members in the order of the file; the plain one would sort them, and
    // the texts would differ.
    const auto examples = nlohmann::ordered_json::parse(file);
    std::set<std::string> tested;
    // The pointer only tells the lambda which type to test; it is null and isn't read. A renamed
    // member breaks either the strict reading or the comparison of the texts.
    const auto test = [&]<class Message>(const char* name, const Message*) {
        CAPTURE(name);
        REQUIRE(examples.contains(name));
        const std::string text = examples[name].dump();
        CHECK(ToJson(FromJsonStrictly<Message>(text)) == text);
        tested.insert(name);
    };
#define TEST_MESSAGE(Name) test(#Name, static_cast<const Models::Name*>(nullptr));
    GUSHMERE_MESSAGES(TEST_MESSAGE)
    GUSHMERE_OTHER_MESSAGES(TEST_MESSAGE)
    CHECK(tested.size() == examples.size());
}

TEST_CASE("missing members of messages have default values") {
    CHECK(
        ToJson(Models::MakePrivateRoom()) ==
        R"({"UserIDs":[],"CampaignName":"","Difficulty":-1,"StartingMoney":-1,"TurnTimerMinutes":-1,"EnableAI":true})");
    CHECK(ToJson(Models::MpCampaignSettings()) ==
          R"({"StartingMoney":null,"Difficulty":null,"TurnTimerMinutes":null})");
    // CampaignName is written only when it is set, which is why it is missing from the defaults
    // above.
    const std::string named =
        R"({"StartingMoney":null,"Difficulty":3,"TurnTimerMinutes":null,"CampaignName":"gushmere"})";
    CHECK(ToJson(FromJsonStrictly<Models::MpCampaignSettings>(named)) == named);
    CHECK(FromJson<Models::GetAmountOfGamesLeft>("{}").unbanTime().ToText() == "0001-01-01T00:00:00");
    CHECK(FromJson<Models::ActiveCampaign>(R"({"TimeStamp":"AAAAAAAAACo="})").timeStamp() == DateTime{42});
}

TEST_CASE("an answer that could fill the memory or freeze the game is refused before it is read") {
    // Builds a JSON array that repeats one entry: three times "1" gives [1,1,1].
    const auto list = [](size_t count, const std::string& entry) {
        std::string text = "[";
        for (size_t i = 0; i < count; ++i) text += (i ? "," : "") + entry;
        return text + "]";
    };
    using Friends = std::vector<Models::Friend>;
    // The quote, comma and brackets inside this name are text and must not be counted as
    // structure.
    CHECK(ReadAnswer<Friends>(list(500, R"({"Username":"a,\"b[{","UserID":3})")).size() == 500);
    // Each entry breaks the reading in another way. The comment contains a quote that could hide
    // the long list behind it from a simple scan, and the nested lists are short by themselves but
    // hold 200 * 200 = 40,000 numbers together.
    const std::string bad[]{list(100'000, "{}"),
                            list(3, R"({"Username":")" + std::string(5'000, 'a') + "\"}"),
                            list(3, R"({"Username":")" + std::string(5'000, '\\') + "\"}"),
                            std::string(50, '[') + std::string(50, ']'),
                            "[/*\"*/" + list(100'000, "{}") + "]",
                            list(200, "{\"a\":" + list(200, "1") + "}"),
                            list(3, R"({"Username":"open)")};
    for (const std::string& text : bad) {
        CAPTURE(text.substr(0, 50));
        CHECK_THROWS_AS(ReadAnswer<Friends>(text), JsonError);
    }
}

TEST_CASE("the report of a year with 400 bids is accepted, as older servers send it") {
    Models::OccasionRecap recap;
    recap.LandAuctionCourse.Value.resize(400);
    recap.PlayerRecaps.resize(4);
    // Four players with 100 offers each make the 400 bids, which appear a second time in the
    // course of the auction.
    for (Models::PlayerRecap& player : recap.PlayerRecaps) player.LandAuctionOffers.resize(100);
    CHECK(ReadAnswer<Models::OccasionRecap>(ToJson(recap)).LandAuctionCourse.Value.size() == 400);
}

TEST_CASE("a number from a server is only accepted if it is complete and fits into an int") {
    CHECK(ReadAnswer<double>("1.5\n") == 1.5);
    CHECK(ReadAnswer<double>("-2") == -2);
    // "3<html>", "1 2" and "0x10" begin with a valid number but have something left behind it;
    // -1e10 is complete but below the smallest int.
    for (const char* text : {"", "3<html>", "nan", "inf", "1e300", "-1e10", "1 2", "0x10"}) {
        CAPTURE(text);
        CHECK_THROWS_AS(ReadAnswer<double>(text), JsonError);
    }
}

TEST_CASE("levels and offers survive their messages unchanged") {
    const MpCampaign game = Testing::NewGame(1);
    auto estate = Models::LevelInputConfig::FromLevelGenInput(game.Estates[0].ToLevelGenInput(*game.Campaign));
    estate.HardRockAmount = 3;
    estate.Province.clear();
    estate.CampaignAreaIndex = 1;
    const LevelGenInput input = estate.ToLevelGenInput(*game.Campaign);
    CHECK(input.Province == game.Campaign->Areas[1].Province);
    // The conversion also fills in the empty province of the message itself, from the area with
    // index 1.
    CHECK(estate.Province == input.Province);
    CHECK(input.HardRockAmount == 3);
    CHECK(input.OilSupply == game.Estates[0].OilSupply);

    REQUIRE(!game.SaloonOffers.at(2).empty());
    for (const SaloonOffer& offer : game.SaloonOffers.at(2)) {
        // The message doesn't carry the offer's definition, so it is looked up by name in the
        // campaign and passed to ToOffer.
        const auto definition = std::ranges::find(game.Campaign->SaloonOffers, offer.DefinitionName,
                                                  &Campaign::SaloonOfferDefinition::Name);
        const SaloonOffer again =
            Models::SaloonOffer::FromOffer(offer).ToOffer(*definition, game.Campaign->GetAreaIndex(2));
        CHECK(again.Price == offer.Price);
        CHECK(again.ModifierVariations == offer.ModifierVariations);
    }
}

TEST_CASE("names consist of Latin, Cyrillic, Chinese or Japanese letters") {
    for (const char16_t* name : {u"", u"Zoë 7", u"Жук", u"油井大王", u"ひらカタ", u"\u017F"}) {
        CHECK(CharacterRanges::IsWhiteLitedString(name));
    }
    // Several of these lie just outside an accepted block: U+0530 follows Cyrillic and U+3100
    // follows Katakana. The crown takes two char16_t units, neither of which is a letter.
    for (const char16_t* name : {u"a\tb", u"\u01A1", u"\u0530", u"\u2FFF", u"\u3100", u"\uA000", u"👑"}) {
        CHECK_FALSE(CharacterRanges::IsWhiteLitedString(name));
    }
}
