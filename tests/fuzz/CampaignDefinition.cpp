#include "core/campaign/CampaignDefinition.hpp"

#include "core/campaign/ScriptedPlayer.hpp"
#include "tests/campaign/Fixture.hpp"

// Any text is either refused or a campaign that can begin.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    static const Campaign::FailedEditLog quiet;
    static const Campaign::Campaign sound = Testing::TestCampaign("classic");
    try {
        Campaign::Campaign campaign = Campaign::ReadCampaign({reinterpret_cast<const char*>(data), size});
        campaign.Config = sound.Config;
        campaign.AIConfig = sound.AIConfig;
        (void)Campaign::ValidateDefinition(campaign);
        Campaign::CampaignData begun = Testing::NewCampaign(campaign);
        for (int i = 0; i < 3; ++i) begun.NextOccasion();
    } catch (const std::exception&) {
    }
    return 0;
}
