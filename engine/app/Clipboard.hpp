#pragma once
#include <string>

namespace Engine {

// The system's; without a window one of the program's own.
std::string GetClipboard();
void SetClipboard(const std::string& text);

}  // namespace Engine
