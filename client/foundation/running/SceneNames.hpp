#pragma once

namespace Gushmere::Client {

// Each scene has the name of its layout.
struct SceneNames {
    static constexpr const char *LevelSceneName = "level", *TownSceneName = "town", *MenuSceneName = "main_menu",
                                *ExcerptSceneName = "report/excerpt", *StartupSceneName = "startup";
};

}  // namespace Gushmere::Client
