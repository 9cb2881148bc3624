#pragma once

// What this edition of the game is.
namespace Gushmere::Client {

inline constexpr bool IsMobileTarget = true;  // made for fingers; the mouse counts as one
inline constexpr bool IsChinese = true;       // for the Chinese publisher
inline constexpr const char* ApplicationVersion = "1.0";

}  // namespace Gushmere::Client
