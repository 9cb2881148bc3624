#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Hangs over the street all years long: who owns how much of the town, as a race to its middle. A touch asks the mayor.
class ShareSign : public Engine::Component {
public:
#define SHARE_SIGN_FIELDS(F)                                                     \
    F(Engine::Child<Engine::Label>, title, {})                                   \
    F(Engine::Child<Engine::Node>, lanes, {}) /* from the start to the finish */ \
    F(std::string, lane, "town/share_lane")                                      \
    F(float, speed, 0.4f) /* of a lane in a second */
    GUSHMERE_FIELDS(SHARE_SIGN_FIELDS)
#undef SHARE_SIGN_FIELDS

    void Start() override;
    void Update() override;

private:
    void Ask();
    void Refresh();
    void ShowFace(size_t runner);

    struct Runner {
        Engine::Handle<Engine::Node> Lane;
        std::optional<std::pair<int, std::string>> Shown{};  // whose face it has: user and tenant
        float Way = 0, Target = 0;                           // 1 is the finish
    };
    std::vector<Runner> runners;  // in the order of the cards
    bool isAsked = false;         // the mayor is on his way to answer
};

}  // namespace Gushmere::Client
