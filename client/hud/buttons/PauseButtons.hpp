#pragma once
#include "client/hud/GushmereButton.hpp"

namespace Gushmere::Client {

// Opens the pause menu, or closes whatever menu is open.
class PauseButton : public GushmereButton {
protected:
    void OnClick() override;
};

// The pause menu's own.
class ClosePauseButton : public GushmereButton {
protected:
    void OnClick() override;
};
class SaveAndQuitButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;
};
class EndGameButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;
};
class ExitReplayButton : public GushmereButton {
public:
    void Enabled() override;

protected:
    void OnClick() override;
};

}  // namespace Gushmere::Client
