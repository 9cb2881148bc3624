#pragma once
#include <optional>

#include "client/campaign/CampaignKind.hpp"
#include "core/campaign/Campaign.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Toggle.hpp"

namespace Gushmere::Client {

// The menu for choosing the player's character. The candidates are on both sides, and the selected one introduces
// themselves in the speech bubble on their side. The misspelling of leftDialoxBoxText and rightDialoxBoxText is
// required.
class CharacterSelectMenu : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::List>, leftCharacters), (Engine::Child<Engine::List>, rightCharacters),
                     // modes: only visible to players who have won this kind of campaign
                     (Engine::Child<Engine::Node>, modes), (Engine::Child<Engine::Toggle>, normalMode),
                     (Engine::Child<Engine::Toggle>, expertMode), (Engine::Child<Engine::Image>, leftDialogBox),
                     (Engine::Child<Engine::Label>, leftDialoxBoxText), (Engine::Child<Engine::Image>, rightDialogBox),
                     (Engine::Child<Engine::Label>, rightDialoxBoxText),
                     // postcard: shows which campaign begins; welcome: the greeting for experts, in its place
                     (Engine::Child<Engine::Node>, postcard), (Engine::Child<Engine::Image>, photo),
                     (Engine::Child<Engine::Label>, campaignName), (Engine::Child<Engine::Node>, welcome),
                     (Engine::Child<Engine::Button>, selectButton), (Engine::Child<Engine::Button>, back))

    void Created() override;
    void OnModeSelect(const CampaignKind& kind, bool isExpert);  // shows the campaign's characters

private:
    void Show();
    void ShowSide(Engine::List& side, size_t first);
    void OnCharacterSelect(size_t id);
    void ShowSpeech(size_t id);
    void SelectCharacter();

    const CampaignKind* kind = nullptr;
    Campaign::CampaignPtr campaign;
    std::optional<size_t> selected;
    Engine::VoiceId voice = 0;
};

}  // namespace Gushmere::Client
