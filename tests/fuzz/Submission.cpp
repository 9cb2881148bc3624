/*
 * Submits the input to a fresh copy of the same game, and compares the reported success with the
 * recorded profits and the stored text.
 */
#include <cstdlib>

#include "base/Binary.hpp"
#include "base/Log.hpp"
#include "tests/core/multiplayer/Game.hpp"

// Submits the data as a level's list of commands. The campaign must either record the level or remain unchanged.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    using namespace Gushmere;
    using namespace Gushmere::Multiplayer;
    constexpr int PlayerID = 11;
    static const MpCampaign start = [] {
        MpCampaign game = Testing::NewGame(1);
        Base::ConfigureLogging([](auto, std::string_view) {}, Base::LogLevel::Off);
        return game;
    }();
    static const std::string before = start.ToStoredText();
    Models::SubmitGameModel submission;
    submission.ReplayVersion = Level::LATEST_REPLAY_VERSION;
    // The data is packed as the server expects it. Otherwise nearly all input would fail at the
    // decoding and never reach the commands.
    submission.ReplayCommandsBase64 = Base::ToBase64(Base::GzipCompress({data, size}));
    MpCampaign game = start;
    const bool booked = game.SubmitLevel(PlayerID, submission, "").Succeeded;
    if (booked != game.FindPlayer(PlayerID)->LevelProfits.contains(1)) std::abort();
    if (!booked && game.ToStoredText() != before) std::abort();
    return 0;
}
