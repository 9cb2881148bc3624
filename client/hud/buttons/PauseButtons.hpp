#pragma once
#include "client/hud/GushmereButton.hpp"

namespace Gushmere::Client {

// Opens the pause menu, or closes whatever menu is open.
class PauseButton : public GushmereButton {
public:
    void Update() override;

protected:
    void OnClick() override;

private:
    bool isKeySpent = false;  // it ended something when it went down
};

// The pause menu's own.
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
    bool IsTaught() const;
    void Leave();
};
class EndGameButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;

private:
    void GiveBack();
};
class ExitReplayButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;
};

// In online games: that the land waits, though the others play on.
class LandIsKeptNote : public LevelComponent {
public:
    void Enabled() override;
};

}  // namespace Gushmere::Client
