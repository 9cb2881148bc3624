#pragma once
#include "engine/scene/Component.hpp"

namespace Gushmere::Client {

struct TutorialReplayData;

// Shows a clip of a level. Who has a clip to show needs to know no more; layouts say what plays it.
class ClipWindow : public Engine::Component {
public:
    virtual void SetReplayData(const TutorialReplayData* clip) = 0;  // null for none; the same one goes on
};

}  // namespace Gushmere::Client
