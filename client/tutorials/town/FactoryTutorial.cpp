#include <algorithm>

#include "client/foundation/texts/Localization.hpp"
#include "client/town/street/BuildingPanel.hpp"
#include "client/town/street/MainStreet.hpp"
#include "client/tutorials/level/LessonPointer.hpp"
#include "client/tutorials/town/MainStreetClassicTutorial.hpp"

// Explains how to buy an upgrade in the first shop that opens. The player performs all steps with the normal buttons.
// The lesson ends when the player leaves or something isn't available.
namespace Gushmere::Client {

using namespace Engine;

namespace {

// Blocks everything except the object that the finger points at. When the lesson ends for any reason, everything is
// available again.
class Guidance {
public:
    explicit Guidance(Scene& scene) : pointer(LessonPointer::Of(scene)) {}
    ~Guidance() {
        if (pointer) pointer->Clear();
    }
    void PointAt(Node& thing) {
        // The maximum distance from the object's centre at which clicks are allowed. It is less than half the width of
        // a ticket, so that only the product on the ticket can be clicked.
        constexpr float Widest = 240;
        const Vec2 size = thing.GetRect().Size();
        pointer->BlockAllExcept(thing, std::min(std::max(size.X, size.Y) / 2, Widest));
        pointer->Show(thing, "Tap");
    }
    void SetFree() { pointer->Clear(); }
    void Suggest(Node& thing) { pointer->Show(thing, "Tap"); }  // points at `thing` without blocking anything else

private:
    Handle<LessonPointer> pointer;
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

    bool isDone = false;
    const auto step = [&] { return isDone || !panel.IsShowing(Here); };
    Guidance guidance(GetScene());
    panel.Explain(Localization::GetString("narrative_welcome_factory_tut1"), true);
    guidance.PointAt(panel.confirmButton->GetNode());
    Base::Subscription answer = panel.confirmButton->Clicked.Subscribe([&](auto&, const auto&) { isDone = true; });
    co_await Until{step};
    if (!panel.IsShowing(Here)) co_return;

    panel.Explain(Localization::GetString("narrative_welcome_factory_tut2"));
    co_await NextFrame{};  // waits until the list of tickets has been created again
    ListRow* ticket = panel.tickets->GetRow(0);
    if (!ticket) co_return;
    isDone = false;
    guidance.PointAt(*ticket->GetNode().Find("button"));
    answer = panel.ticketSelected.Subscribe([&](auto&, const auto&) { isDone = true; });
    co_await Until{step};
    if (!panel.IsShowing(Here)) co_return;

    // Becomes true when the player buys something.
    bool hasBought = false;
    const Base::Subscription buying =
        panel.confirmButton->Clicked.Subscribe([&](auto&, const auto&) { hasBought = true; });
    guidance.SetFree();
    co_await Seconds{1.5f};
    if (!panel.IsShowing(Here) || hasBought) co_return;
    isDone = false;
    panel.pictureHint->SetActive(true);
    guidance.Suggest(*panel.pictureHint);
    answer = panel.pictureHint->Require<Touchable>().Clicked.Subscribe([&](auto&, const auto&) { isDone = true; });
    co_await Until{[&] { return step() || hasBought; }};
    panel.pictureHint->SetActive(false);
    if (panel.IsShowing(Here) && !hasBought) panel.Explain(Localization::GetString("narrative_welcome_factory_tut3"));
}

}  // namespace Gushmere::Client
