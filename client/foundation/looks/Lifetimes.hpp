#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"

// Components that create, show and destroy nodes at certain times, for use in layouts.
namespace Gushmere::Client {

class DestroySelf : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, DelaySeconds))  // the delay in game time

    void Start() override;
    void Update() override;

private:
    double end = 0;
};

// Covers a screen that is just opened, and uncovers it within a moment. The player can already use it meanwhile.
void EmergeFromDark(Engine::App& app);

// Fades its node out, then destroys it.
class FadeAway : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, Seconds, 0.25f))

    void Update() override;
};

// Marks an object that TriggerDestroy can destroy. Its size is that of the Touchable on the same node.
// For other editions.
class TriggerVisitor : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, tag))

    void Enabled() override;
    void Disabled() override;
};

// Destroys each object that enters the area of the Touchable on the same node, one second after it has entered.
// For other editions.
class TriggerDestroy : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, CompareTags),  // if true, only visitors with one of these tags are destroyed
                     (std::vector<std::string>, tags))

    void FixedStep() override;
    void DestroySceneObject(Engine::Node& node);

private:
    bool Concerns(const TriggerVisitor& visitor) const;
};

}  // namespace Gushmere::Client
