#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "base/Event.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "core/level/DateTime.hpp"
#include "engine/async/Promise.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

enum class CosmeticType { NONE, PORTRAIT, PORTRAIT_FRAME };

// Something that online players can wear. Ids are stored by servers.
struct Cosmetic {
    GUSHMERE_MEMBERS((int, id, -1), (int, type),                              // a CosmeticType
                     (std::string, lzName), (const Engine::Sprite*, sprite),  // the portrait, or the frame behind it
                     (const Engine::Sprite*, frontSprite),  // the part of the frame before the portrait
                     (Engine::Color, background),           // that the frame brings along
                     (bool, isMale), (std::string, pawn))   // the figure on maps

    bool Is(CosmeticType wanted) const { return type == static_cast<int>(wanted); }
};

// How online players look. What is known is answered at once, and asked for again after a while.
//
//   CosmeticsManager::Instance()->GetCosmeticIds(userID).Then(this, [this](const CosmeticsManager::Ids& ids) {
//       figure->Name = CosmeticsManager::GetCosmeticWithType(ids, CosmeticType::PORTRAIT).pawn;
//   });
//
// Who only shows a portrait takes the layout widgets/portrait: see FrameCosmeticData.
class CosmeticsManager : public Singleton<CosmeticsManager> {
public:
    using Ids = std::vector<int>;

    static const std::vector<Cosmetic>& GetDefinitions();
    static const Cosmetic* FindWorn(const Ids& ids, CosmeticType type);  // null if he hasn't chosen any
    // The first of them that is of this kind; without one, what everybody wears who hasn't chosen.
    static const Cosmetic& GetCosmeticWithType(const Ids& ids, CosmeticType type);

    // Of who hasn't chosen: one for good, so that friends know him by it, and mostly not his neighbour's.
    static int GetUsualPortrait(int userID);

    Engine::Promise<Ids> GetCosmeticIds(int userID, bool forceReload = false);
    void SetCosmeticIds(int userID, Ids ids);
    Base::Event<CosmeticsManager, int> Changed;  // whose look

    int RefreshSeconds = 20;

private:
    struct Look {
        Ids Worn;
        DateTime Asked;
    };
    std::map<int, Look> cosmeticsCache;
};

// Calls `wear` with a player's portrait: once it is known, and when he chooses another. Never for machines and free
// seats; they look like the tenants they play.
void FollowPortrait(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear);
// The same with the frame that he has chosen, if he has.
void FollowFrame(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear);

}  // namespace Gushmere::Client
