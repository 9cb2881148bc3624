#pragma once
#include "client/menus/campaigns/CharacterSelectMenu.hpp"
#include "engine/ui/List.hpp"

namespace Gushmere::Client {

// The menu for choosing a campaign, to begin a new one or continue a save.
class CampaignMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Label>, heading), (Engine::Child<Engine::List>, kinds),
                     (Engine::Child<Engine::Button>, back), (Engine::Handle<CharacterSelectMenu>, characterSelect))

    void Created() override;
    void OpenCampaignMenu(bool newGame);
    static void LoadGame(const CampaignKind& kind);

private:
    void ShowKind(Engine::ListRow& row, const CampaignKind& kind);
    void Choose(const CampaignKind& kind);
    void OpenCharacterSelect(const CampaignKind& kind);

    bool startingNewGame = false;
};

}  // namespace Gushmere::Client
