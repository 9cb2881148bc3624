#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// When things come and go, said in their layouts.
namespace Gushmere::Client {

class DestroySelf : public Engine::Component {
public:
    GUSHMERE_MEMBERS((float, DelaySeconds))  // of the game's time

    void Start() override;
    void Update() override;

private:
    double end = 0;
};

// Shows and hides other nodes with its own.
class EnableObjectsOnOpen : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
    GUSHMERE_MEMBERS((Nodes, disableWhenOpened), (Nodes, enableWhenOpened))

    void Enabled() override { Show(true); }
    void Disabled() override { Show(false); }

private:
    void Show(bool isOpen);
};

// Who may set off a TriggerDestroy. It takes up as much room as the Touchable beside it.
class TriggerVisitor : public Engine::Component {
public:
    GUSHMERE_MEMBERS((std::string, tag))

    void Enabled() override;
    void Disabled() override;
};

// An area, that of the Touchable beside it: a second after a visitor came into it, the visitor is destroyed.
class TriggerDestroy : public Engine::Component {
public:
    GUSHMERE_MEMBERS((bool, CompareTags),  // only those with one of these tags
                     (std::vector<std::string>, tags))

    void FixedStep() override;
    void DestroySceneObject(Engine::Node& node);

private:
    bool Concerns(const TriggerVisitor& visitor) const;
};

}  // namespace Gushmere::Client
