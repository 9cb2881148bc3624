#include "client/menus/people/CopyButton.hpp"

#include "engine/app/App.hpp"
#include "engine/app/Clipboard.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/ui/Button.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(CopyButton);

void CopyButton::Created() {
    Listen(GetNode().Require<Engine::Button>().Clicked, [this] {
        if (!text || text->Text.empty()) return;
        telling.Stop();
        telling = StartRoutine(Copy());
    });
}

Engine::Routine CopyButton::Copy() {
    Engine::SetClipboard(text->Text);
    ShowCopied(true);
    co_await Engine::RealSeconds{SaidSeconds};
    ShowCopied(false);
}

void CopyButton::ShowCopied(bool isCopied) {
    icon->Picture = GetApp().Resources.GetSprite(isCopied ? "mark/tick" : "mark/copy");
    said->SetActive(isCopied);
}

}  // namespace Gushmere::Client
