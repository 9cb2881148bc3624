#pragma once
#include <string>

namespace Engine {

// These functions read and write the system's clipboard. Without a window, they use a separate clipboard.
std::string GetClipboard();
void SetClipboard(const std::string& text);

}  // namespace Engine
