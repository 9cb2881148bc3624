#include "client/foundation/start/DisplaySettings.hpp"

#include <algorithm>

#include "base/Log.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/running/Settings.hpp"
#include "client/foundation/texts/AccessibilityTextChanger.hpp"
#include "client/foundation/texts/TextLocalizer.hpp"
#include "engine/app/Window.hpp"
#include "engine/render/Picture.hpp"
#include "engine/render/Renderer.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/Node.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Loads a mouse pointer and converts its premultiplied colours to straight alpha, which desktop systems need.
static Engine::Picture LoadPointer(const char* name) {
    auto picture = Engine::Picture::Load(GetRunningApp().Resources.GetBuiltFolder() / name);
    for (size_t i = 0; i + 3 < picture.Pixels.size(); i += 4) {
        const int opacity = std::max<int>(picture.Pixels[i + 3], 1);
        for (size_t channel = i; channel < i + 3; ++channel)
            picture.Pixels[channel] = static_cast<uint8_t>(std::min(255, picture.Pixels[channel] * 255 / opacity));
    }
    return picture;
}

void DisplaySettings::Apply() {
    ApplyFrameRate();
    ApplyPointer();
    ApplyFont();
    ApplyAntiAlias();
}

int DisplaySettings::GetFrameRate() { return Settings::FrameRate.Get(); }

void DisplaySettings::SetFrameRate(int framesPerSecond) {
    Settings::FrameRate.Set(framesPerSecond);
    ApplyFrameRate();
}

void DisplaySettings::ApplyFrameRate() { GetRunningApp().FrameRate = static_cast<float>(GetFrameRate()); }

void DisplaySettings::SetAntiAlias(bool isOn) {
    Settings::ShowAA.Set(isOn);
    ApplyAntiAlias();
}

void DisplaySettings::ApplyAntiAlias() { GetRunningApp().Renderer.SetSamples(Settings::ShowAA.IsOn() ? 2 : 1); }

MousePointer DisplaySettings::GetPointer() {
    return static_cast<MousePointer>(std::clamp(Settings::MousePointer.Get(), 0, 2));
}

void DisplaySettings::SetPointer(MousePointer pointer) {
    Settings::MousePointer.Set(static_cast<int>(pointer));
    ApplyPointer();
}

void DisplaySettings::ApplyPointer() {
    Engine::Window* window = GetRunningApp().Window.get();
    if (!window || !Desktop::IsHere()) return;
    const MousePointer pointer = GetPointer();
    if (pointer == MousePointer::System) return window->SetPointer(nullptr);
    try {
        const auto picture =
            LoadPointer(pointer == MousePointer::Bigger ? "pointer-bigger.png" : "pointer-crosshair.png");
        window->SetPointer(&picture, picture.Width / 2, picture.Height / 2);
    } catch (const std::exception& error) {  // if this fails, the game uses the system's mouse pointer
        Base::Log("DisplaySettings").Error("The mouse pointer can't be shown: {}", error.what());
    }
}

void DisplaySettings::SetReadableFont(bool isOn) {
    Settings::ReadableFont.Set(isOn);
    ApplyFont();
}

void DisplaySettings::ApplyFont() {
    Engine::Scene& overlay = GetRunningApp().GetOverlay();
    if (auto* all = overlay.Find<LocalizedFontLoader>("font")) return all->Localize();
    overlay.GetRoot().AddChild("font").Add<LocalizedFontLoader>(
        [](LocalizedFontLoader& all) { all.listenForLanguageChanges = true; });
}

void DisplaySettings::SetLargeTexts(bool isOn) {
    Settings::LargeTexts.Set(isOn);
    GetRunningApp().ForEachScene([&](Engine::Scene& scene) {
        for (auto* text : scene.GetRoot().GetAllBelow<AccessibilityTextChanger>()) {
            if (text->GetNode().IsActiveInScene()) isOn ? text->UpdateText() : text->ResetToOriginal();
        }
    });
}

}  // namespace Gushmere::Client
