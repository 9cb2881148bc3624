#pragma once
#include <optional>
#include <string>

#include "client/online/Cosmetics.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// Shows an online player's portrait with its frame. Hats may extend above the upper edge. In a layout:
//
//   { "id": "playerPortrait", "template": "widgets/portrait", "size": [100, 120] }
class FrameCosmeticData : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, background), (Engine::Child<Engine::Image>, topFrame),
                     (Engine::Child<Engine::Image>, tenant), (Engine::Child<Engine::Image>, bottomFrame))

    void Created() override;
    void UpdateCosmetics(int userID);          // shows an empty frame until the player's cosmetics are known
    void ShowTenant(const std::string& name);  // shows a campaign's character, and its colour behind the portrait
    void Wear(const Cosmetic& cosmetic);

private:
    void SelectAll(const CosmeticsManager::Ids& ids);
    std::optional<int> shownUserID;
};

}  // namespace Gushmere::Client
