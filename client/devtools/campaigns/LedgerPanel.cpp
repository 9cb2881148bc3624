/*
 * Opens the ledger screen of an online campaign from a sample template, on a canvas of its own in
 * the app's overlay.
 */
#include <imgui/imgui.h>

#include "client/devtools/Panels.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/mpcampaign/overview/CampaignOverviewMenu.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

class LedgerPanel : public Panel {
public:
    Engine::Vec2 GetSize() const override { return {360, 130}; }
    void Draw() override {
        ImGui::TextWrapped("The ledger of an online campaign, with years that nobody has played.");
        if (!ImGui::Button("Open")) return;
        Engine::Node& root = GetRunningApp().GetOverlay().GetRoot();
        // Pressing the button again replaces a ledger that is still open.
        if (Engine::Node* old = root.Find("ledger")) old->Destroy();
        const Engine::Handle<Engine::Node> canvas = root.AddChild("ledger");
        canvas->Add<Engine::Canvas>();
        auto& ledger = canvas->AddTemplate<CampaignOverviewMenu>("mpcampaign/overview_sample");
        // The handle is captured by value, since Draw has returned by the time the ledger is
        // closed. Destroying the canvas takes the ledger with it.
        ledger.Listen(ledger.Closed, [canvas] { canvas->Destroy(); });
        IsDone = true;  // closes this panel, which would cover the ledger
    }
};
DEVELOPER_PANEL(LedgerPanel, "Ledger with made-up years", PanelPlace::Menu);

}  // namespace Gushmere::Client
