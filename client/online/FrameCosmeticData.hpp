#pragma once
#include <optional>
#include <string>

#include "client/online/Cosmetics.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

// An online player's portrait in his frame. His hat may rise before its upper edge. In a layout:
//
//   { "id": "playerPortrait", "template": "widgets/portrait", "size": [100, 120] }
class FrameCosmeticData : public Engine::Component {
public:
    GUSHMERE_MEMBERS((Engine::Child<Engine::Image>, background), (Engine::Child<Engine::Image>, topFrame),
                     (Engine::Child<Engine::Image>, tenant), (Engine::Child<Engine::Image>, bottomFrame),
                     (bool, keepsBackground))  // the layout's own, as for a tenant's colour

    void Created() override;
    void UpdateCosmetics(int userID);          // until his look is known, an empty frame
    void ShowTenant(const std::string& name);  // whom the game plays
    void Wear(const Cosmetic& cosmetic);

private:
    void WearAll(const CosmeticsManager::Ids& ids);
    std::optional<int> shownUserID;
};

}  // namespace Gushmere::Client
