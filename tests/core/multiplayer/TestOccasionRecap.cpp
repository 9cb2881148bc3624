/*
 * Checks that an occasion recap survives both of its stored forms. One test sends a recap through
 * bytes and through JSON and compares the results as JSON text, while the other reads a version 1
 * record assembled by hand.
 */
#include "core/multiplayer/OccasionRecap.hpp"
#include "core/records/Json.hpp"
#include "tests/Test.hpp"

using namespace Gushmere;
using namespace Gushmere::Multiplayer;

namespace {

Models::OccasionRecap SomeRecap() {
    Models::OccasionRecap recap{7, 3, 10, 4500, 2, {{1, 32768, 1, {5, 6}, "offer_oil"}}, {}};
    recap.PlayerRecaps.resize(2);
    // Only the second player is filled in. The first keeps its defaults, so that both kinds of
    // entries pass through the formats.
    recap.PlayerRecaps[1] = {3, 81, 2, 1, 2, 3, 4000, {"wagon_2"}, 900, {{2, 4000, 1, 12}}, 1, 12, {1, 1}, -70, "oil"};
    return recap;
}

}  // namespace

TEST_CASE("a recap can be stored as bytes and as JSON") {
    const Models::OccasionRecap recap = SomeRecap();
    Base::BinaryWriter writer;
    Write(writer, recap);
    Base::BinaryReader reader(writer.Data());
    CHECK(ToJson(ReadOccasionRecapModel(reader)) == ToJson(recap));
    // Bytes left over would mean that the reader and the writer disagree about the layout.
    CHECK(reader.AtEnd());
    CHECK(ToJson(FromJson<Models::OccasionRecap>(ToJson(recap))) == ToJson(recap));
    CHECK(recap.GetPlayerRecapByUserID(81)->Profit == -70);
    CHECK(recap.GetPlayerRecapByUserID(82) == nullptr);
}

TEST_CASE("recaps of version 1 lack later fields") {
    Base::BinaryWriter old;
    // The version, the recap's own fields and the number of players.
    for (const int value : {1, 7, 3, 10, 4500, 1}) old.Int32(value);
    for (const int value : {3, 81, 2, 100, 200, 300}) old.Int32(value);  // the player's fields up to the land auction
    // The distinct values 900 and -70 must come back as StockBid and Profit. A reader that
    // expected one field more or less in version 1 would shift them.
    for (const int value : {0, 900, 0, 1, 12, -70}) old.Int32(value);
    old.String("oil");
    Base::BinaryReader reader(old.Data());
    const Models::OccasionRecap recap = ReadOccasionRecapModel(reader);
    CHECK(reader.AtEnd());
    CHECK(recap.PlayerRecaps[0].StockBid == 900);
    CHECK(recap.PlayerRecaps[0].Profit == -70);
    CHECK(recap.PlayerRecaps[0].WinningLandAuctionBid == 0);
}
