#pragma once
#include "client/menus/campaigns/CharacterSelectMenu.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// The menu for choosing a campaign, to begin a new one or continue a save.
class CampaignMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, heading), (Engine::Child<Engine::List>, kinds),
                     (Engine::Child<Engine::Button>, back), (Engine::Handle<CharacterSelectMenu>, characterSelect),
                     // difficulty: asks players who have won a campaign whether to repeat it as experts
                     (Engine::Child<Engine::Node>, difficulty), (Engine::Child<Engine::Label>, difficultyName),
                     (Engine::Child<Engine::Button>, normalDifficulty),
                     (Engine::Child<Engine::Button>, expertDifficulty),
                     (Engine::Child<Engine::Button>, closeDifficulty))

    void Created() override;
    void OpenCampaignMenu(bool newGame);
    // Opens the saved campaign. Resolved once it is opening; a damaged save has been archived by then.
    static Engine::Promise<> LoadGame(const CampaignKind& kind);

private:
    void ShowKind(Engine::ListRow& row, const CampaignKind& kind);
    void Choose(const CampaignKind& kind);
    void AskForDifficulty(const CampaignKind& kind);
    void ChooseCampaign(bool expert);
    void OpenCharacterSelect(const CampaignKind& kind, bool expert);

    bool startingNewGame = false;
    const CampaignKind* chosen = nullptr;  // the campaign for which the difficulty is being chosen
};

}  // namespace Gushmere::Client
