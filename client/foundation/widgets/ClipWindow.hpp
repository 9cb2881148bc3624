#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

struct TutorialReplayData;

// The interface for showing a clip of a level. Layouts choose the component that implements it.
class ClipWindow : public Engine::Component {
public:
    // Null shows nothing; the current clip continues if it is the same.
    virtual void SetReplayData(const TutorialReplayData* clip) = 0;
};

}  // namespace Gushmere::Client
