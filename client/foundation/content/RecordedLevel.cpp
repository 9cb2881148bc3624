#include "client/foundation/content/RecordedLevel.hpp"

#include <nlohmann/json.hpp>

#include "client/foundation/content/Rules.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"

namespace Gushmere::Client {

RecordedLevel RecordedLevel::Load(const std::string& name) {
    const std::string text = GetRunningApp().Resources.GetText("content/replays/" + name);
    const auto json = nlohmann::json::parse(text);
    auto data = std::make_shared<Gushmere::ReplayData>(FromJson<Gushmere::ReplayData>(text));
    data->Configuration = GetLevelRules(json.value("Rules", "classic"));
    data->GenConfig = LevelGenConfig::Classic();
    data->ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return {std::move(data), json.value("Price", 0)};
}

}  // namespace Gushmere::Client
