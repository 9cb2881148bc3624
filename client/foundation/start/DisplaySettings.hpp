#pragma once
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

enum class MousePointer { Usual, Bigger, System };

// How the player wants the game shown. Each choice holds at once and is remembered.
class DisplaySettings {
public:
    static void Apply();  // what is remembered, at the start

    static int GetFrameRate();
    static void SetFrameRate(int framesPerSecond);
    static void ApplyFrameRate();

    static void SetAntiAlias(bool isOn);
    static void ApplyAntiAlias();

    static MousePointer GetPointer();
    static void SetPointer(MousePointer pointer);

    static void SetReadableFont(bool isOn);  // in place of all others, where the language has one
    static void SetLargeTexts(bool isOn);

private:
    static void ApplyPointer();
    static void ApplyFont();
};

// While one lives, edges are smoother than menus need them: a level has thin pipes.
class FineEdges {
public:
    FineEdges();
    ~FineEdges();
    FineEdges(const FineEdges&) = delete;

private:
    static void Count(int change);
};

}  // namespace Gushmere::Client
