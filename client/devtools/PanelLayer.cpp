#include "client/devtools/PanelLayer.hpp"

#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/app/App.hpp"
#include "engine/scene/Node.hpp"

namespace Gushmere::Client {

constexpr float LetterSize = 21;

static Engine::Color ToColor(ImU32 packed) {
    const auto channel = [&](int shift) { return static_cast<float>(packed >> shift & 255) / 255; };
    return {channel(IM_COL32_R_SHIFT), channel(IM_COL32_G_SHIFT), channel(IM_COL32_B_SHIFT), channel(IM_COL32_A_SHIFT)};
}

// Creates the font texture from Dear ImGui's pixels.
static std::unique_ptr<Engine::Texture> MakeFontTexture(const Engine::App& app, float scale) {
    ImGuiIO& io = ImGui::GetIO();
    const auto folder = app.Options.FontFolder.empty() ? app.Options.BuiltFolder / "fonts" : app.Options.FontFolder;
    const std::string file = (folder / "andika-bold.otf").string();
    if (std::filesystem::exists(file)) io.Fonts->AddFontFromFileTTF(file.c_str(), std::round(LetterSize * scale));
    io.FontGlobalScale = io.Fonts->Fonts.empty() ? 1 : 1 / scale;
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    io.Fonts->GetTexDataAsRGBA32(&pixels, &width, &height);
    auto picture = std::make_shared<Engine::Picture>(width, height);
    std::copy_n(pixels, picture->Pixels.size(), picture->Pixels.begin());
    return std::make_unique<Engine::Texture>(width, height, [picture] { return picture; });
}

float PanelPicture::GetScale() const { return std::max(1.f, static_cast<float>(GetApp().Screen.Height) / 1200); }

void PanelPicture::Created() {
    BlocksTouch = false;  // PanelTouch decides which touches the panels receive
    letters = MakeFontTexture(GetApp(), GetScale());
}

void PanelPicture::Draw(Engine::Painter& painter) {
    const ImDrawData* drawn = ImGui::GetDrawData();
    if (!drawn) return;
    const float scale = GetScale(), height = static_cast<float>(GetApp().Screen.Height);
    std::vector<Engine::MeshPoint> points;
    std::vector<uint32_t> indices;
    for (int i = 0; i < drawn->CmdListsCount; ++i) {
        const ImDrawList& list = *drawn->CmdLists[i];
        for (const ImDrawCmd& command : list.CmdBuffer) {
            if (command.ElemCount == 0) continue;
            const ImDrawIdx* first = list.IdxBuffer.Data + command.IdxOffset;
            const auto [least, most] = std::minmax_element(first, first + command.ElemCount);
            points.clear();
            for (unsigned at = command.VtxOffset + *least; at <= command.VtxOffset + *most; ++at) {
                const ImDrawVert& vertex = list.VtxBuffer.Data[at];
                points.push_back({{vertex.pos.x * scale, height - vertex.pos.y * scale},
                                  ToColor(vertex.col),
                                  {vertex.uv.x, vertex.uv.y}});
            }
            indices.clear();
            for (unsigned k = 0; k < command.ElemCount; ++k) indices.push_back(first[k] - uint32_t{*least});
            const ImVec4& clip = command.ClipRect;  // Dear ImGui's y axis points downward
            const int left = static_cast<int>(clip.x * scale), bottom = static_cast<int>(height - clip.w * scale);
            const int right = static_cast<int>(clip.z * scale), top = static_cast<int>(height - clip.y * scale);
            painter.BeginGraphic({}, painter.GetOpacity(), true, {left, bottom, right - left, top - bottom});
            painter.DrawTriangles(points, indices, letters.get());
        }
    }
}

void PanelTouch::Created() {
    // An empty handler consumes all touches on panels, so that they don't reach the game behind. Dear ImGui reads the
    // pointer itself.
    Listen(Pressed, [] {});
    Listen(Dragged, [] {});
    Listen(Wheeled, [] {});
    Listen(Pinched, [] {});
}

bool PanelTouch::Contains(Engine::Vec2 point) const {
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    // An open list receives all clicks; a click beside it only closes it.
    if (!context.OpenPopupStack.empty()) return true;
    const Engine::Vec2 pixel = GetNode().GetTransform() * point;
    const float scale = GetNode().Require<PanelPicture>().GetScale();
    const ImVec2 at{pixel.X / scale, (static_cast<float>(GetApp().Screen.Height) - pixel.Y) / scale};
    return std::any_of(context.Windows.begin(), context.Windows.end(), [&](const ImGuiWindow* window) {
        return window->WasActive && !(window->Flags & ImGuiWindowFlags_NoMouseInputs) && window->Rect().Contains(at);
    });
}

}  // namespace Gushmere::Client
