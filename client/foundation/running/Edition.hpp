#pragma once

// The properties of this edition of the game.
namespace Gushmere::Client {

inline constexpr bool IsMobileTarget = true;  // designed for touch; the mouse counts as a finger
inline constexpr bool IsChinese = true;       // for the Chinese publisher
inline constexpr const char* ApplicationVersion = "1.0";

}  // namespace Gushmere::Client
