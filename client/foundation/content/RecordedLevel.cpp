#include "client/foundation/content/RecordedLevel.hpp"

#include <nlohmann/json.hpp>

#include "client/foundation/content/Rules.hpp"
#include "core/level/Level.hpp"
#include "core/records/Json.hpp"
#include "engine/resources/Resources.hpp"

namespace Gushmere::Client {

RecordedLevel RecordedLevel::Load(const std::string& name) {
    return Read(GetRunningApp().Resources.GetText("content/tutorialReplays/" + name));
}

RecordedLevel RecordedLevel::Read(const std::string& text) {
    const auto json = nlohmann::json::parse(text);
    auto data = std::make_shared<Gushmere::ReplayData>(FromJson<Gushmere::ReplayData>(text));
    auto rules = nlohmann::json::parse(GetRuleText("Configs/level/" + json.value("Rules", "classic")));
    rules.merge_patch(json.value("Changes", nlohmann::json::object()));
    data->Configuration = FromJson<LevelConfig>(rules.dump());
    // Reads the default values of LevelGenConfig or DeepModeLevelGenConfig and applies this level's changes.
    const auto shape = [&]<class Shapes>(std::optional<Shapes>& shapes) {
        auto changed = nlohmann::json::parse(ToJson(Shapes::Classic()));
        changed.merge_patch(json.value("Shapes", nlohmann::json::object()));
        shapes = FromJson<Shapes>(changed.dump());
    };
    data->IsDeepMode() ? shape(data->DeepModeGenConfig) : shape(data->GenConfig);
    data->ReplayVersion = Level::LATEST_REPLAY_VERSION;
    return {std::move(data), json.value("Price", 0)};
}

}  // namespace Gushmere::Client
