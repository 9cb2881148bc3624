#include <array>

#include "client/foundation/looks/MeshLineChart.hpp"
#include "client/foundation/running/FreezeScene.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/AccessibilityTextChanger.hpp"
#include "client/foundation/widgets/AuctionScroll.hpp"
#include "client/foundation/widgets/Choosing.hpp"
#include "client/foundation/widgets/DeactivateWithEscape.hpp"
#include "client/foundation/widgets/InputNavigator.hpp"
#include "client/foundation/widgets/MoneyCounterDisplay.hpp"
#include "client/foundation/widgets/MultiplayerLeaveMenu.hpp"
#include "client/foundation/widgets/UITooltip.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/TextField.hpp"
#include "engine/ui/Toggle.hpp"
#include "tests/client/ClientGame.hpp"

using namespace Gushmere::Client;
using Engine::Key;
using Engine::Node;
using Engine::Vec2;

namespace {

// An empty screen for testing widgets.
struct Desk : ClientGame {
    Desk() : Scene(App.OpenEmptyScene("desk")), Page(Scene.GetRoot().AddChild("page")) { Page.Add<Engine::Canvas>(); }
    Node& AddBox(Vec2 place, Vec2 size = {200, 60}, const std::string& id = {}) {
        Node& node = Page.AddChild(id);
        node.SetPosition(place);
        node.SetSize(size);
        return node;
    }
    Node& AddButton(Vec2 place, Vec2 size) {
        Node& node = Page.AddTemplate("widgets/button");
        node.SetPosition(place);
        node.SetSize(size);
        return node;
    }
    Engine::Scene& Scene;
    Node& Page;
};

}  // namespace

TEST_CASE("an open scroll pauses the scene, and time always continues when it closes") {
    Desk game;
    float& scale = game.Scene.Clock.Scale;
    scale = 3;
    auto& scroll = game.Page.AddTemplate<AuctionScroll>("widgets/auction_scroll");
    game.Hand.Step();
    scroll.Open();
    CHECK(scale == 0);
    scroll.Open();  // a second call must not overwrite the remembered scale of 3
    game.Hand.Wait(1);
    CHECK(scroll.content->GetSize().Y == scroll.openHeight);

    SUBCASE("closed") {
        scroll.Close();
        game.Hand.Wait(1);
        CHECK(!scroll.isOpen());
    }
    SUBCASE("closed after a menu over it") {
        auto menu = FreezeScene(game.Scene);
        menu = {};
        CHECK(scale == 0);
        scroll.Close();
    }
    SUBCASE("closed before the menu over it") {
        const auto menu = FreezeScene(game.Scene);
        scroll.Close();
        CHECK(scale == 0);
    }
    SUBCASE("closed at once") {
        scroll.CloseInstant();
        CHECK(!scroll.isOpen());
    }
    SUBCASE("closed while hidden") {
        scroll.GetNode().SetActive(false);
        scroll.Close();
        CHECK(!scroll.isOpen());
    }
    SUBCASE("destroyed") {
        scroll.GetNode().Destroy();
        game.Hand.Step();
    }
    CHECK(scale == 3);
}

TEST_CASE("Escape closes the panel that was opened last") {
    Desk game;
    std::array<Node*, 2> panels{};
    for (Node*& panel : panels) {
        panel = &game.AddBox({});
        panel->Add<DeactivateWithEscape>();
    }
    auto& close = game.AddBox({}).Add<Engine::Button>();
    panels[1]->Get<DeactivateWithEscape>()->closeButtonToTrigger = close;
    int clicks = 0;
    const auto listening = close.Clicked.Subscribe([&](auto&, auto&) {
        ++clicks;
        panels[1]->SetActive(false);
    });
    game.Hand.Step();
    game.Hand.Type(Key::Escape);
    CHECK(clicks == 1);
    CHECK(panels[0]->IsActive());
    CHECK(DeactivateWithEscape::AnyInStack());
    game.Hand.Type(Key::Escape);
    CHECK(!panels[0]->IsActive());
    CHECK(!DeactivateWithEscape::AnyInStack());
}

TEST_CASE("the keyboard moves the focus through a form") {
    Desk game;
    game.Scene.GetRoot().Add<InputNavigator>();
    std::vector<Engine::Control*> order;
    for (const auto& [layout, place] : {std::pair{"widgets/text_field", Vec2{-300, 100}},
                                        {"widgets/text_field", Vec2{300, 100}},
                                        {"widgets/button", Vec2{0, -100}}}) {
        Node& node = game.Page.AddTemplate(layout);
        node.SetPosition(place);
        order.push_back(&node.Require<Engine::Control>());
    }
    int clicks = 0;
    const auto listening = order[2]->Clicked.Subscribe([&](auto&, auto&) { ++clicks; });
    game.Hand.Step(2);
    const auto selected = [&] { return game.App.Pointers.GetSelected(); };
    for (const size_t next : {0, 1, 2, 0}) {
        game.Hand.Type(Key::Tab);
        CHECK(selected() == order[next]);
    }
    game.Hand.Hold(Key::LeftShift, true);
    game.Hand.Type(Key::Tab);
    game.Hand.Hold(Key::LeftShift, false);
    CHECK(selected() == order[2]);
    game.App.Pointers.Select(order[0]);
    game.Hand.Step();
    game.Hand.Type(Key::Return);
    CHECK(selected() == order[1]);
    game.Hand.Type("Anna");
    CHECK(dynamic_cast<Engine::TextField&>(*order[1]).Text == "Anna");
    for (const Key key : {Key::Tab, Key::Return}) {  // chooses a word of the input method, and enters it
        game.App.Input.Push({.What = Engine::InputEvent::Kind::Composing, .Typed = key == Key::Tab ? "you" : ""});
        game.Hand.Type(key);
        CHECK(selected() == order[1]);
    }
    CHECK(clicks == 0);
    game.Hand.Type(Key::Return);
    CHECK(clicks == 1);
    auto& slider = game.Page.AddTemplate<Engine::Slider>("widgets/slider");
    slider.GetNode().SetPosition({0, -300});
    game.Hand.Step(2);
    for (const Key key : {Key::Tab, Key::Right, Key::Right, Key::Left}) game.Hand.Type(key);
    CHECK(slider.Value == doctest::Approx(0.1));
    auto& toggle = game.Page.AddTemplate<Engine::Toggle>("widgets/switch");
    toggle.GetNode().SetPosition({0, -400});
    game.Hand.Step(2);
    for (const auto& [key, isOn] : {std::pair{Key::Tab, false},
                                    {Key::Return, true},
                                    {Key::Right, true},
                                    {Key::Left, false},
                                    {Key::Space, true}}) {
        game.Hand.Type(key);
        CHECK(toggle.On == isOn);
    }
}

TEST_CASE("Return answers a window until Tab has chosen something, and the window forgets the choice when it closes") {
    Desk game;
    Node& window = game.Page.AddTemplate("widgets/popup", "window");
    auto& answer = window.Find("body")->AddTemplate("widgets/button", "answer").Require<Engine::Button>();
    auto& other = window.Find("body")->AddTemplate("widgets/button", "other").Require<Engine::Button>();
    other.GetNode().SetPosition({0, 120});
    window.Require<InputNavigator>().answer = answer;
    std::string pressed;
    Base::Subscriptions listening;
    listening += answer.Clicked.Subscribe([&](auto&, auto&) { pressed += "answer "; });
    listening += other.Clicked.Subscribe([&](auto&, auto&) { pressed += "other "; });
    listening += window.Find<Engine::Button>("close")->Clicked.Subscribe([&](auto&, auto&) { pressed += "close "; });
    game.Hand.Step(2);
    game.Hand.Type(Key::Return);
    for (int i = 0; i < 3; ++i) {
        game.Hand.Type(Key::Tab);
        game.Hand.Type(Key::Return);
    }
    CHECK(pressed == "answer other answer close ");
    pressed.clear();
    game.Hand.Type(Key::Tab);
    window.SetActive(false);
    game.Hand.Step();
    window.SetActive(true);
    game.Hand.Step();
    CHECK(other.GetNode().FindAll("chosen_frame").empty());
    game.Hand.Type(Key::Return);
    CHECK(pressed == "answer ");
}

TEST_CASE("The arrow keys jump over no control, however wide its neighbours are") {
    Desk game;
    game.Page.Add<InputNavigator>();
    std::vector<Node*> rows;
    for (const auto& [place, width] : {std::pair{Vec2{0, 100}, 600.f}, {{200, 0}, 200.f}, {{0, -100}, 600.f}})
        rows.push_back(&game.AddButton(place, {width, 80}));
    game.Hand.Step(2);
    const auto isFramed = [](Node* row) { return row->Find("chosen_frame") != nullptr; };
    game.Hand.Type(Key::Down);  // shows the frame
    for (size_t i = 0; i < rows.size(); ++i, game.Hand.Type(Key::Down)) {
        for (Node* row : rows) CHECK(isFramed(row) == (row == rows[i]));
    }
}

TEST_CASE("The arrow keys lead from one card to the other, and not to the button below them") {
    Desk game;
    game.Page.Add<InputNavigator>();
    const Node &left = game.AddButton({-260, 0}, {480, 500}), &right = game.AddButton({260, 0}, {480, 500});
    const Node &back = game.AddButton({0, -310}, {300, 90}), &outer = game.AddButton({-640, 100}, {180, 300});
    game.Hand.Step(2);
    game.Hand.Type(Key::Down);  // shows the frame
    for (const auto& [key, next] : {std::pair{Key::Right, &left},
                                    {Key::Right, &right},
                                    {Key::Left, &left},
                                    {Key::Left, &outer},
                                    {Key::Down, &back}}) {  // also from a card that isn't above it
        game.Hand.Type(key);
        CHECK(next->Find("chosen_frame"));
    }
}

TEST_CASE("a slider with steps reports the final value") {
    Desk game;
    auto& slider = game.AddBox({}).Add<Engine::Slider>();
    slider.Max = 35;
    auto& snap = slider.GetNode().Add<SnapSlider>();
    std::vector<float> told;
    const auto listening = snap.onValueChanged.Subscribe([&](auto&, float value) { told.push_back(value); });
    game.Hand.Step();
    slider.Set(14);
    CHECK(told == std::vector<float>{10, 10});  // the event is raised twice, and reports the corrected value both times
    for (const auto& [wanted, got] : {std::pair{15.f, 20.f}, {25.f, 20.f}, {26.f, 30.f}, {35.f, 35.f}}) {
        slider.Set(wanted);
        CHECK(slider.Value == got);
    }
}

TEST_CASE("a swipe needs a minimum length and has one direction") {
    Desk game;
    auto& swipes = game.AddBox({}, {900, 900}, "area").Add<SwipeDetector>();
    swipes.GetNode().Add<Engine::Image>();
    std::string told;
    Base::Subscriptions listening;
    for (const auto& [event, letter] : {std::pair{&SwipeDetector::OnSwipeLeft, 'l'},
                                        {&SwipeDetector::OnSwipeRight, 'r'},
                                        {&SwipeDetector::OnSwipeUp, 'u'},
                                        {&SwipeDetector::OnSwipeDown, 'd'}}) {
        listening += (swipes.*event).Subscribe([&told, letter = letter](auto&, int) { told += letter; });
    }
    game.Hand.Step();
    for (const Engine::PixelPoint way :
         {Engine::PixelPoint{90, 0}, {150, 20}, {-150, 20}, {0, 120}, {120, 120}, {10, -120}})
        game.Hand.Drag("area", way);
    CHECK(told == "rluud");
}

TEST_CASE("a money counter shows one character in each field") {
    for (const auto& [fields, value, text] : {std::tuple{6, 1234.7f, "¥1234"},
                                              {4, 1234.7f, "1234"},
                                              {3, 1234.7f, "999"},
                                              {6, -50.5f, "¥-51"},
                                              {6, 0.f, "¥0"}}) {
        CAPTURE(value);
        Desk game;
        auto& counter = game.Page.Add<MoneyCounterDisplay>([&, count = fields](auto& one) { one.fieldCount = count; });
        counter.DisplayValue(value, true);
        game.Hand.Step();
        CHECK(counter.GetText() == text);
    }
}

TEST_CASE("a money counter reaches its value in real time, and never goes beyond it") {
    Desk game;
    auto& counter = game.Page.AddTemplate<MoneyCounterDisplay>("widgets/money_counter");
    counter.DisplayValue(0, true);
    game.Hand.Step();
    game.Scene.Clock.Scale = 5;
    counter.DisplayValue(1000, false);
    game.Hand.Step(37);
    CHECK(counter.GetText() != "¥1000");
    game.Hand.Step();
    CHECK(counter.GetText() == "¥1000");
}

TEST_CASE("a toggle group reports once which toggle became active") {
    Desk game;
    auto& group = game.AddBox({}).Add<ExtendedToggleGroup>();
    for (int i = 0; i < 3; ++i) group.toggles.emplace_back(game.AddBox({}).Add<Engine::Toggle>());
    std::vector<size_t> told;
    const auto listening =
        group.OnToggleActivate.Subscribe([&](auto&, const auto& next) { told.push_back(next.Index); });
    game.Hand.Step();
    CHECK(group.toggles[0]->On);
    group.SetActive(2);
    group.SetActive(2);
    group.toggles[1]->Click();
    CHECK(told == std::vector<size_t>{2, 1});
    CHECK((!group.toggles[0]->On && group.toggles[1]->On && !group.toggles[2]->On));
}

TEST_CASE("a column reports how much of it has been scrolled") {
    Desk game;
    Node& view = game.AddBox({}, {400, 400}, "view");
    Node& content = view.AddChild("content");
    content.SetSize({400, 2000});
    auto& scroll = view.Add<ScrollTest>([&](ScrollTest& made) { made.content = content; });
    game.Hand.Step();
    CHECK(scroll.GetVerticalNormalizedPosition() == 1);
    scroll.SetVerticalNormalizedPosition(0.25f);
    CHECK(content.GetPosition().Y == 1200);
    CHECK(scroll.GetVerticalNormalizedPosition() == 0.25f);
    content.SetSize({400, 300});
    game.Hand.Step();
    CHECK(scroll.GetVerticalNormalizedPosition() == 0);
}

TEST_CASE("the exit from an online game appears after real seconds, even while its time is paused") {
    Desk game;
    auto& menu = game.Page.AddTemplate<MultiplayerLeaveMenu>("widgets/leave_menu");
    game.Hand.Step();
    game.Scene.Clock.Scale = 0;
    menu.TimedLeaveLock();
    menu.GetNode().SetActive(false);  // closing the menu doesn't unlock its exit button
    game.Hand.Wait(2);
    menu.GetNode().SetActive(true);
    game.Hand.Wait(2.9f);
    CHECK(!menu.toMenuButton->Interactable);
    CHECK(menu.unlockProgressImage->Fill == 0);
    game.Hand.Wait(0.2f);
    CHECK(menu.toMenuButton->Interactable);
}

TEST_CASE("prices are readable on any landscape, and stand out if the player can't pay") {
    Desk game;
    const Engine::Color dark{0.2f, 0.1f, 0.1f, 1}, red{1, 0, 0, 1};
    auto& tip = game.Page.AddTemplate<UITooltip>("widgets/price_tooltip");
    tip.CanAfford = false;
    game.Hand.Step();
    CHECK(tip.PriceText->Tint == Engine::Colors::White);  // the price isn't coloured, because no level is open
    game.Scene.Members.Add<LevelTextColors>(LevelTextColors{dark, Engine::Colors::White, red});
    tip.Show();
    CHECK(tip.PriceText->Tint == red);
    CHECK(tip.TooltipActionText->Tint == dark);
    tip.IgnoreSnowColors = true;
    tip.Show();
    CHECK(tip.TooltipActionText->Tint == Engine::Colors::White);
}

TEST_CASE("large texts can be switched on and off") {
    Desk game;
    auto& label = game.AddBox({10, 10}).Add<Engine::Label>();
    auto& changer = label.GetNode().Add<AccessibilityTextChanger>([](AccessibilityTextChanger& made) {
        made.fontSize = 50;
        made.offset = {0, 5};
    });
    game.Hand.Step();
    CHECK(label.FontSize == 32);
    Settings::LargeTexts.Set(true);
    changer.UpdateText();
    changer.UpdateText();
    CHECK(label.FontSize == 50);
    CHECK(label.GetNode().GetPosition() == Vec2{10, 15});
    changer.ResetToOriginal();
    CHECK(label.FontSize == 32);
    CHECK(label.GetNode().GetPosition() == Vec2{10, 10});
}

TEST_CASE("a chart fills its whole rectangle") {
    Desk game;
    auto& chart = game.AddBox({}, {700, 200}).Add<MeshLineChart>();
    chart.lineWidth = 4;
    chart.pointSize = 0;
    chart.UpdateRanges(MeshLineChart::ScaleType::Linear);  // without data, this call changes nothing
    CHECK(chart.ranges.upper == 0);
    chart.GenerateMesh();
    CHECK(game.TakeLines("without any data") == 1);
    chart.AddLineData({0, 5, 10}, {});
    chart.AddLineData({10, 20}, {});
    CHECK(game.TakeLines("Value sets of different lengths not allowed") == 1);
    chart.AddLineData({7, 7, -10}, {});
    chart.UpdateRanges(MeshLineChart::ScaleType::Linear);
    CHECK(chart.ranges.lower == -10);
    CHECK(chart.ranges.upper == 10);
    chart.GenerateMesh();
    chart.GenerateMesh();  // replaces the mesh of the first call
    CHECK(chart.Mesh.GetPoints().size() == 24);
    // The line's centre is at the value, so its edge is half a line width higher.
    const Engine::Rect bounds = chart.Mesh.GetBounds();
    CHECK(bounds.Min.X == doctest::Approx(-350).epsilon(0.01));
    CHECK(bounds.Max.X == doctest::Approx(350).epsilon(0.01));
    CHECK(bounds.Min.Y == doctest::Approx(-100));
    CHECK(bounds.Max.Y == doctest::Approx(104));

    chart.ClearData();
    CHECK(chart.Mesh.GetPoints().size() == 24);
    chart.circleSize = 10;
    chart.AddLineData({5}, {});
    chart.SetFixedRange(0, 10);
    chart.GenerateMesh();
    CHECK(chart.Mesh.GetBounds().Centre().X == doctest::Approx(-350));
    CHECK(chart.Mesh.GetBounds().Centre().Y == doctest::Approx(0).epsilon(0.01));
}
