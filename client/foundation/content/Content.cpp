#include "client/foundation/content/Content.hpp"

#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

void Contents::Read(std::string_view path, const Filler& fill) {
    Engine::App& app = GetRunningApp();
    const std::string file = "content/" + std::string(path);
    auto json = nlohmann::json::parse(app.Resources.GetText(file));
    json.erase("comment");
    Engine::LayoutProblems problems(file);
    Engine::FieldReader::Context context{app, problems, {}};
    fill(json, context, app.GetOverlay().GetRoot());
    for (const std::string& problem : problems.List) Base::Log("Content").Error("{}", problem);
}

}  // namespace Gushmere::Client
