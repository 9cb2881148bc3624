#pragma once
#include "engine/render/Image.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// Copies what a label says, and tells that it has. In a layout:
//
//   { "id": "copy", "template": "menus/people/copy_button", "components": { "CopyButton": { "text": "friendCode" } } }
class CopyButton : public Engine::Component {
public:
#define COPY_BUTTON_FIELDS(F)                  \
    F(Engine::Handle<Engine::Label>, text, {}) \
    F(Engine::Child<Engine::Image>, icon, {})  \
    F(Engine::Child<Engine::Node>, said, {})   \
    F(float, SaidSeconds, 1.5f)
    GUSHMERE_FIELDS(COPY_BUTTON_FIELDS)
#undef COPY_BUTTON_FIELDS

    void Created() override;
    void Disabled() override { ShowCopied(false); }

private:
    Engine::Routine Copy();
    void ShowCopied(bool isCopied);
    Engine::RoutineHandle telling;
};

}  // namespace Gushmere::Client
