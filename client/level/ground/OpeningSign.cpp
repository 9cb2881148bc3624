#include "client/level/ground/OpeningSign.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LeaseDates.hpp"
#include "engine/render/ScreenArea.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(OpeningSign);

void OpeningSign::ShowAt(GamePosition end) { ShowBelow(ToWorld(end), end.J); }

void OpeningSign::ShowBelow(Engine::Vec2 place, Fix32 depth) {
    const Level& level = GetLevel();
    const bool isClosed = depth > level.Data().CurrentGroundHeight;
    GetNode().SetActive(isClosed);
    if (!isClosed) return;
    words->Text = OpensDuringLease(level, depth)
                      ? Localization::GetString("ground_opens", {"date", FormatOpeningDay(level, depth)})
                      : Localization::GetString("ground_stays_closed");
    constexpr float Size = 0.05f, Below = 2, Gap = 0.4f;
    const CameraController& camera = CameraController::Of(GetScene());
    const float scale = Size * camera.zoomFactor();
    plate->ArrangeNow();
    GetNode().SetScale(scale);
    const float lowest = camera.GetCamera().GetView().Min.Y + Below * camera.zoomFactor();
    const Engine::Vec2 middle{place.X, std::max(place.Y - Below, lowest)};
    GetNode().SetWorldPosition(camera.KeepInView(middle, plate->GetSize().X * scale));
    // Moves the text if it would overlap with a speech: a little to the side if that is enough, otherwise down.
    const Engine::Rect taken = GetSpeechArea(), here = GetRect();
    if (taken.IsEmpty() || !taken.Overlaps(here)) return;
    const float right = taken.Max.X - here.Min.X + Gap, left = here.Max.X - taken.Min.X + Gap;
    const float aside = right < left ? right : -left;
    GetNode().SetWorldPosition(std::abs(aside) < here.Width() / 2
                                   ? here.Centre() + Engine::Vec2{aside, 0}
                                   : Engine::Vec2{here.Centre().X, taken.Min.Y - here.Height() / 2 - Gap});
}

// Returns the area of the open speech panel in the world; empty if nobody is speaking.
Engine::Rect OpeningSign::GetSpeechArea() const {
    const Engine::Node* speech = GetScene().Find("speech/guyPanel/window");
    if (!speech || !speech->IsActiveInScene()) return {};
    const Engine::Rect area = Engine::GetScreenArea(*speech);
    const Engine::Camera& camera = CameraController::Of(GetScene()).GetCamera();
    return {camera.ToWorld({area.Min.X, area.Min.Y}), camera.ToWorld({area.Max.X, area.Max.Y})};
}

Engine::Rect OpeningSign::GetRect() const {
    return Engine::Rect::Around(GetNode().GetWorldPosition(), plate->GetSize() * GetNode().GetScale().X);
}

}  // namespace Gushmere::Client
