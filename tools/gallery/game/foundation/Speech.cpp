/*
 * Draws two people who speak, each with a panel whose arrow points at the speaker's mouth.
 * AddSpeaker must run first, because it returns the node that Speak hands to the panel as the
 * arrow's target. The two panels come from different templates, and the page sets which of their
 * buttons are visible.
 */
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "engine/app/App.hpp"
#include "engine/motion/Figure.hpp"
#include "tools/gallery/Widgets.hpp"

using namespace Gushmere::Client;

namespace {

// Adds a person for the speech bubble's arrow to point at.
Engine::Node& AddSpeaker(Engine::Node& page, const char* name, Engine::Vec2 foot) {
    Engine::Node& node = page.AddChild();
    node.SetAnchors({0, 0}, {0, 0});
    node.SetPosition(foot);
    node.Add<Engine::Figure>([&](Engine::Figure& figure) { figure.Name = std::string("people/") + name; });
    // The mouth is a child of the person, 140 above the foot: the mayor stands at 460, 400, so the
    // arrow aims at 460, 540.
    Engine::Node& mouth = node.AddChild("speechAnchor");
    mouth.SetPosition({0, 140});
    return mouth;
}

void Speak(GuyPanel& panel, const char* name, const char* text, Engine::Vec2 place, Engine::Node& mouth) {
    panel.GetNode().SetAnchors({0, 0}, {0, 0});
    panel.GetNode().SetPosition(place);
    // `name` must be in the mapping, because the result is used without a check.
    const GuyMap& guy = *GuyMapping::Get().Find(name);
    panel.SetGuy(guy);
    panel.Dialog->Text = Localization::GetString(text);
    panel.AddArrow(mouth);
}

}  // namespace

GALLERY_PAGE(speech, "People speak  人物对话") {
    Engine::Node& left = AddSpeaker(page, "mayor", {460, 400});
    Engine::Node& right = AddSpeaker(page, "jill", {1480, 50});
    auto& first = page.AddTemplate<GuyPanel>("widgets/guy_panel");
    first.CancelButton->GetNode().SetActive(false);
    first.goldFrameUp->SetActive(false);
    first.goldFrameDown->SetActive(false);
    Speak(first, "mayor", "gallery_speech", {540, 650}, left);
    auto& second = page.AddTemplate<JillPanel>("widgets/jill_panel");
    // This panel shows its start button in place of the OK button.
    second.OkButton->GetNode().SetActive(false);
    second.startButton->GetNode().SetActive(true);
    Speak(second, "jill", "gallery_speech_long", {1380, 250}, right);
}
