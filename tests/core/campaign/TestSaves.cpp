/*
 * Writes filled campaigns to bytes, reads them back and checks what survives, then checks what
 * reading and binding refuse. Busy makes the sample data, and Save and Load carry it through a
 * BinaryWriter and a BinaryReader. Reading and binding are separate steps: damaged bytes end in a
 * BinaryError in Load, while BindDefinition compares decoded data with a definition and throws
 * std::invalid_argument if they don't match.
 */
#include "core/campaign/CampaignRecords.hpp"
#include "tests/Test.hpp"
#include "tests/core/campaign/Fixture.hpp"

using namespace Gushmere;
using namespace Gushmere::Campaign;

namespace {

Base::Bytes Save(const CampaignData& data) {
    Base::BinaryWriter writer;
    Write(writer, data);
    return writer.Take();
}

CampaignData Load(const Base::Bytes& bytes) {
    Base::BinaryReader reader(bytes);
    return ReadCampaignData(reader);
}

CampaignData Busy() {
    // Fills optional values and lists, so that a round trip also covers their contents. The tests
    // below rely on some of the numbers, such as the profit of -5 and the 5 stocks.
    CampaignData data = Testing::NewCampaign("underground");
    data.Occasion = 3;
    data.NextOccasion();
    data.ActivePlayer().Artifacts = {{"artifact_1", 2}};
    data.ActivePlayer().OwnedUpgrades = {"pipe_2"};
    data.TotalCampaignStats.emplace().Debt = Fix64(7);
    data.Estates[3].Profit = -5;
    data.TimesBoughtDynamite = 2;
    data.DiceSeed = 99;
    data.TenantWonDepthStocksEvents = {{1, {40, 5}}};
    data.EndGameEvents = {{0, EndGameEventType::PlayerWon, 2}};
    return data;
}

}  // namespace

TEST_CASE("a campaign's binary format is stable") {
    const CampaignData data = Busy();
    const Base::Bytes bytes = Save(data);
    const CampaignData loaded = Load(bytes);
    // Writing the loaded data again compares all that Write puts out, also fields that the checks
    // below don't name.
    CHECK(Save(loaded) == bytes);
    CHECK(loaded.Estates[3].Profit == -5);
    // An estate without a profit must stay empty and not become 0.
    CHECK_FALSE(loaded.Estates[4].Profit.has_value());
    CHECK(loaded.Tenants[1].AIUpgradeProfileIndex == data.Tenants[1].AIUpgradeProfileIndex);
    CHECK(loaded.TenantWonDepthStocksEvents[0].Checkpoint.Stocks == 5);
    REQUIRE(loaded.EndGameEvents.size() == 1);
    CHECK(loaded.EndGameEvents[0].Type == EndGameEventType::PlayerWon);
}

TEST_CASE("a save of version 1 can be read") {
    Base::BinaryWriter old;
    // The version comes first. The values after it stand in the order in which the reader takes
    // them, so leaving one out shifts all the later ones.
    old.Int32(1);
    old.String("classic");
    old.Int32(1);  // the number of tenants
    old.String("birch");
    for (const int value : {500, 0, 1}) old.Int32(value);  // money, bankruptcies, diamonds
    old.Bool(false);
    for (const int value : {-1, 6}) old.Int32(value);  // the current and the earlier estate
    old.Float(12.5f);
    old.Int32(30);  // the tenant's shares
    old.Bool(false);
    for (const int value : {2, 0, 0, 0}) old.Int32(value);  // loans; no upgrades, artefacts or deals
    for (int i = 0; i < 4; ++i) old.Int32(0);               // the campaign has no estates, shares or offers
    old.Int32(0);                                           // no artefact offers; the next value is the diamond's price
    old.UInt64(11);
    old.UInt64(12);
    old.Int32(5);
    old.Bool(true);
    old.Bool(false);
    old.Bool(false);
    for (const int value : {1, -1}) old.Int32(value);
    old.Bool(false);
    const CampaignData loaded = Load(old.Data());
    CHECK(loaded.ActivePlayer().Money() == 500);
    CHECK(loaded.ActivePlayer().LastEstateID == 6);
    CHECK(loaded.ActivePlayer().LoanUnits == 2);
    // The values written for the tenant contain no profile index, so the reader has to supply the
    // -1.
    CHECK(loaded.ActivePlayer().AIUpgradeProfileIndex == -1);
    CHECK(loaded.Occasion == 5);
    CHECK(loaded.DiceSeed == 12);
    CHECK(loaded.EndgameStocks == -1);
    CHECK(loaded.BankruptOccasions == 1);
}

TEST_CASE("damaged saves are refused") {
    const Base::Bytes bytes = Save(Busy());
    // Cuts the save to 0, 7, 14 and so on bytes, always less than the whole. Each piece must end
    // in an exception and not in half a campaign.
    for (size_t length = 0; length < bytes.size(); length += 7) {
        CHECK_THROWS_AS(Load(Base::Bytes(bytes.begin(), bytes.begin() + static_cast<std::ptrdiff_t>(length))),
                        Base::BinaryError);
    }
    Base::Bytes future = bytes;
    // The version's lowest byte comes first, so changing this one byte turns it into 6.
    future[0] = 6;
    CHECK_THROWS_WITH(Load(future), "Expecting CampaignData savefile version 1-5, but got 6.");
}

TEST_CASE("a save is only combined with a matching definition") {
    const CampaignPtr definition = Busy().Campaign;
    const std::pair<const char*, void (*)(CampaignData&)> damages[] = {
        {"name", [](CampaignData& d) { d.ID = "elsewhere"; }},
        {"estate", [](CampaignData& d) { d.Tenants[2].CurrentEstateID = 5000; }},
        {"taste", [](CampaignData& d) { d.Tenants[2].AIUpgradeProfileIndex = 7; }},
        {"saloon offer", [](CampaignData& d) { d.SaloonOffers.at(0).Group = 9; }},
        {"reward", [](CampaignData& d) { d.TenantWonDepthStocksEvents[0].Tenant = 4; }},
        {"tenants", [](CampaignData& d) { d.Tenants.clear(); }},
    };
    CampaignData sound = Busy();
    // The undamaged data must bind, or the exceptions below would prove nothing about the damages.
    CHECK_NOTHROW(BindDefinition(sound, definition));
    for (const auto& damage : damages) {
        CAPTURE(damage.first);
        // Fresh data for each damage keeps an earlier one from causing the exception.
        CampaignData data = Busy();
        damage.second(data);
        CHECK_THROWS_AS(BindDefinition(data, definition), std::invalid_argument);
    }
}
