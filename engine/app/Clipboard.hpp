#pragma once
#include <string>

namespace Engine {

// Read and write the system's clipboard. A program without a window has one of its own.
std::string GetClipboard();
void SetClipboard(const std::string& text);

}  // namespace Engine
