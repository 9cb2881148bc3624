#include "client/devtools/clips/ClipPanel.hpp"

#include <fmt/format.h>
#include <imgui/imgui.h>
#include <imgui/imgui_stdlib.h>

#include "client/devtools/clips/ClipFrame.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "client/level/LevelScript.hpp"
#include "client/tutorials/TutorialReplayWindow.hpp"
#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {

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
