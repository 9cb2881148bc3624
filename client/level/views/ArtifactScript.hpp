#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// An artefact in the ground, until a mole or a drill finds it.
class ArtifactScript : public LevelView<LevelArtifact> {
protected:
    void Bound() override;

private:
    void OnPickUp();
};

}  // namespace Gushmere::Client
