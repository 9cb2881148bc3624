#include "client/devtools/Panels.hpp"

#include <imgui/imgui.h>
#include <imgui/imgui_internal.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "client/devtools/PanelLayer.hpp"
#include "client/foundation/running/SceneNames.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Guard.hpp"
#include "engine/app/Window.hpp"
#include "engine/input/Input.hpp"
#include "engine/input/Pointers.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gushmere::Client {
namespace {

using Engine::Key;

constexpr const char* PanelLayerName = "developerPanels";

std::vector<PanelKind>& GetPanelKinds() {
    static std::vector<PanelKind> kinds;
    return kinds;
}

bool IsOfferedHere(PanelPlace place) {
    const Engine::App& app = GetRunningApp();
    if (place == PanelPlace::Menu) return app.FindScene(SceneNames::MenuSceneName);
    return place == PanelPlace::Everywhere || app.FindScene(SceneNames::LevelSceneName);
}

#if IMGUI_VERSION_NUM < 18700  // Dear ImGui before 1.87, as in Debian 12, has other key names
constexpr auto KeypadEnter = ImGuiKey_KeyPadEnter;
#else
constexpr auto KeypadEnter = ImGuiKey_KeypadEnter;
#endif

struct KeyPair {
    decltype(ImGuiKey_Tab) Theirs;
    Key Ours;
};
constexpr KeyPair PanelKeys[] = {{ImGuiKey_Tab, Key::Tab},
                                 {ImGuiKey_LeftArrow, Key::Left},
                                 {ImGuiKey_RightArrow, Key::Right},
                                 {ImGuiKey_UpArrow, Key::Up},
                                 {ImGuiKey_DownArrow, Key::Down},
                                 {ImGuiKey_PageUp, Key::PageUp},
                                 {ImGuiKey_PageDown, Key::PageDown},
                                 {ImGuiKey_Home, Key::Home},
                                 {ImGuiKey_End, Key::End},
                                 {ImGuiKey_Insert, Key::Insert},
                                 {ImGuiKey_Delete, Key::Delete},
                                 {ImGuiKey_Backspace, Key::Backspace},
                                 {ImGuiKey_Space, Key::Space},
                                 {ImGuiKey_Enter, Key::Return},
                                 {ImGuiKey_Escape, Key::Escape},
                                 {KeypadEnter, Key::KeypadEnter},
                                 {ImGuiKey_A, Key::A},
                                 {ImGuiKey_C, Key::C},
                                 {ImGuiKey_V, Key::V},
                                 {ImGuiKey_X, Key::X},
                                 {ImGuiKey_Y, Key::Y},
                                 {ImGuiKey_Z, Key::Z}};

#if IMGUI_VERSION_NUM < 18700
void MapKeys(ImGuiIO& io) {
    for (const auto& [theirs, ours] : PanelKeys) io.KeyMap[theirs] = static_cast<int>(ours);
}

void ReadKeys(ImGuiIO& io, const Engine::Input& input) {
    for (const auto& [theirs, ours] : PanelKeys) io.KeysDown[static_cast<int>(ours)] = input.IsDown(ours);
    io.KeyCtrl = input.IsDown(Key::LeftCtrl) || input.IsDown(Key::RightCtrl);
    io.KeyShift = input.IsDown(Key::LeftShift) || input.IsDown(Key::RightShift);
    io.KeyAlt = input.IsDown(Key::LeftAlt) || input.IsDown(Key::RightAlt);
}
#else
void MapKeys(ImGuiIO&) {}

void ReadKeys(ImGuiIO& io, const Engine::Input& input) {
    for (const auto& [theirs, ours] : PanelKeys) io.AddKeyEvent(theirs, input.IsDown(ours));
    io.AddKeyEvent(ImGuiMod_Ctrl, input.IsDown(Key::LeftCtrl) || input.IsDown(Key::RightCtrl));
    io.AddKeyEvent(ImGuiMod_Shift, input.IsDown(Key::LeftShift) || input.IsDown(Key::RightShift));
    io.AddKeyEvent(ImGuiMod_Alt, input.IsDown(Key::LeftAlt) || input.IsDown(Key::RightAlt));
}
#endif

// Closes the windows and groups that remain open when a developer panel throws an exception. The functions for this
// depend on the version of Dear ImGui.
#if IMGUI_VERSION_NUM < 19130
struct Recovery {
    void EndAll() { ImGui::ErrorCheckEndFrameRecover(nullptr); }
};
#else
struct Recovery {
    Recovery() { ImGui::ErrorRecoveryStoreState(&before); }
    void EndAll() {
        ImGuiIO& io = ImGui::GetIO();
        io.ConfigErrorRecoveryEnableAssert = io.ConfigErrorRecoveryEnableTooltip = false;
        ImGui::ErrorRecoveryTryToRecoverState(&before);
    }
    ImGuiErrorRecoveryState before;
};
#endif

// Sets colours that match the game's wood and brass.
void SetPanelLook() {
    ImGui::StyleColorsDark();
    ImGuiStyle& style = ImGui::GetStyle();
    style.WindowRounding = style.PopupRounding = 6;
    style.FrameRounding = style.GrabRounding = 3;
    style.ItemSpacing = {8, 6};
    const auto set = [&](std::initializer_list<ImGuiCol_> places, ImVec4 color) {
        for (const ImGuiCol_ place : places) style.Colors[place] = color;
    };
    set({ImGuiCol_WindowBg, ImGuiCol_PopupBg}, {0.13f, 0.10f, 0.08f, 0.96f});
    set({ImGuiCol_TitleBg, ImGuiCol_TitleBgCollapsed}, {0.22f, 0.15f, 0.10f, 1});
    set({ImGuiCol_TitleBgActive, ImGuiCol_Tab}, {0.36f, 0.23f, 0.12f, 1});
    set({ImGuiCol_FrameBg}, {0.24f, 0.19f, 0.15f, 1});
    set({ImGuiCol_FrameBgHovered, ImGuiCol_FrameBgActive}, {0.32f, 0.25f, 0.19f, 1});
    set({ImGuiCol_ResizeGrip, ImGuiCol_TextSelectedBg, ImGuiCol_NavHighlight}, {0.63f, 0.43f, 0.18f, 0.6f});
    set({ImGuiCol_ResizeGripHovered, ImGuiCol_ResizeGripActive}, {0.74f, 0.52f, 0.22f, 1});
    set({ImGuiCol_Button, ImGuiCol_Header, ImGuiCol_TabActive}, {0.50f, 0.33f, 0.14f, 1});
    set({ImGuiCol_ButtonHovered, ImGuiCol_HeaderHovered, ImGuiCol_TabHovered}, {0.63f, 0.43f, 0.18f, 1});
    set({ImGuiCol_ButtonActive, ImGuiCol_HeaderActive}, {0.74f, 0.52f, 0.22f, 1});
    set({ImGuiCol_CheckMark, ImGuiCol_SliderGrab, ImGuiCol_PlotLines}, {0.92f, 0.70f, 0.32f, 1});
    set({ImGuiCol_Text}, {0.95f, 0.90f, 0.81f, 1});
}

}  // namespace

bool DrawConfirmation(const char* popup, const std::string& question, const char* yes) {
    if (!ImGui::BeginPopup(popup)) return false;
    ImGui::TextUnformatted(question.c_str());
    const bool isAgreed = ImGui::Button(yes);
    ImGui::SameLine();
    if (ImGui::Button("Cancel") || isAgreed) ImGui::CloseCurrentPopup();
    ImGui::EndPopup();
    return isAgreed;
}

Panels::Registration::Registration(PanelKind kind) { GetPanelKinds().push_back(std::move(kind)); }

Panels& Panels::Begin() {
    if (Panels* there = Find()) return *there;
    Engine::Node& node = GetRunningApp().GetOverlay().GetRoot().AddChild(PanelLayerName);
    node.Add<Engine::Canvas>([](Engine::Canvas& canvas) { canvas.WholeWindow = true; });
    node.SetLayer(GetRunningApp().Options.SortingLayers.back());
    node.SetOrder(1'000'000);
    return node.Add<Panels>();
}

Panels* Panels::Find() { return HasRunningApp() ? GetRunningApp().GetOverlay().Find<Panels>(PanelLayerName) : nullptr; }

void Panels::Created() {
    context = {ImGui::CreateContext(), [](ImGuiContext* ended) { ImGui::DestroyContext(ended); }};
    ImGui::SetCurrentContext(context.get());
    SetPanelLook();
    ImGuiIO& io = ImGui::GetIO();
    io.IniFilename = nullptr;
    io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
    MapKeys(io);
    GetNode().Add<PanelPicture>();
    GetNode().Add<PanelTouch>();
}

std::vector<const PanelKind*> Panels::GetAvailableKinds() const {
    std::vector<const PanelKind*> offered;
    for (const PanelKind& kind : GetPanelKinds()) {
        if (IsOfferedHere(kind.Place)) offered.push_back(&kind);
    }
    std::ranges::sort(offered, {}, &PanelKind::Title);
    return offered;
}

Panel& Panels::Open(std::string_view title) {
    const auto there = std::ranges::find(open, title, [](const Opened& one) { return one.Kind->Title; });
    if (there != open.end()) return *there->Shown;
    const auto kind = std::ranges::find(GetPanelKinds(), title, &PanelKind::Title);
    if (kind == GetPanelKinds().end()) throw std::invalid_argument("there is no panel \"" + std::string(title) + "\"");
    open.push_back({&*kind, kind->Make()});
    return *open.back().Shown;
}

void Panels::Close(std::string_view title) {
    std::erase_if(open, [&](const Opened& one) { return one.Kind->Title == title; });
}

void Panels::CloseAll() {
    open.clear();
    isListOpen = false;
}

bool Panels::IsOpen(std::string_view title) const {
    return std::ranges::any_of(open, [&](const Opened& one) { return one.Kind->Title == title; });
}

void Panels::ReadInput() {
    const Engine::App& app = GetApp();
    const Engine::Input& input = app.Input;
    const float scale = GetNode().Require<PanelPicture>().GetScale();
    ImGuiIO& io = ImGui::GetIO();
    io.DisplaySize = {static_cast<float>(app.Screen.Width) / scale, static_cast<float>(app.Screen.Height) / scale};
    io.DeltaTime = std::max(GetClock().RealDelta, 0.0001f);
    const Engine::PixelPoint pointer = input.GetPointer();
    io.MousePos = {pointer.X / scale, (static_cast<float>(app.Screen.Height) - pointer.Y) / scale};
    // A button that was pressed and released within one slow frame counts as pressed, too.
    io.MouseDown[0] = input.IsDown(Key::MouseLeft) || input.WentDown(Key::MouseLeft);
    io.MouseDown[1] = input.IsDown(Key::MouseRight) || input.WentDown(Key::MouseRight);
    io.MouseWheel = input.GetWheel().Y;
    ReadKeys(io, input);
    if (isTyping) io.AddInputCharactersUTF8(input.GetText().c_str());
}

void Panels::Update() {
    ReadInput();
    ImGui::NewFrame();
    DrawList();
    for (size_t i = 0; i < open.size(); ++i) {  // uses an index, because drawing a panel may open another one
        if (IsOfferedHere(open[i].Kind->Place)) DrawPanel(open[i], static_cast<int>(i));
    }
    std::erase_if(open, [](const Opened& one) { return !one.Shown; });
    ImGui::Render();

    const bool typed = std::exchange(isTyping, ImGui::GetIO().WantTextInput);
    auto& touch = GetNode().Require<PanelTouch>();
    touch.IsTyping = isTyping || typed;  // stays true for one frame, so that the last key isn't also a hotkey
    if (isTyping == typed) return;
    if (isTyping) GetApp().Pointers.Select(&touch);
    if (!GetApp().Window) return;
    isTyping ? GetApp().Window->StartTyping() : GetApp().Window->StopTyping();
}

// Draws the button, and above it the list of panels. Its place at the left edge has no buttons of the game in any
// month.
void Panels::DrawList() {
    ImGui::SetNextWindowPos({0, ImGui::GetIO().DisplaySize.y * 0.82f}, ImGuiCond_Always, {0, 1});
    ImGui::Begin("developer", nullptr,
                 ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_AlwaysAutoResize | ImGuiWindowFlags_NoSavedSettings);
    if (isListOpen) {
        for (const PanelKind* kind : GetAvailableKinds()) {
            bool isOpen = IsOpen(kind->Title);
            if (!ImGui::Checkbox(kind->Title.c_str(), &isOpen)) continue;
            isOpen ? static_cast<void>(Open(kind->Title)) : Close(kind->Title);
            isListOpen = false;  // closes the list, which would cover the new panel
        }
    }
    if (Settings::ShowFrameRate.IsOn()) ImGui::Text("%.0f FPS", static_cast<double>(ImGui::GetIO().Framerate));
    if (ImGui::Button("Developer")) isListOpen = !isListOpen;
    ImGui::End();
}

void Panels::DrawPanel(Opened& opened, int place) {
    // Don't use `opened` after drawing: the panel may open others, which moves the elements of `open` in memory.
    const PanelKind& kind = *opened.Kind;
    Panel& panel = *opened.Shown;
    const float shift = static_cast<float>(place % 8) * 30;
    const Engine::Vec2 size = panel.GetSize();
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    const auto fit = [](float wanted, float room) { return std::max(0.0f, std::min(wanted, room - 6)); };
    ImGui::SetNextWindowPos({fit(170 + shift, screen.x - size.X), fit(30 + shift, screen.y - size.Y)},
                            ImGuiCond_Appearing);
    ImGui::SetNextWindowSize({size.X, size.Y}, ImGuiCond_FirstUseEver);
    Recovery recovery;
    bool stays = true;
    bool isWhole = true;
    if (ImGui::Begin(kind.Title.c_str(), &stays)) {
        isWhole = false;
        Engine::CallGuarded(kind.Title, [&] {
            panel.Draw();
            isWhole = true;
        });
    }
    if (isWhole) {
        ImGui::End();
    } else {
        recovery.EndAll();  // also calls ImGui::End for this panel's window
    }
    if (stays && !panel.IsDone) return;
    const auto closed = std::ranges::find(open, &kind, &Opened::Kind);
    if (closed != open.end()) closed->Shown.reset();
}

}  // namespace Gushmere::Client
