#pragma once
#include <algorithm>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/app/App.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// The enabled components of one type that handle the same keys. Only the one that was enabled last receives them, and
// each key press has only one effect, even if it opens or closes a panel.
template <class T>
class OpenPanels : public Singleton<OpenPanels<T>> {
public:
    std::vector<T*> Stack;  // in the order in which they were enabled

    // Returns the component that receives keys: the one that was enabled last, or the last one of a popup if any popup
    // is open. Null if there is none.
    T* GetTop() const {
        const auto isPopup = [](const T* panel) { return &panel->GetScene() == &GetRunningApp().GetOverlay(); };
        const auto popup = std::find_if(Stack.rbegin(), Stack.rend(), isPopup);
        return popup != Stack.rend() ? *popup : Stack.empty() ? nullptr : Stack.back();
    }
    void UseKeys() { usedAt = GetRunningApp().GetVisibleSeconds(); }  // ignores keys until the next frame
    bool AreKeysUsed() const { return usedAt == GetRunningApp().GetVisibleSeconds(); }

private:
    double usedAt = -1;  // identifies a frame
};

}  // namespace Gushmere::Client
