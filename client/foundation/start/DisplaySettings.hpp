#pragma once
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

enum class MousePointer { Usual, Bigger, System };

// The player's display settings. Changes take effect at once and are stored.
class DisplaySettings {
public:
    static void Apply();  // applies the stored settings when the game starts

    static int GetFrameRate();
    static void SetFrameRate(int framesPerSecond);
    static void ApplyFrameRate();

    static void SetAntiAlias(bool isOn);
    static void ApplyAntiAlias();

    static MousePointer GetPointer();
    static void SetPointer(MousePointer pointer);

    static void SetReadableFont(bool isOn);  // replaces all fonts by a more readable one, if the language has one
    static void SetLargeTexts(bool isOn);

private:
    static void ApplyPointer();
    static void ApplyFont();
};

}  // namespace Gushmere::Client
