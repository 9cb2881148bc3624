#pragma once
#include <string>

namespace Engine {

// Read and write the system's clipboard. Without a window, these functions use a separate clipboard.
std::string GetClipboard();
void SetClipboard(const std::string& text);

}  // namespace Engine
