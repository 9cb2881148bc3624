#pragma once
#include "client/hud/GushmereButton.hpp"
#include "engine/render/Image.hpp"
#include "engine/text/Label.hpp"

namespace Gushmere::Client {

// The date in the HUD: opens the calendar, shows how much extra time is left, and what was found in this ground.
class CalendarButton : public GushmereButton {
public:
#define CALENDAR_BUTTON_FIELDS(F)                      \
    F(Engine::Child<Engine::Label>, date, {})          \
    F(Engine::Child<Engine::Node>, tip, {})            \
    F(Engine::Child<Engine::Node>, extraTimeRoot, {})  \
    F(Engine::Child<Engine::Image>, extraTimeFill, {}) \
    F(Engine::Child<Engine::Image>, diamondDisplay, {})
    GUSHMERE_DERIVED_FIELDS(GushmereButton, CALENDAR_BUTTON_FIELDS)
#undef CALENDAR_BUTTON_FIELDS

    void Start() override;
    void Update() override;

protected:
    void OnClick() override;

private:
    void ShowFind(const Engine::Sprite* picture);
    void UpdateText();
};

// The months of the lease: those gone are crossed out, those beyond its end are grey. Here the rest of it is given
// back, and a diamond buys days.
class CalendarMenu : public LevelComponent {
public:
#define CALENDAR_MENU_FIELDS(F)                            \
    F(Engine::Child<Engine::Node>, months, {})             \
    F(Engine::Child<Engine::Label>, leaseValue, {})        \
    F(Engine::Child<Engine::Button>, withdrawLease, {})    \
    F(Engine::Child<Engine::Button>, endNow, {})           \
    F(Engine::Child<Engine::Button>, useDiamond, {})       \
    F(Engine::Child<Engine::Label>, diamondButtonText, {}) \
    F(Engine::Child<Engine::Image>, diamondImage, {})      \
    F(float, greyOpacity, 0.35f)
    GUSHMERE_FIELDS(CALENDAR_MENU_FIELDS)
#undef CALENDAR_MENU_FIELDS

    void Created() override;
    void Enabled() override { Refresh(); }

private:
    void Refresh();
    void ShowMonths();
    void ShowDiamond();
    bool HasDiamonds() const;  // the land may hold some
    void AskForReturn();
    void AskForEnd();
};

}  // namespace Gushmere::Client
