#include "client/app/saves/SavefileHelper.hpp"

#include <stdexcept>

#include "base/Log.hpp"
#include "client/app/saves/SaveFile.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/Level.hpp"

namespace Gushmere::Client::SavefileHelper {

std::filesystem::path GetUserDirectory() {
    const Engine::App& app = GetRunningApp();
    return app.Options.UserFolder / "userdata" / std::to_string(app.Preferences.GetInt("last_user_id"));
}

std::filesystem::path GetFileSingleGameSavePath(SingleGameSaveType type) {
    const std::filesystem::path folder = GetUserDirectory() / "LevelProgress";
    switch (type) {
        case SingleGameSaveType::SingleGame:
            return folder / "singleGameProgress.bin";
        case SingleGameSaveType::WeeklyChallenge:
            return folder / "challengeProgress.bin";
        case SingleGameSaveType::DrillfestChallenge:
            return folder / "singleGameDrillfestProgress.bin";
        case SingleGameSaveType::MultiplayerSingleGame:
            break;
    }
    throw std::out_of_range("type");
}

bool SaveSingleGameSave(SingleGameSave save) {
    save.Timestamp = DateTime::Now();
    Base::BinaryWriter writer;
    Write(writer, save);
    return SaveFile::Write(GetFileSingleGameSavePath(save.Type), writer.Take());
}

std::optional<SingleGameSave> LoadSingleGameSave(SingleGameSaveType type) {
    static const auto log = Base::GetLog("SavefileHelper");
    try {
        auto save = SaveFile::Load<SingleGameSave>(GetFileSingleGameSavePath(type), ReadSingleGameSave);
        if (!save || !save->LevelProgressData) return std::nullopt;
        if (save->LevelProgressData->ReplayVersion == Level::LATEST_REPLAY_VERSION) return save;
        log->warn("Found a save but savefile version {} does not match client replay version {}",
                  save->LevelProgressData->ReplayVersion, Level::LATEST_REPLAY_VERSION);
    } catch (const SaveFile::NewerVersion& error) {
        log->warn("{}", error.what());
    }
    return std::nullopt;
}

void DeleteSingleGameSave(SingleGameSaveType type) { SaveFile::Delete(GetFileSingleGameSavePath(type)); }

}  // namespace Gushmere::Client::SavefileHelper
