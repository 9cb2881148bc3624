#include "client/app/RuntimeInitialization.hpp"
#include "client/foundation/content/References.hpp"
#include "client/foundation/looks/CanvasLayers.hpp"
#include "client/foundation/looks/ImageEffects.hpp"
#include "client/foundation/looks/Lifetimes.hpp"
#include "client/foundation/popups/GlobalPopup.hpp"
#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/popups/LoadingOverlay.hpp"
#include "client/foundation/widgets/ButtonTip.hpp"
#include "client/online/MultiplayerManager.hpp"
#include "client/online/RequestIndicator.hpp"
#include "client/online/ServerDisplays.hpp"
#include "client/publisher/Links.hpp"
#include "client/publisher/RichPresence.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;
using Engine::Node;
using Engine::Vec2;

TEST_CASE("the waiting sign appears after four seconds and counts the attempts") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("menu");
    scene.GetRoot().AddChild("page").Add<Engine::Canvas>();
    auto& sign = scene.Find("page")->AddTemplate<RequestIndicator>("widgets/request_indicator");
    game.Hand.Step();
    CHECK(!sign.animation->IsActive());
    sign.RequestStarted({.ShowSpinner = false});  // requests without ShowSpinner don't show the loading indicator
    CHECK(!sign.animation->IsActive());

    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.SpinnerRequestCount = 1;
    sign.RequestStarted({});
    const std::string waiting = "Waiting for the server.";
    struct Moment {
        float Wait;
        std::string Text;
    };
    for (const Moment& moment :
         {Moment{3.9f, ""}, {0.2f, waiting.substr(0, 22)}, {16, "Attempt 1"}, {20, "Attempt 2"}, {30, "Attempt 2"}}) {
        game.Hand.Wait(moment.Wait);
        CAPTURE(sign.requestNotification->Text);
        CHECK(sign.requestNotification->Text.find(moment.Text) != std::string::npos);
        CHECK(sign.requestNotification->Text.empty() == moment.Text.empty());
    }
    sign.RequestStarted({});
    server.SpinnerRequestCount = 0;
    game.Hand.Wait(0.3f);
    CHECK(sign.animation->IsActive());  // shown only after a delay, so that short requests don't make it flash
    game.Hand.Wait(0.5f);
    CHECK(!sign.animation->IsActive());
}

TEST_CASE("the loading overlay covers the current scene until it is closed or times out") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("menu");
    const Engine::Handle<Node> stays = LoadingOverlay::Display(), goes = LoadingOverlay::Display(0.5f);
    game.Hand.Wait(0.4f);
    CHECK(goes);
    game.Hand.Wait(0.3f);
    CHECK(!goes);
    REQUIRE(stays);
    CHECK(&stays->GetScene() == &scene);
}

TEST_CASE("the reason why a button is disabled disappears when the button is enabled again") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("town");
    Node& page = scene.GetRoot().AddChild("page");
    page.Add<Engine::Canvas>();
    auto& button = page.AddTemplate<Engine::Button>("widgets/button_teal");
    ButtonTip::Refuse(button, "refusal_money");
    game.Hand.Wait(1);
    game.Hand.Click(button.GetNode().GetPixelPosition());
    game.Hand.Step(2);
    CHECK(ButtonTipBox::IsOpen(game.App));
    ButtonTip::Refuse(button, nullptr);  // for example, because a rival has bid more
    game.Hand.Wait(1);
    CHECK_FALSE(ButtonTipBox::IsOpen(game.App));
}

TEST_CASE("a speech window grows with its text and points at the speaker") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("town");
    Node& page = scene.GetRoot().AddChild("page");
    page.Add<Engine::Canvas>();
    auto& panel = page.AddTemplate<GuyPanel>("widgets/guy_panel");
    panel.Dialog->Text = "Hello";
    game.Hand.Step();
    const float designed = panel.Root->GetSize().Y;
    std::string text;
    for (int i = 0; i < 40; ++i) text += "many words ";
    panel.Dialog->Text = text;
    const float needed = panel.Dialog->GetPreferredSize(panel.Dialog->GetNode().GetRect().Width()).Y;
    const float room = panel.Dialog->GetNode().GetRect().Height();
    for (const bool hasButtons : {true, false}) {
        panel.OkButton->GetNode().SetActive(hasButtons);
        panel.CancelButton->GetNode().SetActive(hasButtons);
        panel.UpdateSize();
        const float buttons = hasButtons ? panel.OkButton->GetNode().GetRect().Height() : 0;
        CHECK(panel.Root->GetSize().Y == doctest::Approx(designed + needed + buttons - room));
    }
    panel.Dialog->Text = "Hello";
    panel.UpdateSize();
    CHECK(panel.Root->GetSize().Y == designed);

    Node& speaker = page.AddChild();
    speaker.SetPosition({-500, -300});
    panel.AddArrow(speaker);
    const Engine::Rect window = panel.textArrow->GetNode().GetRect();
    Engine::Rect arrow = panel.textArrow->GetBounds();
    CHECK(arrow.Min.Y < window.Min.Y - 100);
    CHECK(arrow.Max.X < window.Centre().X);  // the arrow uses the leftmost of three possible places
    Node& inset = page.AddChild();
    inset.SetPosition({500, 500});
    panel.scopedView = inset;
    game.Hand.Step();
    arrow = panel.textArrow->GetBounds();
    const Engine::Vec2 inside = panel.textArrow->GetNode().FromPixels(inset.GetPixelPosition());
    CHECK(arrow.Max.X == doctest::Approx(std::max(inside.X, arrow.Min.X)));  // the arrow now reaches the inset
    CHECK(arrow.Max.Y == doctest::Approx(inside.Y));

    int oks = 0;
    const auto listening = panel.OkButtonClicked.Subscribe([&](auto&, int) { ++oks; });
    panel.OkButton->GetNode().SetActive(true);
    game.Hand.Step();
    game.Hand.Click("okButton");
    panel.GetNode().SetActive(false);
    panel.GetNode().SetActive(true);
    game.Hand.Click(Engine::PixelPoint{5, 5});  // ignored, because the panel has only just opened
    CHECK(oks == 1);
    game.Hand.Wait(1);
    game.Hand.Click(Engine::PixelPoint{5, 5});
    CHECK(oks == 2);
    panel.IsOnLand = true;
    panel.Dialog->Text = std::string(100, 'a');  // too long to have been read before the next click
    game.Hand.Click(Engine::PixelPoint{5, 5});
    CHECK(oks == 2);
    game.Hand.Wait(8);
    game.Hand.Click(Engine::PixelPoint{5, 5});
    CHECK(oks == 3);
    panel.IsOnLand = false;
    panel.CancelButton->GetNode().SetActive(true);  // with two buttons, clicking outside the window doesn't confirm
    game.Hand.Click(Engine::PixelPoint{5, 5});
    CHECK(oks == 3);
}

TEST_CASE("an arrow leaves a building's window on the speaker's side") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("town");
    std::array<SpeechArrowAnchor*, 3> anchors{};
    for (size_t i = 0; i < 3; ++i) {
        Node& node = scene.GetRoot().AddChild();
        node.SetPosition({10.f * static_cast<float>(i), 0});
        anchors[i] = &node.Add<SpeechArrowAnchor>([](auto& anchor) { anchor.size = 1; });
    }
    auto& arrow = scene.GetRoot().AddChild().Add<SkewedTextArrow>();
    for (const auto& [speaker, sidebar, base] :
         {std::tuple{2.f, true, 0.f}, {11.f, true, 10.f}, {18.f, true, 20.f}, {18.f, false, 10.f}}) {
        arrow.SetArrow(*anchors[0], *anchors[1], *anchors[2], sidebar, {speaker, -5});
        CHECK(arrow.GetBounds() == Engine::Rect{{std::min(speaker, base - 1), -5}, {std::max(speaker, base + 1), 0}});
    }
}

TEST_CASE("administrators see their tools while they have switched them on") {
    ClientGame game;
    Node& node = game.App.OpenEmptyScene("menu").GetRoot().AddChild();
    node.Add<EnableIfAdmin>();
    game.Hand.Step();
    CHECK(!node.IsActive());
    MultiplayerManager& server = *MultiplayerManager::Instance();
    server.Session.Token = "somebody";
    server.Session.IsAdmin = true;
    CHECK(!server.UserIsAdmin());
    server.SetAdminMode(true);
    CHECK(node.IsActive());
}

TEST_CASE("a canvas's layers extend over the whole window") {
    ClientGame game;
    game.App.Screen.Width = 3200;
    game.App.Screen.Height = 1080;
    game.App.Screen.SafeArea = {{0, 0}, {3200, 1080}};
    Node& page = game.App.OpenEmptyScene("menu").GetRoot().AddChild();
    page.Add<Engine::Canvas>();
    Node &background = page.AddChild(), &letterbox = page.AddChild();
    page.Add<CanvasSafeZoneHandler>([&](CanvasSafeZoneHandler& made) {
        made.backgroundLayer = background;
        made.letterboxLayer = letterbox;
    });
    game.Hand.Step();
    CHECK(page.GetRect().Size() == Vec2{2560, 1080});
    CHECK(page.GetPosition() == Vec2{320, 0});
    CHECK(background.GetTransform().Around(background.GetRect()) == Engine::Rect{{0, 0}, {3200, 1080}});
    CHECK(letterbox.GetTransform().Around(letterbox.GetRect()) == Engine::Rect{{320, 0}, {2880, 1080}});
}

TEST_CASE("objects that enter a trigger are removed a second later if their tag matches") {
    ClientGame game;
    Engine::Scene& scene = game.App.OpenEmptyScene("level");
    const auto add = [&](const char* tag, float x) {
        Node& node = scene.GetRoot().AddChild();
        node.SetPosition({x, 0});
        node.Add<Engine::Touchable>([](auto& place) { place.HitSize = {2, 2}; });
        if (tag) node.Add<TriggerVisitor>([&](auto& visitor) { visitor.tag = tag; });
        return Engine::Handle<Node>(node);
    };
    add(nullptr, 0)->Add<TriggerDestroy>([](auto& trigger) {
        trigger.CompareTags = true;
        trigger.tags = {"cloud", "bird"};
    });
    const auto cloud = add("cloud", 1), bird = add("bird", 5), cat = add("cat", 0);
    game.Hand.Wait(0.9f);
    CHECK(cloud);
    game.Hand.Wait(0.3f);
    CHECK(!cloud);
    bird->SetPosition({-1, 0});
    game.Hand.Wait(1.2f);
    CHECK(!bird);
    CHECK(cat);
}

TEST_CASE("an image pulses between its colours, and stops when hidden") {
    ClientGame game;
    Node& node = game.App.OpenEmptyScene("menu").GetRoot().AddChild();
    auto& image = node.Add<Engine::Image>();
    node.Add<ImageColorPulser>();
    game.Hand.Wait(0.5f);
    CHECK(image.Tint.G == doctest::Approx(0).epsilon(0.02));
    CHECK(image.Tint.R == 1);
    node.SetActive(false);
    CHECK(image.Tint == Engine::Colors::White);
}

TEST_CASE("three keys show who is logged in, on any screen") {
    ClientGame game;
    game.App.OpenEmptyScene("menu");
    RuntimeInitialization::Run();
    const DebugUser& overlay = *game.App.GetOverlay().GetRoot().GetAllBelow<DebugUser>().at(0);
    MultiplayerManager::Instance()->Session.Username = "<color=red>Anna";
    game.Hand.Step();
    for (const Engine::Key key : {Engine::Key::LeftCtrl, Engine::Key::LeftAlt, Engine::Key::U}) {
        CHECK(!overlay.panel->IsActive());
        game.Hand.Hold(key, true);
        game.Hand.Step();
    }
    CHECK(overlay.panel->IsActive());
    CHECK(overlay.display->Text.find("Username: <color=red>Anna\n") != std::string::npos);
}

TEST_CASE("names in older data are understood") {
    for (const auto& [path, resource] : {std::pair{"Assets/Resources/Cosmetics/Badge.asset", "Cosmetics/Badge"},
                                         {"Assets/Resources/a.b/c.png", "a.b/c"},
                                         {"Assets/Resources/plain", "plain"},
                                         {"Assets/Badge.asset", ""},
                                         {"", ""}}) {
        CHECK(AssetPath::ConvertToResourcesPath(path) == resource);
    }
    using Social::AreaParameter, Social::CampaignParameter, Social::RichPresence;
    ClientGame game;
    CHECK(RichPresence::AreaNameToParam("island_dlc") == AreaParameter::Island);
    CHECK(RichPresence::CampaignNameToParam("underground_expert") == CampaignParameter::UndergroundExpert);
    CHECK(game.Lines.empty());
    CHECK(RichPresence::AreaNameToParam("Snow") == AreaParameter::Fertile);
    CHECK(game.TakeLines("[RichPresence] Unknown area name: 'Snow'") == 1);
}

TEST_CASE("without a store that supports ratings nobody is asked for one") {
    ClientGame game;
    RateUs().Show(true);
    CHECK(game.App.GetOverlay().GetRoot().GetAllBelow<GlobalPopup>().empty());
}
