#include "client/devtools/clips/ClipPanel.hpp"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>
#include <array>

#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/level/LevelScript.hpp"
#include "client/tutorials/TutorialReplayWindow.hpp"
#include "engine/input/Touchable.hpp"
#include "engine/render/Camera.hpp"
#include "engine/render/MeshGraphic.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

constexpr float ClipLineWidth = 0.2f, ClipHandleRadius = 1.6f;
constexpr Engine::Color ClipFrameColor{1, 0.87f, 0.36f, 1};

// Shows in the level which area the clip's camera will see, with a handle in the middle for moving the area.
class ClipFrame : public Engine::MeshGraphic {
public:
    std::shared_ptr<TutorialReplayMaker> Maker;  // must be set before the component starts

    void Created() override {
        BlocksTouch = false;
        auto& handle = GetNode().Add<Engine::Touchable>();
        handle.Shape = Engine::Touchable::Form::Circle;
        handle.Radius = ClipHandleRadius * 1.5f;
        Listen(handle.Pressed, [this](auto&, const Engine::PointerEvent& event) { lastMousePos = ToWorld(event); });
        Listen(handle.Dragged, [this](auto&, const Engine::PointerEvent& event) {
            const Engine::Vec2 now = ToWorld(event);
            Maker->Options.CameraPosition = Maker->Options.CameraPosition + (now - lastMousePos);
            lastMousePos = now;
        });
    }

    void Update() override {
        const TutorialReplayData& cut = Maker->Options;
        GetNode().SetPosition(cut.CameraPosition);
        const Engine::Rect seen = TutorialReplayMaker::GetFrame(cut);
        const Engine::Vec2 corner = seen.Size() / 2;
        Mesh.Clear();
        Mesh.AddLine(
            std::array<Engine::Vec2, 4>{{{-corner.X, -corner.Y}, {corner.X, -corner.Y}, corner, {-corner.X, corner.Y}}},
            ClipLineWidth, ClipFrameColor, true);
        Mesh.AddCircle({}, ClipHandleRadius, ClipFrameColor.WithAlpha(0.4f));
        Mesh.AddLine(std::array<Engine::Vec2, 2>{{{-2, 0}, {2, 0}}}, ClipLineWidth, ClipFrameColor);
        Mesh.AddLine(std::array<Engine::Vec2, 2>{{{0, -2}, {0, 2}}}, ClipLineWidth, ClipFrameColor);
    }

private:
    Engine::Vec2 ToWorld(const Engine::PointerEvent& event) const {
        const Engine::Camera* camera = GetScene().GetMainCamera();
        return camera ? camera->ToWorld(event.Position) : lastMousePos;
    }

    Engine::Vec2 lastMousePos;  // in world coordinates
};

DEVELOPER_PANEL(ClipPanel, "Clip maker", PanelPlace::Level);

ClipPanel::ClipPanel()
    : Maker(std::make_shared<TutorialReplayMaker>(GetRunningApp().Resources.GetDataFolder() / "content")) {}

ClipPanel::~ClipPanel() {
    for (const auto& one : {frame, picture}) {
        if (one) one->Destroy();
    }
}

void ClipPanel::ShowFrame(Engine::Scene& level) {
    if (!frame) {
        frame = level.GetRoot().AddChild("clipFrame");
        frame->SetLayer("air");
        frame->SetOrder(1000);
        frame->Add<ClipFrame>([this](ClipFrame& made) { made.Maker = Maker; });
    }
    frame->SetActive(isShowingOptions);
}

void ClipPanel::Watch() {
    const auto preview = Maker->showReplay();
    Engine::Scene* level = GetRunningApp().FindScene(SceneNames::LevelSceneName);
    if (!preview || !level) return;
    if (!picture) {
        picture = level->GetRoot().AddChild("clipPicture");
        picture->SetLayer("menu");
        picture->Add<Engine::Canvas>();
        Engine::Node& window = picture->AddChild("clip");
        window.SetAnchors({1, 0}, {1, 0});
        window.SetPivot({1, 0});
        window.SetPosition({-30, 30});
        window.SetSize({720, 405});
        window.Add<Engine::Image>();
        window.Add<TutorialReplayWindow>();
    }
    picture->GetAllBelow<TutorialReplayWindow>().at(0)->SetReplayData(preview->Cut, preview->Recording);
}

void ClipPanel::DrawFile() {
    ImGui::InputText("Name", &Maker->FileName);
    if (ImGui::Button("Save")) Maker->SaveReplay();
    ImGui::SameLine();
    if (ImGui::Button("Open")) Maker->OpenReplay();
}

void ClipPanel::DrawOptions() {
    TutorialReplayData& cut = Maker->Options;
    ImGui::InputInt("Start tick", &cut.StartTick);
    ImGui::InputInt("End tick", &cut.EndTick);
    ImGui::SliderFloat("Camera zoom", &cut.CameraZoom, 0.1f, 1.5f, "%.3f");
    const std::string speed = fmt::format("Playback Speed: {:.2f}", cut.PlaybackSpeed);
    ImGui::SliderFloat("##speed", &cut.PlaybackSpeed, 0.2f, 4, speed.c_str());
    ImGui::Checkbox("HUD", &cut.ShowHud);
    ImGui::SameLine();
    ImGui::Checkbox("Mouse clicks", &cut.ShowClicks);
    ImGui::TextDisabled("The frame in the level is what is seen.\nDrag it by its middle.");
}

void ClipPanel::DrawPopup() {
    ImGui::Separator();
    ImGui::TextWrapped("%s", Maker->GetPopup()->Text.c_str());
    const bool hasCancelButton = Maker->GetPopup()->HasCancelButton;
    if (ImGui::Button("OK")) return Maker->PressOk();
    if (!hasCancelButton) return;
    ImGui::SameLine();
    if (ImGui::Button("Cancel")) Maker->ClosePopup();
}

void ClipPanel::Draw() {
    Engine::Scene* level = GetRunningApp().FindScene(SceneNames::LevelSceneName);
    if (!level) return;
    ShowFrame(*level);
    if (ImGui::Button("Take this level")) Maker->StoreReplay(*LevelScript::Of(*level).level);
    ImGui::SameLine();
    if (ImGui::Button(isShowingOptions ? "Hide" : "Show")) ToggleOptions();
    ImGui::SameLine();
    if (ImGui::Button("Watch")) Watch();
    if (picture) {
        ImGui::SameLine();
        if (ImGui::Button("Stop")) picture->Destroy();
    }
    DrawFile();
    if (isShowingOptions) DrawOptions();
    if (Maker->GetPopup()) DrawPopup();
}

}  // namespace Gushmere::Client
