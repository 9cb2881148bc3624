/*
 * Damages the text of a working campaign with the fuzzer's input, then parses, validates and
 * begins the result. A std::exception counts as a rejection, so only a crash or another kind of
 * exception ends the run.
 */
#include "core/campaign/CampaignDefinition.hpp"

#include "base/Files.hpp"
#include "core/campaign/ConfigEdits.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "core/level/Level.hpp"
#include "core/level/PlayableRules.hpp"
#include "core/records/Json.hpp"
#include "tests/core/campaign/Fixture.hpp"
#include "tests/core/campaign/ValidateDefinition.hpp"
#include "tests/folders/Folders.hpp"
#include "tests/fuzz/Damage.hpp"

// Any text must either be rejected or result in a campaign that can begin.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    // The statics are built on the first input and reused, so later inputs damage a fresh copy of
    // the same text.
    static const Campaign::FailedEditLog quiet;
    static const Campaign::Campaign sound = Testing::TestCampaign("classic");
    static const auto rules =
        FromJson<LevelConfig>(Base::ReadText(SourceFolder + "/data/rules/Configs/level/classic.json"));
    static const std::string text = Testing::ReadRuleText("campaign/classic");
    const Base::Bytes bytes = Testing::Damage({text.begin(), text.end()}, data, size);
    try {
        Campaign::Campaign campaign =
            Campaign::ReadCampaign({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
        // Level rules and AI settings come from sound data, not from the damaged text.
        campaign.Config = rules;
        campaign.AIConfig = sound.AIConfig;
        (void)Campaign::ValidateDefinition(campaign);
        Campaign::CampaignData begun = Testing::NewCampaign(campaign);
        for (int i = 0; i < 3; ++i) begun.NextOccasion();
        // The edits of all upgrades add up on one config, so TryRules gets their combined result.
        for (const auto& upgrade : campaign.Upgrades)
            Campaign::ApplyEdits(campaign.Config, upgrade.LevelConfigModifiers);
        TryRules(campaign.Config);
    } catch (const std::exception&) {
    }
    return 0;
}
