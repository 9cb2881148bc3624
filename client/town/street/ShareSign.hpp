#pragma once
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The sign above the street that shows all tenants' shares as a race to the majority. Clicking it lets the mayor
// explain it.
class ShareSign : public Engine::Component {
public:
#define SHARE_SIGN_FIELDS(F)                                                                               \
    F(Engine::Child<Engine::Label>, title, {})                                                             \
    F(Engine::Child<Engine::Node>, lanes, {}) /* one lane for each tenant, from the start to the finish */ \
    F(std::string, lane, "town/share_lane")                                                                \
    F(float, speed, 0.4f) /* in lanes per second */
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
        std::optional<std::pair<int, std::string>> Shown{};  // the user and the tenant whose portrait is shown
        float Way = 0, Target = 0;                           // positions in the lane: 0 is the start, 1 is the finish
    };
    std::vector<Runner> runners;  // one for each tenant, in the order of the tenants' cards
    bool isAsked = false;         // whether the mayor is coming to explain the sign
};

}  // namespace Gushmere::Client
