#pragma once
#include "client/menus/hub/PrivateLevel.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// Configures a land for a single-player game: its area, its resources, and the seed that encodes both.
class SingleGameMenuConfig : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, landPanels), (Engine::Child<Engine::List>, resources),
                     (Engine::Child<Engine::Node>, sliderMaxImage), (Engine::Child<Engine::Label>, province),
                     (Engine::Child<Engine::TextField>, seedInput),
                     (Engine::Child<Engine::Button>, seedRandomizeButton),
                     (Engine::Child<Engine::Button>, seedShareButton), (Engine::Child<Engine::Label>, seedCopied),
                     (Engine::Child<Engine::Button>, helpButton),
                     (Engine::Child<Engine::Label>, instructionText),  // explains why the level can't be started
                     (Engine::Child<Engine::Button>, startGameButton), (Engine::Child<Engine::Button>, back))

    void Created() override;
    void Enabled() override;

private:
    void ChooseAnyLand();
    void RandomizeSeed();
    void ShowAll();
    void ShowLand(Engine::ListRow& row, size_t index);
    void ShowResources();
    void ShareSeedText();
    void LoadLevel();

    PrivateLevel level;
    LevelConfig loadoutRules;  // the level's rules, which developers can change before the start
};

// Describes how to unlock a land, such as "Reach Frostcap in Gushmere".
std::string DescribeLock(const AreaDefinition& area);

}  // namespace Gushmere::Client
