#pragma once
#include "client/menus/hub/PrivateLevel.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/TextField.hpp"

namespace Gushmere::Client {

// A land to be played alone: which one, what lies in its ground, and the ten digits that say all of it.
class SingleGameMenuConfig : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, landPanels), (Engine::Child<Engine::List>, resources),
                     (Engine::Child<Engine::Label>, province), (Engine::Child<Engine::TextField>, seedInput),
                     (Engine::Child<Engine::Button>, seedRandomizeButton),
                     (Engine::Child<Engine::Button>, seedShareButton), (Engine::Child<Engine::Label>, seedCopied),
                     (Engine::Child<Engine::Button>, helpButton),
                     (Engine::Child<Engine::Label>, instructionText),  // why one can't start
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
    LevelConfig loadoutRules;  // that a developer changes before the level
};

// "Reach Frostcap in Gushmere": what opens a land.
std::string DescribeLock(const AreaDefinition& area);

}  // namespace Gushmere::Client
