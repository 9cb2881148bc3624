#pragma once
#include <cstdint>

namespace Base {

using ChanceSource = uint64_t (*)();

// Real chance, which nobody can foretell: for what begins anew, such as a campaign's seed or an account's number.
uint64_t Draw();
inline int DrawBelow(int end) { return static_cast<int>(Draw() % static_cast<uint64_t>(end)); }

// From then on all of it comes from there, on any thread: tests want the same again.
void DrawFrom(ChanceSource source);

}  // namespace Base
