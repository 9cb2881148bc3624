#include "client/hud/menus/LastHints.hpp"

#include "client/foundation/texts/Localization.hpp"
#include "client/guys/GuyManager.hpp"
#include "engine/scene/ComponentTypes.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(LastHints);

void LastHints::Enabled() {
    const auto& said = GuyManager::Of(GetScene()).GetRecentExplanations();
    words->Text.clear();
    for (const GuyManager::Explanation& one : said) {
        if (!words->Text.empty()) words->Text += "<br><size=50%><br></size>";
        words->Text +=
            "<color=red>" + Localization::GetString(one.Guy->GetNameLocalizationKey()) + "</color><br>" + one.Text;
    }
    GetNode().SetOpacity(said.empty() ? 0.f : 1.f);
}

}  // namespace Gushmere::Client
