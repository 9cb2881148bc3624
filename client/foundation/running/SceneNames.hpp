#pragma once

namespace Gushmere::Client {

// Scenes are named after their layouts.
struct SceneNames {
    static constexpr const char *LevelSceneName = "level", *TownSceneName = "town", *MenuSceneName = "main_menu",
                                *ExcerptSceneName = "report/excerpt", *StartupSceneName = "startup";
};

}  // namespace Gushmere::Client
