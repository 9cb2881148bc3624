/*
 * Damages the bytes of a valid save, then reads, rewrites and continues the campaign. Binding the
 * definition must come after reading, because the bytes are read without it. A std::exception at
 * any step counts as a rejection.
 */
#include "core/campaign/CampaignRecords.hpp"
#include "core/campaign/ScriptedCampaign.hpp"
#include "tests/core/campaign/Fixture.hpp"
#include "tests/fuzz/Damage.hpp"

// Any data must either be rejected or result in a campaign that can continue.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    static const auto definition = std::make_shared<const Campaign::Campaign>(Testing::TestCampaign("underground"));
    static const Campaign::FailedEditLog quiet;
    static const Base::Bytes sound = [] {
        Campaign::CampaignData campaign = Testing::NewCampaign(*definition);
        // Moves past the start, so that the save holds a campaign under way.
        for (int i = 0; i < 3; ++i) campaign.NextOccasion();
        Base::BinaryWriter writer;
        Campaign::Write(writer, campaign);
        return writer.Take();
    }();
    const Base::Bytes bytes = Testing::Damage(sound, data, size);
    try {
        Base::BinaryReader reader(bytes);
        Campaign::CampaignData campaign = Campaign::ReadCampaignData(reader);
        // Writes whatever the reader accepted, before a definition is bound; the output is
        // dropped.
        Base::BinaryWriter writer;
        Campaign::Write(writer, campaign);
        // Damage can change the ID, so it is reset to match the definition bound next.
        campaign.ID = definition->Name;
        Campaign::BindDefinition(campaign, definition);
        for (int i = 0; i < 3; ++i) campaign.NextOccasion();
    } catch (const std::exception&) {
    }
    return 0;
}
