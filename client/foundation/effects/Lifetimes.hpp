#pragma once
#include <string>
#include <vector>

#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

// When things come and go, said in their layouts.
namespace Gushmere::Client {

class DestroySelf : public Engine::Component {
public:
#define DESTROY_SELF_FIELDS(F) F(float, DelaySeconds, 0) /* of the game's time */
    GUSHMERE_FIELDS(DESTROY_SELF_FIELDS)
#undef DESTROY_SELF_FIELDS

    void Start() override;
    void Update() override;

private:
    double end = 0;
};

// Shows and hides other nodes with its own.
class EnableObjectsOnOpen : public Engine::Component {
public:
    using Nodes = std::vector<Engine::Handle<Engine::Node>>;
#define ENABLE_OBJECTS_ON_OPEN_FIELDS(F) \
    F(Nodes, disableWhenOpened, {})      \
    F(Nodes, enableWhenOpened, {})
    GUSHMERE_FIELDS(ENABLE_OBJECTS_ON_OPEN_FIELDS)
#undef ENABLE_OBJECTS_ON_OPEN_FIELDS

    void Enabled() override { Show(true); }
    void Disabled() override { Show(false); }

private:
    void Show(bool isOpen);
};

// Who may set off a TriggerDestroy. It takes up as much room as the Touchable beside it.
class TriggerVisitor : public Engine::Component {
public:
#define TRIGGER_VISITOR_FIELDS(F) F(std::string, tag, {})
    GUSHMERE_FIELDS(TRIGGER_VISITOR_FIELDS)
#undef TRIGGER_VISITOR_FIELDS

    void Enabled() override;
    void Disabled() override;
};

// An area, that of the Touchable beside it: a second after a visitor came into it, the visitor is destroyed.
class TriggerDestroy : public Engine::Component {
public:
#define TRIGGER_DESTROY_FIELDS(F)                                       \
    F(bool, CompareTags, false) /* only those with one of these tags */ \
    F(std::vector<std::string>, tags, {})
    GUSHMERE_FIELDS(TRIGGER_DESTROY_FIELDS)
#undef TRIGGER_DESTROY_FIELDS

    void FixedStep() override;
    void DestroySceneObject(Engine::Node& node);

private:
    bool Concerns(const TriggerVisitor& visitor) const;
};

}  // namespace Gushmere::Client
