/*
 * Places a sign below the end of a planned pipe and tells when the ground there opens, or that it
 * stays closed during this lease. The text is set first, since the sign's measured size is needed
 * to keep it within the camera's view.
 */
#include "client/level/ground/OpeningSign.hpp"

#include <algorithm>

#include "client/foundation/popups/GuyPanel.hpp"
#include "client/foundation/texts/Localization.hpp"
#include "client/level/CameraController.hpp"
#include "client/level/LeaseDates.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

ENGINE_COMPONENT(OpeningSign);

void OpeningSign::ShowBelow(Engine::Vec2 place, Fix32 depth) {
    const Level& level = GetLevel();
    // Ground exactly at the current limit already counts as open.
    const bool isClosed = depth > level.Data().CurrentGroundHeight;
    GetNode().SetActive(isClosed);
    if (!isClosed) return;
    words->Text = OpensDuringLease(level, depth)
                      ? Localization::GetString("ground_opens", {"date", FormatOpeningDay(level, depth)})
                      : Localization::GetString("ground_stays_closed");
    constexpr float Below = 2;
    const CameraController& camera = CameraController::Of(GetScene());
    const float scale = camera.GetTextScale();
    // Without this, the size read below would still belong to the previous text.
    plate->ArrangeNow();
    GetNode().SetScale(scale);
    // With the view's lower edge at -20 and a zoom factor of 1.5, the sign's centre stays at -17
    // or higher.
    const float lowest = camera.GetCamera().GetView().Min.Y + Below * camera.zoomFactor();
    const Engine::Vec2 middle{place.X, std::max(place.Y - Below, lowest)};
    GetNode().SetWorldPosition(camera.KeepInView(middle, plate->GetSize().X * scale));
    // Checked last, because it depends on the final position. The node stays active and only
    // becomes invisible.
    GetNode().SetOpacity(IsUnderSpeech(*plate) ? 0.f : 1.f);
}

Engine::Rect OpeningSign::GetRect() const {
    return Engine::Rect::Around(GetNode().GetWorldPosition(), plate->GetSize() * GetNode().GetScale().X);
}

}  // namespace Gushmere::Client
