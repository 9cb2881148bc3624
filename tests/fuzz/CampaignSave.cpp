#include "core/campaign/CampaignRecords.hpp"
#include "core/campaign/ScriptedPlayer.hpp"
#include "tests/campaign/Fixture.hpp"

// Any bytes are either refused or a campaign that can go on.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    static const auto definition = std::make_shared<const Campaign::Campaign>(Testing::TestCampaign("underground"));
    static const Campaign::FailedEditLog quiet;
    try {
        Base::BinaryReader reader({data, size});
        Campaign::CampaignData campaign = Campaign::ReadCampaignData(reader);
        Base::BinaryWriter writer;
        Campaign::Write(writer, campaign);
        campaign.ID = definition->Name;
        Campaign::BindDefinition(campaign, definition);
        for (int i = 0; i < 3; ++i) campaign.NextOccasion();
    } catch (const std::exception&) {
    }
    return 0;
}
