#pragma once

// The properties of this edition of the game.
namespace Gushmere::Client {

inline constexpr bool IsMobileTarget = true;  // designed for touch; a mouse is treated like a finger
inline constexpr bool IsChinese = true;       // this edition is made for the Chinese publisher
inline constexpr const char* ApplicationVersion = "1.0";

}  // namespace Gushmere::Client
