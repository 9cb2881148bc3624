#include "client/level/ground/ClosedGround.hpp"

#include <algorithm>
#include <cmath>

#include "client/foundation/texts/Localization.hpp"
#include "client/level/ground/GroundForegroundScript.hpp"
#include "client/level/ground/GroundPanels.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Gushmere::Client {

using namespace Engine;

ENGINE_COMPONENT(ClosedGround);

namespace {

// Returns how many days of the year pass before the ground opens at this depth.
int CountClosedDays(const Level& level, Fix32 depth) {
    const LevelConfig& rules = level.Config();
    const float start = rules.GroundVisibilityStartFactor.Float();
    const float part = (depth.Float() / rules.LevelHeight.Float() - start) / std::max(1 - start, 1e-3f);
    int days = 0;
    for (int i = 0; i < Fix32::FloorToInt(rules.GroundVisibilityFullMonth); ++i) days += rules.Calendar[i];
    return static_cast<int>(std::ceil(std::clamp(part, 0.f, 1.f) * static_cast<float>(days)));
}

// Returns the length of the lease, including the extra days that were bought with a diamond.
int CountLeaseDays(const Level& level) {
    const Fix32 day = level.MonthEndTime(1) / level.Config().Calendar[0];
    return static_cast<int>(std::lround(level.LeaseEndTime().Double() / day.Double()));
}

}  // namespace

bool OpensDuringLease(const Level& level, Fix32 depth) { return CountClosedDays(level, depth) < CountLeaseDays(level); }

std::string FormatOpeningDay(const Level& level, Fix32 depth) {
    return FormatDay(level, CountClosedDays(level, depth));
}

// Returns the date of a day, counted from the start of the year. Days after December continue with January.
std::string FormatDay(const Level& level, int day) {
    const LevelConfig& rules = level.Config();
    int month = 0;
    for (; day >= rules.Calendar[month]; month = (month + 1) % rules.Calendar.Count()) day -= rules.Calendar[month];
    return Localization::GetString("date_" + std::to_string(month + 1) + "_short",
                                   {"daynumber", std::to_string(day + 1)});
}

std::string FormatLastDay(const Level& level) { return FormatDay(level, CountLeaseDays(level) - 1); }

void ClosedGround::Created() {
    // Deep mode needs no boundary line, because its view ends where the accessible ground ends.
    if (GetLevel().IsDeepMode()) return GetNode().SetActive(false);
    const Fix32 bottom = GetLevel().Config().LevelHeight;
    words->Text = OpensDuringLease(GetLevel(), bottom)
                      ? Localization::GetString("closed_ground", {"date", FormatOpeningDay(GetLevel(), bottom)})
                      : Localization::GetString("closed_ground_lease");
    const float half = ToWorld(GetLevel().Config().LevelHalfWidth);
    constexpr float Dash = 1.2f, Gap = 0.9f, Width = 0.16f;
    for (float x = -half; x < half; x += Dash + Gap)
        line->Mesh.AddRoundLine({x, 0}, {x + Dash, 0}, Width, Color::FromHex("#f6e7c4"), 6);
    LateUpdate();
    // Hides the node at the end of the level, when the whole ground is shown.
    Listen(GetLevel().FogRemoverStarted, [this] { GetNode().SetActive(false); });
    // Shows the node again when a diamond lets the level continue.
    Listen(GetLevel().UsedDiamond, [this] { GetNode().SetActive(true); });
    if (GetLevel().Data().FogRemover.Started) GetNode().SetActive(false);
}

void ClosedGround::LateUpdate() {
    const float border = -ToWorld(GetLevel().Data().CurrentGroundHeight);
    if (border == shownBorder) return;
    shownBorder = border;
    const float end = -ToWorld(GetLevel().Config().LevelHeight);
    line->GetNode().SetPosition({0, border});
    line->GetNode().SetActive(border > end);
    constexpr float RoomForSign = 4;
    sign->SetActive(border > end + RoomForSign);
    DrawShade(border);
}

Rect ClosedGround::GetSignArea() const {
    return sign->IsActiveInScene() ? sign->GetTransform().Around(sign->GetRect()) : Rect{};
}

void ClosedGround::DrawShade(float border) {
    constexpr float Dusk = 5;  // the height of the gradient below the border, in world units
    static const Color dark = Color::FromHex("#1f0f1c").WithAlpha(0.5f);
    shade->Mesh.Clear();
    const Ground& ground = GetLevel().Data().Ground;
    const GushmereHelper& place = GushmereHelper::Of(GetScene());
    const float cell = ToWorld(ground.GroundCellSize);
    const int first = static_cast<int>(-border / cell);
    const int last = std::min(first + static_cast<int>(std::ceil(Dusk / cell)) + 1, ground.VSize);
    constexpr int Beside = ForegroundCover::Padding;
    for (int v = first; v < last; ++v) {
        for (int u = -Beside; u < ground.USize + Beside; ++u) {
            for (const WorldTriangle& at : GetCellTriangles(ground, place, u, v)) {
                const float below = border - (at[0].Y + at[1].Y + at[2].Y) / 3;
                const float part = std::clamp(below / Dusk, 0.f, 1.f);
                if (part > 0) shade->Mesh.AddTriangle(at[0], at[1], at[2], dark.WithAlpha(dark.A * std::sqrt(part)));
            }
        }
    }
    const float half = cell * (static_cast<float>(ground.USize) / 2 + Beside);
    const float low = -cell * static_cast<float>(ground.VSize + Beside);
    if (last < ground.VSize) shade->Mesh.AddQuad({{-half, low}, {half, -cell * static_cast<float>(last)}}, dark);
}

}  // namespace Gushmere::Client
