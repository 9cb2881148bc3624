#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

struct TutorialReplayData;

// The interface for showing a clip of a level. Layouts choose the component that implements it.
class ClipWindow : public Engine::Component {
public:
    // Shows a clip, or nothing for null. If the clip is already shown, it continues without restarting.
    virtual void SetReplayData(const TutorialReplayData* clip) = 0;
};

}  // namespace Gushmere::Client
