/*
 * Checks that saved files keep their content when they are written and read again. SomeSaves
 * builds one large sample, and the entry point passes either the whole of it, one of its parts, a
 * submission or a session to ReadDamaged. That function accepts a refusal of the damaged bytes,
 * but not a refusal or a change of what the program itself has written.
 */
#include <cstdlib>

#include "client/saves/SaveRecords.hpp"
#include "core/level/BinaryRecords.hpp"
#include "tests/fuzz/Damage.hpp"

namespace {

using namespace Gushmere;
using namespace Gushmere::Client;

// Everything that can be read must be writable and have the same content when read again.
template <class T>
void ReadDamaged(const T& sound, const uint8_t* data, size_t size) {
    const Base::Bytes damaged = Testing::Damage(BytesOf(sound), data, size);
    Base::Bytes bytes;
    try {
        Base::BinaryReader reader(damaged);
        bytes = BytesOf(ReadSave<T>(reader));
    } catch (const Base::BinaryError&) {
        return;
    } catch (const std::bad_optional_access&) {  // a level from an old version that lacks some fields
        return;
    }
    // This reading is outside the try block on purpose: an exception here means that the program
    // can't read its own output, and must end the run. The comparison uses the first rewritten
    // bytes, not the damaged ones, because different input may be read as the same content.
    Base::BinaryReader again(bytes);
    if (BytesOf(ReadSave<T>(again)) != bytes) std::abort();
}

LevelProgressData SomeLevel(bool isDeep) {
    LevelProgressData level;
    level.Commands = {{5, CommandIDs::BUYRIG, -1, {Fix32(2)}}, {9, CommandIDs::CHEATMONEY, 1, {}}};
    level.SingleGameLevelInput = LevelGenInput::SampleInput(7);
    level.TenantLevelInput = TenantLevelInput{3};
    level.IsDeepMode = isDeep;
    if (isDeep) level.DeepModeLevelGenInput = DeepModeLevelGenInput{.Seed = 9, .Province = "deepmode"};
    return level;
}

// Puts at least one entry into the lists and optional parts that the entry point accesses by index
// or dereferences. Whoever removes one here must also change the cases below.
CloudSaveData SomeSaves() {
    CloudSaveData cloud;
    cloud.Progress.MpGameResults = {{4, {{1, 2}, {3, 1}}}};
    cloud.Progress.DisplayedWarnings = {"mp"};
    cloud.SingleGameSaves = {{SingleGameSaveType::SingleGame, {}, SomeLevel(false)}};
    CampaignSave& campaign = cloud.CampaignSaves.emplace_back();
    campaign.MultiplayerData->OccasionRecaps.emplace_back();
    campaign.LastLevelStats.emplace(LevelConfig{}, 2);
    campaign.LevelProgressData = SomeLevel(true);
    cloud.DrillfestSaveData.emplace().RecordSeedScore(5, 100);
    cloud.DrillfestSaveData->CampaignChallengeScores = {{"vantrel", DrillfestCampaignValues{2, 3}, 50}};
    return cloud;
}

}  // namespace

// Tests all kinds of saved files. The first byte chooses one.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const CloudSaveData saves = SomeSaves();
    static const ChallengeSubmission submission{.ChallengeID = 3, .ReplayCommands = SomeLevel(false).Commands};
    static const LoginSession session{.Token = "t", .Username = "ada", .KeptStrings = {"a"}};
    if (size == 0) return 0;
    // For example, 250 % 7 is 5, which selects the session.
    const int kind = data[0] % 7;
    ++data, --size;
    switch (kind) {
        case 0:
            ReadDamaged(saves.Progress, data, size);
            break;
        case 1:
            ReadDamaged(saves.CampaignSaves[0], data, size);
            break;
        case 2:
            ReadDamaged(saves.SingleGameSaves[0], data, size);
            break;
        case 3:
            ReadDamaged(submission, data, size);
            break;
        case 4:
            ReadDamaged(*saves.DrillfestSaveData, data, size);
            break;
        case 5:
            ReadDamaged(session, data, size);
            break;
        case 6:
            ReadDamaged(saves, data, size);
            break;
    }
    return 0;
}
