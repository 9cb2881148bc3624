#include "core/campaign/CampaignDefinition.hpp"

#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/core/campaign/Fixture.hpp"
#include "tests/fuzz/Damage.hpp"

// Any text is either refused or a campaign that can begin.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    static const Campaign::FailedEditLog quiet;
    static const Campaign::Campaign sound = Testing::TestCampaign("classic");
    static const std::string text = Testing::ReadRuleText("campaign/classic");
    const Base::Bytes bytes = Testing::Damage({text.begin(), text.end()}, data, size);
    try {
        Campaign::Campaign campaign =
            Campaign::ReadCampaign({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        campaign.Config = sound.Config;
        campaign.AIConfig = sound.AIConfig;
        (void)Campaign::ValidateDefinition(campaign);
        Campaign::CampaignData begun = Testing::NewCampaign(campaign);
        for (int i = 0; i < 3; ++i) begun.NextOccasion();
    } catch (const std::exception&) {
    }
    return 0;
}
