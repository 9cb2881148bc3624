#pragma once
#include "client/hud/GushmereButton.hpp"

namespace Gushmere::Client {

// Opens the pause menu, or closes any open menu.
class PauseButton : public GushmereButton {
public:
    void Update() override;

protected:
    void OnClick() override;

private:
    bool isKeyHandled = false;  // whether the current key press has already closed something else
};

// The button inside the pause menu that closes it.
class ClosePauseButton : public GushmereButton {
protected:
    void OnClick() override;
};
class ResumeButton : public ClosePauseButton {
public:
    void Enabled() override;
};
class SaveAndQuitButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;

private:
    bool IsSavingLocked() const;
    void Leave();
};
class EndGameButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;

private:
    void ReturnLeaseAndEnd();
};
class ExitReplayButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;
};

// A note in the pause menu of online games with a single level. It says that the player can continue this land later.
class LandIsKeptNote : public LevelComponent {
public:
    void Enabled() override;
};

}  // namespace Gushmere::Client
