#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/DiaDoek.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "client/tutorials/town/MainStreetClassicTutorial.hpp"
#include "client/tutorials/town/TargetPointer.hpp"

// Explains how to buy an upgrade in the first shop that opens. The player performs all steps with the normal buttons,
// and can also select, buy or leave at any time: the lesson continues from there, or ends.
namespace Gushmere::Client {

using namespace Engine;

namespace {

// Points at an object, or slightly darkens everything else. The marks disappear when the lesson ends for any reason.
class Guidance {
public:
    explicit Guidance(Scene& scene) : shade(LessonPointer::Of(scene)), pointer(TargetPointer::Of(scene)) {}
    ~Guidance() { Clear(); }
    void DarkenAllExcept(Node& thing) {
        // The maximum half width of the area that isn't darkened.
        constexpr float Widest = 240;
        const Vec2 size = thing.GetRect().Size();
        shade->DarkenAllExcept(thing, std::min(std::max(size.X, size.Y) / 2, Widest));
    }
    void PointAt(Node& thing) { pointer->target = thing; }
    void Clear() {
        if (shade) shade->Clear();
        if (pointer) pointer->target = nullptr;
    }

private:
    Handle<LessonPointer> shade;
    Handle<TargetPointer> pointer;
};

}  // namespace

Routine MainStreetClassicTutorial::FactoryTutorial() {
    constexpr auto Here = BuildingType::FACTORY;
    MainStreet& street = GetStreet();
    BuildingPanel& panel = *street.panel;
    // Waits until nobody else is speaking, unless the player has already opened the shop.
    co_await Until{[&] { return street.IsCalm() || panel.IsShowing(Here); }};
    if (!panel.IsShowing(Here) && !street.BuildingClicked(Here)) co_return;
    co_await Until{[&] { return panel.IsShowing(Here) || street.activePanel != Here; }};
    if (!panel.IsShowing(Here) || panel.tickets->GetCount() == 0) co_return;

    bool hasSelected = false,
         hasPressed = false;  // whether the player has clicked one of the panel's buttons
    const Base::Subscription selecting =
        panel.ticketSelected.Subscribe([&](auto&, const auto&) { hasSelected = true; });
    const auto press = [&](auto&, const auto&) { hasPressed = true; };
    const Base::Subscription pressing = panel.confirmButton->Clicked.Subscribe(press),
                             buying = panel.diaDoek->buyButton->Clicked.Subscribe(press);
    Guidance guidance(GetScene());
    panel.Explain(Localization::GetString("narrative_welcome_factory_tut1"), true);
    guidance.DarkenAllExcept(panel.confirmButton->GetNode());
    co_await Until{[&] { return hasPressed || hasSelected || !panel.IsShowing(Here); }};

    if (panel.IsShowing(Here) && !hasSelected) {
        panel.Explain(Localization::GetString("narrative_welcome_factory_tut2"));
        co_await NextFrame{};  // waits until the list of tickets has been created again
        ListRow* ticket = panel.tickets->GetRow(0);
        if (!ticket) co_return;
        guidance.DarkenAllExcept(*ticket->GetNode().Find("button"));
        guidance.PointAt(*ticket->GetNode().Find("button"));
        co_await Until{[&] { return hasSelected || !panel.IsShowing(Here); }};
    }
    if (!panel.IsShowing(Here)) co_return;

    hasPressed = false;
    guidance.Clear();
    co_await Seconds{1.5f};
    if (!panel.IsShowing(Here) || hasPressed) co_return;
    bool hasWatched = false;
    panel.pictureHint->SetActive(true);
    guidance.PointAt(*panel.pictureHint);
    const Base::Subscription watching =
        panel.pictureHint->Require<Touchable>().Clicked.Subscribe([&](auto&, const auto&) { hasWatched = true; });
    co_await Until{[&] { return hasWatched || hasPressed || !panel.IsShowing(Here); }};
    panel.pictureHint->SetActive(false);
    if (panel.IsShowing(Here) && !hasPressed) panel.Explain(Localization::GetString("narrative_welcome_factory_tut3"));
}

}  // namespace Gushmere::Client
