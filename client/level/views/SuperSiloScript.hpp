#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Image.hpp"

namespace Gushmere::Client {

// Two silos that became one. Its name hangs over it.
class SuperSiloScript : public LevelView<SuperSilo> {
public:
#define SUPER_SILO_SCRIPT_FIELDS(F)                 \
    F(Engine::Child<Engine::Node>, body, {})        \
    F(Engine::Child<Engine::Node>, oil, {})         \
    F(Engine::Child<Engine::Image>, foreground, {}) \
    F(Engine::Child<Engine::Image>, nameSign, {})
    GUSHMERE_FIELDS(SUPER_SILO_SCRIPT_FIELDS)
#undef SUPER_SILO_SCRIPT_FIELDS

    void Update() override;

protected:
    void Bound() override;
};

}  // namespace Gushmere::Client
