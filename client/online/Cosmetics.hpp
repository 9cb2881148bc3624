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

// The kinds of cosmetics that servers know. Players can choose portraits and frames so far.
enum class CosmeticType {
    NONE,
    PORTRAIT,
    PORTRAIT_FRAME,
    WAGON,
    SILO_1,
    SILO_2,
    SILO_3,
    SUPER_SILO,
    LEFT_INC,
    RIGHT_INC,
    RIG,
    DOWSER,
    MOLE,
    PIPE,
    ELBOW,
    COUNT
};
inline Engine::EnumNames NamesOf(CosmeticType) {
    return {"NONE",      "PORTRAIT", "PORTRAIT_FRAME", "WAGON", "SILO_1", "SILO_2", "SILO_3", "SUPER_SILO", "LEFT_INC",
            "RIGHT_INC", "RIG",      "DOWSER",         "MOLE",  "PIPE",   "ELBOW"};
}

// Where the cosmetics of a type are visible, as a sum of these flags.
enum CosmeticUsageFlags { TOWN = 1, LEVEL = 2, PROFILE = 4 };
// For other editions.
constexpr int GetUsageFlags(CosmeticType type) {
    if (type == CosmeticType::PORTRAIT || type == CosmeticType::PORTRAIT_FRAME) return TOWN | PROFILE;
    return type == CosmeticType::NONE || type == CosmeticType::COUNT ? 0 : LEVEL;
}

// A portrait or frame that online players can choose. Servers store its id.
struct Cosmetic {
    GUSHMERE_MEMBERS((int, id, -1), (int, type),  // a CosmeticType
                     (std::string, lzName),
                     (const Engine::Sprite*, sprite),  // the portrait, or the layer of the frame behind the portrait
                     (const Engine::Sprite*, frontSprite),  // the part of the frame in front of the portrait
                     // These two fields are only set for portraits. `pawn` is the template of the player's figure on
                     // maps.
                     (bool, isMale), (std::string, pawn))

    bool Is(CosmeticType wanted) const { return type == static_cast<int>(wanted); }
};

// Loads and stores the cosmetics of online players. Known cosmetics are returned at once and requested again after a
// while.
//
//   CosmeticsManager::Instance()->GetCosmeticIds(userID).Then(this, [this](const CosmeticsManager::Ids& ids) {
//       figure->Name = CosmeticsManager::GetCosmeticWithType(ids, CosmeticType::PORTRAIT).pawn;
//   });
//
// To show only a portrait, use the layout widgets/portrait: see FrameCosmeticData.
class CosmeticsManager : public Singleton<CosmeticsManager> {
public:
    CosmeticsManager();
    using Ids = std::vector<int>;

    static const std::vector<Cosmetic>& GetDefinitions();
    // Returns the cosmetic of this type that the player has chosen, or null.
    static const Cosmetic* FindSelected(const Ids& ids, CosmeticType type);
    // Returns the first cosmetic of this type, or the default if there is none.
    static const Cosmetic& GetCosmeticWithType(const Ids& ids, CosmeticType type);

    // Returns the default portrait for a user who hasn't chosen one. It depends only on the user's id, so it never
    // changes.
    static int GetUsualPortrait(int userID);

    Engine::Promise<Ids> GetCosmeticIds(int userID, bool forceReload = false);
    void SetCosmeticIds(int userID, Ids ids);
    Base::Event<CosmeticsManager, int> Changed;  // raised with the user's id when their cosmetics have changed

    int RefreshSeconds = 20;

private:
    struct Look {
        Ids Worn;
        DateTime Asked;
    };
    std::map<int, Look> cosmeticsCache;
};

// Calls `wear` with a player's portrait when it is known, and whenever it changes. Never calls it for AIs and free
// seats, which are shown as their characters.
void FollowPortrait(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear);
// Calls `wear` with the frame of the player's portrait if they have chosen one, and again whenever it changes.
void FollowFrame(Engine::Component& owner, int userID, const std::function<void(const Cosmetic&)>& wear);

}  // namespace Gushmere::Client
