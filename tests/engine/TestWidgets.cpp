#include <fstream>
#include <functional>
#include <random>

#include "engine/app/Clipboard.hpp"
#include "engine/input/ClickGuard.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/InputAction.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/input/TouchMask.hpp"
#include "engine/motion/Entrance.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/Image.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Poses.hpp"
#include "engine/text/Label.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/Canvas.hpp"
#include "engine/ui/DropDown.hpp"
#include "engine/ui/List.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Stack.hpp"
#include "engine/ui/TextField.hpp"
#include "engine/ui/Toggle.hpp"
#include "engine/ui/Wheel.hpp"
#include "tests/ReadNumber.hpp"
#include "tests/Test.hpp"
#include "tests/engine/Game.hpp"
#include "tools/gallery/Stage.hpp"

using namespace Engine;

namespace {

// A screen with the game's real widgets, on which a pixel is two units wide.
struct Screenful : Game {
    Screenful() : Game(false, true), Canvas(App.OpenEmptyScene("screen").GetRoot().AddChild()) {
        Canvas.Add<Engine::Canvas>();
        Hand.Step();
    }
    template <class T>
    T& Add(std::string_view layout, std::string id, Vec2 place) {
        Node& node = Canvas.AddTemplate(std::string("widgets/").append(layout), std::move(id));
        node.SetAnchors({0, 0}, {0, 0});
        node.SetPosition(place);
        return node.Require<T>();
    }
    Node& Canvas;
    std::string Heard;  // the events that the widgets have raised, in order
    Base::Subscriptions Listening;
    template <class Event>
    void Hear(Event& event, const std::string& name) {
        Listening += event.Subscribe([this, name](auto&, const auto& value) {
            if constexpr (std::is_same_v<std::decay_t<decltype(value)>, PointerEvent>) {
                Heard += name + " ";
            } else if constexpr (std::is_same_v<std::decay_t<decltype(value)>, std::string>) {
                Heard += name + ":" + value + " ";
            } else {
                Heard += name + ":" + std::to_string(static_cast<int>(value)) + " ";
            }
        });
    }
    std::string Told() { return std::exchange(Heard, ""); }
};

}  // namespace

namespace {

// Two buttons at the same place, of which the second one is hidden, in front of a clickable background.
struct Changing : Screenful {
    Button &First = Add<Button>("button", "first", {480, 540}), &Second = Add<Button>("button", "second", {480, 540});
    Label& Words = *First.GetNode().GetAllBelow<Label>().front();
    PixelPoint Place;
    Changing() {
        Node& land = Canvas.AddChild("land");
        land.SetIndex(0);
        land.SetAnchors({0, 0}, {1, 1});
        Hear(land.Add<Touchable>().Clicked, "land");
        Hear(First.Clicked, "first");
        Hear(Second.Clicked, "second");
        Words.Text = "Begin";
        Second.GetNode().SetActive(false);
        Place = Hand.FindVisibleCentre("first");
        Hand.Wait(1);
    }
    std::string Tap(PixelPoint at) {
        Hand.Press(at);
        Hand.Release(at);
        return Told();
    }
};

}  // namespace

TEST_CASE("a click doesn't reach widgets that have just appeared, moved or changed") {
    struct Case {
        const char* What;
        std::function<void(Changing&)> Change;
        const char* Heard;  // the button that receives a click once the player has seen the change
    };
    const auto show = [](Button& button, bool isShown) { button.GetNode().SetActive(isShown); };
    const Case cases[] = {
        {"the button's text changes", [](auto& screen) { screen.Words.Text = "Buy!"; }, "first "},
        {"the button offers the next item with the same text", [](auto& screen) { ++screen.First.Turn; }, "first "},
        {"another button appears over it", [&](auto& screen) { show(screen.Second, true); }, "second "},
        {"the button disappears", [&](auto& screen) { show(screen.First, false); }, "land "},
        {"the button shrinks",
         [](auto& screen) {
             screen.First.GetNode().SetSize({20, 20});
         },
         "land "},
        {"the next row moves up",
         [&](auto& screen) {
             screen.First.GetNode().Destroy();
             screen.Second.GetNode().SetPosition({480, 540});
         },
         "second "},
    };
    for (const Case& one : cases) {
        for (const bool wasThere : {true, false}) {  // whether the pointer was already over the button
            CAPTURE(one.What);
            CAPTURE(wasThere);
            Changing screen;
            const PixelPoint at = screen.Place + PixelPoint{30, 12};
            if (std::string(one.What) == "the next row moves up") {
                screen.Second.GetNode().SetPosition({480, 340});
                show(screen.Second, true);
            }
            screen.Hand.Wait(1);
            const std::string before = screen.Tap(at);
            CHECK(before == "first ");
            if (!wasThere) screen.Tap({900, 20});
            one.Change(screen);
            screen.Hand.Wait(wasThere ? 0.35f : 0.15f);
            CHECK(screen.Tap(at + PixelPoint{3, 2}) == "");
            screen.Hand.Wait(0.35f);
            CHECK(screen.Tap(at) == one.Heard);
        }
    }
}

TEST_CASE("unmoved widgets, and those that move as expected, accept clicks immediately") {
    Changing screen;
    for (int i = 0; i < 5; ++i) {
        screen.Words.Text = "+ $ " + std::to_string(1200 - i);  // the text changes continuously, like a price
        if (i == 0) screen.Hand.Wait(1);
        CHECK(screen.Tap(screen.Place) == "first ");
    }
    screen.Words.Text = "Sell!";
    for (int i = 0; i < 3; ++i) screen.App.Step(5);  // 15 seconds in only three frames, which is enough time to react
    CHECK(screen.Tap(screen.Place) == "first ");

    screen.Hand.Press(screen.Place);
    screen.Words.Text = "To town";  // changing the text of a pressed button cancels the click
    screen.Hand.Wait(1);
    screen.Hand.Release(screen.Place);
    CHECK(screen.Told() == "");

    // The button moves to a place where there was only the background before.
    for (int i = 0; i < 30; ++i) {
        screen.First.GetNode().SetPosition({480.f + 20 * i, 540});
        screen.Hand.Step();
    }
    CHECK(screen.Tap(screen.Hand.FindVisibleCentre("first")) == "first ");
    screen.Second.GetNode().SetActive(true);
    CHECK_NOTHROW(screen.Second.ClickByKey());  // keyboard shortcuts work although clicks are still ignored
    CHECK(screen.Told() == "second ");
}

TEST_CASE("a click counts for the widget that was visible when the finger went down") {
    Changing screen;
    screen.Hand.Press(screen.Place);
    screen.Second.GetNode().SetActive(true);  // appears over the pressed button
    screen.Hand.Step();
    screen.Hand.Release(screen.Place);
    CHECK(screen.Told() == "first ");

    // Simulates a slow machine: the button has already moved on, but the player still sees and clicks it at its old
    // place. The click must count.
    screen.Second.GetNode().SetActive(false);
    screen.Hand.FrameSeconds = 0.2f;
    PixelPoint seen;
    for (const float x : {780.f, 1080.f, 1380.f}) {
        screen.Hand.Step();
        seen = screen.Hand.FindVisibleCentre("first");
        screen.First.GetNode().SetPosition({x, 540});
    }
    CHECK(screen.Tap(seen) == "first ");
}

TEST_CASE("on a slow machine, impatient presses don't reach what the first one opens") {
    Changing screen;
    screen.Hand.FrameSeconds = 0.4f;
    screen.Hand.Wait(1);
    const auto opening = screen.First.Clicked.Subscribe([&](auto&, auto&) { screen.Second.GetNode().SetActive(true); });
    for (int i = 0; i < 3; ++i) {
        screen.App.Input.Push({.What = InputEvent::Kind::Press, .Position = screen.Place});
        screen.App.Input.Push({.What = InputEvent::Kind::Release, .Position = screen.Place});
    }
    screen.Hand.Step(8);
    CHECK(screen.Told() == "first ");
}

TEST_CASE("a click beside a round widget that moves slowly reaches what is behind it") {
    Changing screen;
    Node& ball = screen.Canvas.AddChild("ball");
    screen.Hear(ball.Add<Touchable>([](Touchable& one) {
                        one.Shape = Touchable::Form::Circle;
                        one.Radius = 50;
                    })
                    .Clicked,
                "ball");
    const auto move = [&] {
        for (int i = 0; i < 60; ++i) {
            ball.SetPosition(ball.GetPosition() + Vec2{0, 0.5f});
            screen.Hand.Step();
        }
        return *screen.App.Pointers.FindVisibleCentre(ball);
    };
    CHECK(screen.Tap(move()) == "ball ");
    const float corner = 46 * static_cast<float>(screen.App.Screen.Height) / 1080;
    CHECK(screen.Tap(move() + PixelPoint{corner, corner}) == "land ");
}

TEST_CASE("touches reach what is behind an interruption until the player has noticed it") {
    for (const float frame : {1 / 60.f, 0.2f}) {
        Changing screen;
        screen.Hand.FrameSeconds = frame;
        Node& words = screen.Canvas.AddChild("words");
        words.SetAnchors({0, 0}, {1, 1});
        screen.Hear(words.Add<Touchable>().Clicked, "words");
        words.Add<Interruption>();
        screen.Hand.Wait(0.4f);
        CHECK(screen.Tap(screen.Place) == "first ");
        screen.Hand.Press(screen.Place);
        screen.Hand.Wait(2);
        screen.Hand.Release(screen.Place);
        // The button is clicked, because the press began before the player noticed the interruption.
        CHECK(screen.Told() == "first ");
        screen.Hand.Wait(1);
        CHECK(screen.Tap(screen.Place) == "words ");
        // A tap always clicks one of the two buttons, however long the message has been visible.
        for (int tenths = 5; tenths < 14; ++tenths) {
            words.SetActive(false);
            screen.Hand.Wait(2);
            words.SetActive(true);
            screen.Hand.Wait(static_cast<float>(tenths) / 10);
            CAPTURE(tenths);
            CHECK(screen.Tap(screen.Place) != "");
        }
    }
}

// Simulates a person who decides by what is visible, but clicks a moment later, often twice. The screen may have
// changed in the meantime.
TEST_CASE("late and double clicks only affect what the player has seen") {
    std::mt19937 random(ReadSeed(40, "PERSON"));
    const auto below = [&](int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); };
    Screenful screen;
    const char* words[] = {"Buy", "Sell", "OK", "To town"};
    std::vector<Button*> buttons;
    std::string heard;
    Base::Subscriptions listening;
    const auto getWords = [](Button& button) -> Label& { return *button.GetNode().GetAllBelow<Label>().front(); };
    const auto describe = [&](Button& button) { return button.GetNode().GetId() + getWords(button).Text; };
    const auto somewhere = [&] { return Vec2{400.f + 240 * below(3), 400.f + 70 * below(2)}; };
    for (int i = 0; i < 6; ++i) {
        Button& button = screen.Add<Button>("button", std::to_string(i), somewhere());
        buttons.push_back(&button);
        listening += button.Clicked.Subscribe([&](auto&, auto&) { heard += describe(button); });
    }
    const auto change = [&] {
        Button& button = *buttons[below(6)];
        const int how = below(3);
        if (how == 0) button.GetNode().SetActive(!button.GetNode().IsActive());
        if (how == 1) getWords(button).Text = words[below(4)];
        if (how == 2) button.GetNode().SetPosition(somewhere());
    };
    int count = 0, missed = 0;
    for (int i = 0; i < 3000; ++i) {
        CAPTURE(i);
        screen.Hand.Wait(below(2) ? 0.6f : 0.1f);
        const Vec2 place = somewhere();
        const PixelPoint at{place.X / 2 + below(80) - 40, place.Y / 2 + below(16) - 8};
        const Touchable* under = screen.App.Pointers.FindAt(at);
        const std::string seen = under ? describe(under->GetNode().Require<Button>()) : "";
        bool isStill = true;
        const auto live = [&](int frames) {
            for (; frames > 0; --frames) {
                screen.Hand.Step();
                if (below(6)) continue;
                change();
                isStill = false;
            }
        };
        live(4 + below(10));
        for (int presses = 1 + below(2); presses > 0; --presses) {
            heard.clear();
            screen.Hand.Press(at);
            live(below(3));
            screen.Hand.Release(at);
            if (!heard.empty()) REQUIRE(heard == seen);
            count += !seen.empty();
            missed += isStill && heard != seen;
            live(below(8));
        }
    }
    CHECK(count > 1000);
    CHECK(missed < count / 50);  // clicks are only ignored shortly after a change, so few may be missed
}

TEST_CASE("a button shows its state in all its parts, and keeps colours that were set by code") {
    Screenful game;
    Button& button = game.Add<Button>("button", "buy", {400, 400});
    const Image& image = button.GetNode().Require<Image>();
    Label& label = *button.GetNode().Find<Label>("label");
    const auto sprite = [&](const char* path) { return game.App.Resources.GetSprite(path); };
    const float height = label.GetNode().GetPosition().Y;
    const PixelPoint point = game.Hand.FindVisibleCentre("buy");
    game.Hand.Wait(0.5f);

    game.Hand.Press(point);
    CHECK(button.GetState() == Control::State::Pressed);
    CHECK(image.Picture == sprite("ui/button_wood_pressed"));
    CHECK(label.GetNode().GetPosition().Y < height);
    game.Hand.Release(point);
    CHECK(image.Picture == sprite("ui/button_wood_hover"));
    CHECK(label.GetNode().GetPosition().Y == height);

    button.Interactable = false;
    game.Hand.Step();
    CHECK(image.Picture == sprite("ui/button_wood_disabled"));
    label.Tint = {1, 0, 0, 1};  // as the game does for a price that the player can't afford
    game.Hand.Step(2);
    button.Interactable = true;
    game.Hand.Step();
    CHECK(label.Tint == Color{1, 0, 0, 1});
}

TEST_CASE("in a toggle group the others are switched off first") {
    Screenful game;
    Node& group = game.Canvas.AddChild("tabs");
    group.Add<ToggleGroup>();
    Toggle* tabs[3];
    for (int i = 0; i < 3; ++i) {
        tabs[i] = &group.AddTemplate("widgets/tab", "tab" + std::to_string(i)).Require<Toggle>();
        tabs[i]->GetNode().SetPosition({static_cast<float>(i) * 250, 0});
        game.Hear(tabs[i]->Changed, std::to_string(i));
    }
    tabs[0]->On = true;
    game.Hand.Step();
    CHECK(game.Told() == "");
    game.Hand.Click("tab2");
    CHECK(game.Told() == "0:0 2:1 ");
    game.Hand.Click("tab2");  // clicking the selected tab doesn't deselect it
    CHECK(game.Told() == "");
    tabs[1]->On = true;  // a change by code raises no event, but still deselects the other tab
    game.Hand.Step();
    CHECK(game.Told() == "");
    CHECK_FALSE(tabs[2]->On);
}

TEST_CASE("a slider follows the finger in steps and reports each change once") {
    Screenful game;
    Slider& slider = game.Add<Slider>("slider", "tax", {500, 400});
    slider.Max = 3;
    slider.Whole = true;
    game.Hear(slider.Changed, "tax");
    game.Hand.Step();
    const PixelPoint middle = game.Hand.FindVisibleCentre("tax");
    game.Hand.Drag(middle, middle + PixelPoint{400, 0});  // drags beyond the slider's end
    CHECK(game.Told() == "tax:2 tax:3 ");
    slider.Value = 0;
    game.Hand.Step();
    CHECK(game.Told() == "");
    CHECK(slider.GetNode().Find("knob")->GetPosition().X == doctest::Approx(22));
}

TEST_CASE("a text field counts UTF-16 units, filters digits, and ends with Return, Escape or a click elsewhere") {
    Screenful game;
    TextField& field = game.Add<TextField>("text_field", "name", {400, 400});
    game.Hear(field.Changed, "changed");
    game.Hear(field.Ended, "ended");
    const auto typed = [&](const char* text) {
        game.Hand.Click("name");
        game.Hand.Type(text);
        game.Hand.Type(Key::Return);
        game.Hand.Wait(0.3f);  // otherwise the next click would be a double click, which selects everything
        return game.Told();
    };
    field.MostUnits = 5;
    CHECK(typed("Anna\n小明") == "changed:Anna小 ended:Anna小 ");
    field.Text.clear();
    CHECK(typed("abc🛢🛢") ==
          "changed:abc🛢 ended:abc🛢 ");  // each of these symbols consists of two UTF-16 units
    field.Text.clear();
    field.DigitsOnly = true;
    CHECK(typed("7x１2") == "changed:712 ended:712 ");

    field.DigitsOnly = false;
    game.Hand.Click("name");
    game.Hand.Type(Key::Backspace);
    game.Hand.Type(Key::Home);
    game.Hand.Type("é");
    CHECK(game.Told() == "changed:71 changed:é71 ");
    game.Hand.Hold(Key::LeftCtrl, true);
    for (const Key key : {Key::A, Key::X, Key::V, Key::V}) game.Hand.Type(key);
    game.Hand.Hold(Key::LeftCtrl, false);
    CHECK(game.Told() == "changed: changed:é71 changed:é71é7 ");
    game.Hand.Type(Key::Escape);
    CHECK(game.Told() == "changed:712 ended:712 ");

    game.Hand.Wait(0.5f);  // a second click without a pause would select the whole text
    game.Hand.Click("name");
    game.App.Input.Push({.What = InputEvent::Kind::Composing, .Typed = "you"});
    game.Hand.Step();
    CHECK(field.label->Text == "712you");
    game.Hand.Type(Key::Backspace);  // handled by the input method, not by the text field
    game.Hand.Type("油");
    CHECK(game.Told() == "changed:712油 ");
    game.Hand.Click(PixelPoint{5, 5});
    CHECK(game.Told() == "ended:712油 ");
}

TEST_CASE("a list with thousands of entries has few rows, reuses them, and clicks reach the right entry") {
    Screenful game;
    List& list = game.Add<List>("list", "offers", {600, 500});
    std::vector<std::string> names;
    for (int i = 0; i < 5000; ++i) names.push_back("offer " + std::to_string(i));
    std::string bought;
    const auto fill = [&](ListRow& row, size_t i) {
        row.Get<Label>("label").Text = names[i];
        row.Listen(row.Get<Toggle>(".").Clicked, [&, i] { bought += names[i] + ";"; });
    };
    list.Show(names.size(), fill);
    CHECK(list.content->ChildCount() <= 9);
    game.Hand.Step(2);
    game.Hand.Click("offers/2");
    CHECK(bought == "offer 2;");

    // Swiping over a row doesn't click it. After the swipe, the list continues to move and gradually stops.
    bought.clear();
    game.Hand.Drag("offers/4", {0, 100}, 5);
    const float atRelease = list.GetOffset();
    CHECK(atRelease >= 200);  // the distance of the drag: 100 pixels are 200 units
    game.Hand.Wait(2);
    CHECK(list.GetOffset() > atRelease + 50);
    CHECK_FALSE(list.IsMoving());
    CHECK(bought == "");

    list.ScrollToRow(4000);
    game.Hand.Step();
    CHECK(list.GetRow(4001)->Get<Label>("label").Text == "offer 4001");
    game.Hand.Click("offers/4001");
    CHECK(bought == "offer 4001;");  // the click counts exactly once, although the row was reused

    names.resize(3);
    list.Show(names.size(), fill);
    game.Hand.Step();
    CHECK(list.GetOffset() == 0);
    CHECK(list.GetRange() == 0);
    CHECK(list.GetRow(2) != nullptr);
    CHECK(list.GetRow(3) == nullptr);
    list.Show(0, {});
    CHECK(list.GetRow(0) == nullptr);  // removed rows no longer exist, so they can't be clicked
}

TEST_CASE("a wheel stops at a row and reports each row that it passes") {
    Screenful game;
    Wheel& wheel = game.Add<Wheel>("wheel", "wagons", {600, 500});
    const auto fill = [](ListRow& row, size_t i) { row.Get<Label>("label").Text = std::to_string(i); };
    wheel.Show(6, fill);
    wheel.JumpTo(1);
    game.Hear(wheel.Started, "started");
    game.Hear(wheel.ClosestChanged, "closest");
    game.Hear(wheel.Targeted, "to");
    game.Hear(wheel.Snapped, "at");
    game.Hand.Step();
    const PixelPoint middle = game.Hand.FindVisibleCentre("wagons");
    game.Hand.Press(middle);
    for (int i = 1; i <= 28; ++i) game.Hand.Move(middle + PixelPoint{0, static_cast<float>(i)});
    game.Hand.Step(30);  // the finger rests before it is lifted, so the list stops immediately
    game.Hand.Release(middle + PixelPoint{0, 28});
    CHECK(wheel.IsSettling());
    game.Hand.Wait(1);
    CHECK(game.Told() == "started:1 closest:2 to:2 at:2 ");
    wheel.Show(7, fill);  // shows a list with one more item
    wheel.TurnTo(6);
    game.Hand.Wait(1);
    CHECK(wheel.GetClosest() == 6);
    game.Told();
    game.Hand.Click(game.Hand.FindVisibleCentre("wagons/5"));
    game.Hand.Wait(1);
    CHECK(game.Told() == "started:6 to:5 closest:5 at:5 ");
}

TEST_CASE("a drop-down isn't clipped by its list, and a click elsewhere only closes it") {
    Screenful game;
    Node& box = game.Canvas.AddChild("box");
    box.SetSize({400, 80});
    box.SetClips(true);
    DropDown& menu = box.AddTemplate("widgets/drop_down", "menu").Require<DropDown>();
    menu.Options = {"Easy", "Normal", "Hard"};
    Button& other = game.Add<Button>("button", "other", {200, 200});
    game.Hear(menu.Changed, "menu");
    game.Hear(other.Clicked, "other");
    game.Hand.Step();
    game.Hand.Click("menu");
    game.Hand.Step();
    game.Hand.Click("list/2");
    CHECK(game.Told() == "menu:2 ");
    game.Hand.Step();
    CHECK(menu.label->Text == "Hard");
    game.Hand.Click("menu");
    CHECK(menu.IsOpen());
    CHECK_THROWS(game.Hand.Click("other"));
    game.Hand.Click(PixelPoint{5, 5});
    CHECK_FALSE(menu.IsOpen());
    game.Hand.Click("other");
    CHECK(game.Told() == "other ");
    game.Hand.Click("menu");
    menu.GetNode().Destroy();
    game.Hand.Step(2);
    game.Hand.Click("other");  // works because the menu's backdrop has disappeared with the menu
}

TEST_CASE("the keys choose from an open drop-down, and Escape closes it without a choice") {
    Screenful game;
    DropDown& menu = game.Canvas.AddTemplate("widgets/drop_down", "menu").Require<DropDown>();
    for (int i = 0; i < 12; ++i) menu.Options.push_back(std::to_string(i));
    game.Hear(menu.Changed, "menu");
    game.Hand.Step();
    struct {
        std::vector<Key> Keys;
        const char* Told;
    } const cases[] = {
        {{Key::Up, Key::Return}, ""},
        {{Key::Down, Key::Down, Key::Up, Key::Return}, "menu:1 "},
        {{Key::Down, Key::Escape}, ""},
        {{Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::Down, Key::KeypadEnter}, "menu:8 "}};
    for (const auto& [keys, told] : cases) {
        menu.Open();
        game.Hand.Step(2);
        for (const Key key : keys) game.Hand.Type(key);
        CHECK(game.Told() == told);
        CHECK_FALSE(menu.IsOpen());
    }
}

TEST_CASE("Ctrl and the wheel simulate a pinch") {
    Screenful game;
    const PixelPoint place{520, 300};
    game.Hand.Hold(Key::LeftCtrl, true);
    game.Hand.Turn(place, 3);
    REQUIRE(game.App.Input.GetTouches().size() == 2);
    CHECK(game.App.Input.GetWheel() == Vec2{});
    const auto spread = [&] {
        const auto& fingers = game.App.Input.GetTouches();
        return (fingers[0].Position - fingers[1].Position).Length();
    };
    const float before = spread();
    game.Hand.Step(2);
    REQUIRE(game.App.Input.GetTouches().size() == 2);
    CHECK(spread() / before == doctest::Approx(1.52f).epsilon(0.01));
    game.Hand.Wait(0.5f);
    CHECK(game.App.Input.GetTouches().empty());
}

TEST_CASE("hotkeys click buttons, except while typing or if the button is covered") {
    Screenful game;
    Button& buy = game.Add<Button>("button", "buy", {400, 400});
    game.Add<TextField>("text_field", "chat", {400, 200});
    game.Hear(buy.Clicked, "buy");
    InputAction action;
    action.Keys = {Key::W, Key::MouseRight};
    const auto press = [&](Key key = Key::W) {
        game.Hand.Hold(key, true);
        game.App.Input.Push({.What = InputEvent::Kind::KeyUp, .Pressed = key});
        game.Hand.Step();
        action.Read(game.App);
        if (action.WasReleased) buy.ClickByKey();
        return game.Told();
    };
    CHECK(press() == "buy ");
    {
        const InputAction::Suspension lesson = action.Suspend(), other = action.Suspend();
        CHECK(press() == "");
    }
    CHECK(press() == "buy ");
    game.Hand.Click("chat");
    CHECK(press() == "");
    CHECK(press(Key::MouseRight) == "");
    game.Hand.Type(Key::Return);
    Node& popup = game.Canvas.AddTemplate("widgets/modal_window");
    game.Hand.Step();
    CHECK(press() == "");
    popup.Destroy();
    buy.GetNode().SetOrder(5000);  // even a very high order must not cover a popup of the overlay
    Node& layer = game.App.GetOverlay().GetRoot().AddChild();
    layer.Add<Canvas>();
    layer.AddTemplate("widgets/modal_window");
    game.Hand.Step();
    CHECK(press() == "");
    layer.Destroy();
    buy.Interactable = false;
    CHECK(press() == "");
    buy.Interactable = true;
    CHECK(press() == "buy ");
}

TEST_CASE("an action bound to the mouse also reacts to fingers, in the frame of the release") {
    Game game;
    InputAction confirm;
    confirm.Keys = {Key::MouseLeft};
    game.Hand.Press({100, 100}, 3);
    confirm.Read(game.App);
    CHECK((confirm.WasPressed && confirm.IsPressed));
    game.Hand.Release({100, 100}, 3);
    confirm.Read(game.App);
    CHECK((confirm.WasReleased && !confirm.IsPressed));
    REQUIRE(game.App.Input.GetTouches().size() == 1);
    CHECK(game.App.Input.GetTouches()[0].Phase == TouchPhase::Ended);
    game.Hand.Step();
    CHECK(game.App.Input.GetTouches().empty());
}

TEST_CASE("Escape only leaves the text field") {
    Screenful game;
    game.Add<TextField>("text_field", "name", {400, 400});
    InputAction cancel;
    cancel.Keys = {Key::Escape};
    const auto escapes = [&] {
        game.Hand.Hold(Key::Escape, true);
        cancel.Read(game.App);
        const bool heard = cancel.WasPressed;
        game.Hand.Hold(Key::Escape, false);
        return heard;
    };
    game.Hand.Click("name");
    CHECK_FALSE(escapes());
    CHECK(escapes());
}

TEST_CASE("widgets work on a canvas in the world, and count as user interface") {
    Screenful game;
    Node& world = game.App.OpenEmptyScene("world").GetRoot();
    world.AddChild("camera").Add<Camera>();
    Node& sign = world.AddChild("sign");
    sign.Add<Canvas>([](Canvas& canvas) { canvas.InWorld = true; });
    sign.SetPosition({5, -3});
    sign.SetScale(1 / 16.f);
    Button& button = sign.AddTemplate("widgets/button", "upgrade").Require<Button>();
    Node& rock = world.AddChild("rock");
    rock.Add<Touchable>([](Touchable& one) { one.HitSize = {2, 2}; });
    game.Hear(button.Clicked, "upgrade");
    game.Hand.Step();
    game.Hand.Click("upgrade");
    game.Hand.Click(Vec2{5 + 8, -3});  // the right half of the button
    game.Hand.Click(Vec2{5 + 9, -3});  // just outside the button
    CHECK(game.Told() == "upgrade upgrade ");
    CHECK(game.App.Pointers.IsOverInterface(game.Hand.ToPixels({5, -3})));
    CHECK_FALSE(game.App.Pointers.IsOverInterface(game.Hand.ToPixels({0, 0})));
    CHECK(game.App.Pointers.FindUnder<Touchable>(game.Hand.ToPixels({0, 0})) == rock.Get<Touchable>());
}

TEST_CASE("a canvas fits the safe area and its maximum aspect ratio") {
    struct Case {
        int Width, Height;
        Rect Safe;
        Rect Expected;  // in pixels
        float Scale;
    };
    const Case cases[] = {
        {2400, 1080, {{0, 0}, {2400, 1080}}, {{0, 0}, {2400, 1080}}, 1},
        {3200, 1080, {{0, 0}, {3200, 1080}}, {{320, 0}, {2880, 1080}}, 1},
        {1920, 1440, {{0, 0}, {1920, 1440}}, {{0, 0}, {1920, 1440}}, 1},
        {2400, 1080, {{100, 0}, {2300, 540}}, {{560, 0}, {1840, 540}}, 0.5f},
    };
    Screenful game;
    for (const Case& one : cases) {
        game.App.Screen.Width = one.Width;
        game.App.Screen.Height = one.Height;
        game.App.Screen.SafeArea = one.Safe;
        game.Hand.Step();
        CHECK(game.Canvas.GetTransform().Around(game.Canvas.GetRect()) == one.Expected);
        CHECK(game.Canvas.GetScale().X == one.Scale);
    }
}

TEST_CASE("a mask accepts clicks through its hole only") {
    Screenful game;
    Button& left = game.Add<Button>("button", "left", {400, 400});
    Button& right = game.Add<Button>("button", "right", {1200, 400});
    game.Hear(left.Clicked, "left");
    game.Hear(right.Clicked, "right");
    Node& cover = game.Canvas.AddChild("cover");
    cover.SetAnchors({0, 0}, {1, 1});
    TouchMask& mask = cover.Add<TouchMask>();
    game.Hand.Step();
    CHECK_THROWS(game.Hand.Click("left"));
    mask.Hole = Rect::Around(cover.FromPixels(game.Hand.FindVisibleCentre("left")), {100, 100});
    game.Hand.Click("left");
    CHECK_THROWS(game.Hand.Click("right"));
    right.ClickByKey();
    CHECK(game.Told() == "left ");
}

TEST_CASE("stacks arrange visible children and adjust their size") {
    Screenful game;
    Node& box = game.Canvas.AddChild("box");
    Stack& stack = box.Add<Stack>();
    for (int i = 0; i < 4; ++i) box.AddChild().SetSize({static_cast<float>(20 * (i + 1)), 30});
    box.GetChild(2).SetActive(false);
    stack.Gap = 10;
    stack.Padding = {{5, 6}, {7, 8}};
    stack.FitsLength = stack.FitsWidth = true;
    const auto places = [&] {
        box.ArrangeNow();
        std::string text =
            std::to_string(std::lround(box.GetSize().X)) + "x" + std::to_string(std::lround(box.GetSize().Y));
        for (const int i : {0, 1, 3}) {
            // Adds the child's position to the text.
            const Vec2 place = box.GetChild(static_cast<size_t>(i)).GetPosition();
            text += " " + std::to_string(std::lround(place.X)) + "," + std::to_string(std::lround(place.Y));
        }
        return text;
    };
    struct Case {
        Stack::Way Direction;
        Stack::Side Across;
        int PerLine;
        const char* Expected;
    };
    const Case cases[] = {
        {Stack::Way::Down, Stack::Side::Start, 0, "92x124 15,101 25,61 45,21"},
        {Stack::Way::Right, Stack::Side::Middle, 0, "172x44 15,21 55,21 125,21"},
        {Stack::Way::Left, Stack::Side::Middle, 0, "172x44 155,21 115,21 45,21"},
        {Stack::Way::Down, Stack::Side::Start, 2, "182x84 45,61 135,61 45,21"},
    };
    for (const Case& one : cases) {
        stack.Direction = one.Direction;
        stack.Across = one.Across;
        stack.PerLine = one.PerLine;
        CHECK(places() == one.Expected);
    }
    stack.SetEnabled(false);
    box.GetChild(0).SetPosition({1, 2});
    game.Hand.Step();
    CHECK(box.GetChild(0).GetPosition() == Vec2{1, 2});
}

TEST_CASE("overlaps of rotated rectangles are determined exactly") {
    Screenful game;
    Node& root = game.App.OpenEmptyScene("world").GetRoot();
    const auto add = [&](Vec2 place, float angle, Vec2 size) -> Touchable& {
        Node& node = root.AddChild();
        node.SetPosition(place);
        node.SetAngle(angle);
        return node.Add<Touchable>([&](Touchable& one) { one.HitSize = size; });
    };
    const Touchable& plank = add({0, 0}, 45, {10, 1});
    CHECK(plank.Overlaps(add({3, 3}, 0, {1, 1})));
    CHECK_FALSE(plank.Overlaps(add({3, -3}, 0, {1, 1})));
    CHECK_FALSE(plank.Overlaps(add({3, 0}, 45, {3, 1})));
}

TEST_CASE("a script simulates a mouse and reports the line of an error") {
    Screenful game;
    Button& buy = game.Add<Button>("button", "buy", {400, 400});
    Label& label = *buy.GetNode().Find<Label>("label");
    int clicks = 0;
    game.Listening += buy.Clicked.Subscribe([&](auto&, auto&) { label.Text = std::to_string(++clicks) + " sold"; });
    std::filesystem::create_directories(game.UserFolder);
    const auto file = game.UserFolder / "script.txt";
    std::ofstream(file) << "# buys twice\nclick buy\nclick #200,200\nwait 0.1\nexpect buy/label 2 sold\nclick sell\n";
    CHECK_THROWS_WITH_AS(game.Hand.Play(file), doctest::Contains("script.txt:6: click sell: there is no \"sell\""),
                         std::runtime_error);
    CHECK(clicks == 2);
}

TEST_CASE("screens can be opened and closed a hundred times") {
    Game game(false, true);
    const std::vector<Gallery::Exhibit> pages = Gallery::GetExhibits();
    Gallery::Stage stage(game.App, game.Hand, [](auto&) {});
    for (size_t i = 0; i < 100; ++i) {
        Gallery::Show(stage, pages[i % pages.size()]);
        game.Hand.Step(static_cast<int>(i % 4));
        // Sometimes presses the mouse button on one page and releases it on the next.
        if (i % 3 == 0) game.Hand.Press({static_cast<float>(i * 9), 200});
        if (i % 3 == 1) game.Hand.Release({300, 300});
    }
    game.Hand.Step();
    CHECK(game.App.GetScenes().size() == 2);  // only the last page and the overlay remain
}

TEST_CASE("A speech bubble that has nothing to say leaves no trace when its window closes") {
    Screenful game;
    game.App.Motions.PlaysEntrances = true;
    Node& bubble = game.Canvas.AddChild();
    bubble.Add<Entrance>();
    bubble.SetActive(false);
    bubble.Require<Entrance>().Play();
    bubble.Destroy();
    // A new node may get the same address, and would be invisible.
    CHECK(Poses::Of(game.Canvas.GetScene()).IsEmpty());
}

TEST_CASE("A window that is still appearing can be pressed at its final place") {
    Screenful game;
    game.App.Motions.PlaysEntrances = true;
    Button& button = game.Add<Button>("button", "go", {900, 500});
    game.Hear(button.Clicked, "go");
    const auto findRight = [&] {
        float right = 0;
        for (const Vertex& corner : game.App.Renderer.GetFrame().Vertices) right = std::max(right, corner.X);
        return right;
    };
    game.Hand.Step();
    const float final = findRight();
    button.GetNode().SetActive(false);
    button.GetNode().Add<Entrance>([](Entrance& entrance) { entrance.FromScale = {0.1f, 0.1f}; });
    game.Hand.Step();
    button.GetNode().SetActive(true);
    game.Hand.Step(2);
    CHECK(findRight() < final - 20);
    ClickGuard::Of(game.App).Forget();
    const Vec2 edge = button.GetNode().GetTransform() * (button.GetNode().GetRect().Max - Vec2{12, 40});
    game.Hand.Press({edge.X, edge.Y});
    game.Hand.Release({edge.X, edge.Y});
    CHECK(game.Told() == "go ");
    game.Hand.Wait(0.5f);
    CHECK(findRight() == doctest::Approx(final));
}
