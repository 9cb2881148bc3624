#pragma once
#include <string_view>

namespace Gushmere::Client {

// Stores a switch in the player's preferences as 1 or 0. Any other number counts as off.
bool SetBool(std::string_view name, bool value);
bool GetBool(std::string_view name, bool defaultValue);

// An on/off setting of this device: its key in the preferences and its default value.
struct Switch {
    const char* Key;
    bool Usual;
    bool OnDesktops = Usual;

    bool IsOn() const;
    bool Set(bool value) const { return SetBool(Key, value); }
};
struct Number {
    const char* Key;
    int Usual;
    int OnDesktops = Usual;

    int Get() const;
    void Set(int value) const;
};

// The settings that the player can change, for example `if (Settings::ShowTutorials.IsOn()) ...`
namespace Settings {

inline constexpr Switch ShowTutorials{"Settings.ShowTutorials", true};
inline constexpr Switch ShowProfitsPanel{"Settings.ShowProfitsPanel", true};
inline constexpr Switch SkipLoadingScreen{"Settings.SkipLoadingScreen", false, true};
inline constexpr Switch LandAuctionConfirmation{"Settings.LandAuctionConfirmation", true};
inline constexpr Switch ScannerScope{"Settings.ScannerScope", true};
inline constexpr Switch MoleScope{"ShowMoleScopeView", true};
// Shows the number of wagons for each buyer.
inline constexpr Switch WagonWheelNumbers{"ShowExtraNumbersWagonWheel", true};
// Whether joints should only open and shut while Ctrl is held. It is stored, but has no effect yet.
inline constexpr Switch CtrlToToggle{"Settings.Input.Elbow.CtrlToToggle", false};
// If on, the mouse wheel doesn't move wagons.
inline constexpr Switch CompanyMousewheel{"Settings.Accessibility.CompanyMousewheel", false};

inline constexpr Switch ShowAA{"Settings.ShowAA", true};  // antialiasing
// Frames per second. The default is lower on phones, to save their batteries.
inline constexpr Number FrameRate{"Settings.Framerate", 30, 60};
inline constexpr Number MousePointer{"Settings.MousePointer", 0};
inline constexpr Switch FullScreen{"Settings.FullScreen", true};
// 0 if the player hasn't chosen a resolution yet.
inline constexpr Number ResolutionWidth{"Settings.ResolutionWidth", 0};
inline constexpr Number ResolutionHeight{"Settings.ResolutionHeight", 0};
// The resolution in full screen. 0 stands for the screen's own.
inline constexpr Number FullScreenWidth{"Settings.FullScreenWidth", 0};
inline constexpr Number FullScreenHeight{"Settings.FullScreenHeight", 0};
inline constexpr Switch LargeTexts{"Settings.Accessibility.Text", false};
inline constexpr Switch ReadableFont{"Settings.Accessibility.DyslexicFriendlyFont", false};

inline constexpr Switch KeepsOnlineData{"permission_online_data", false};
inline constexpr Switch KeepsChallengeData{"permission_challenge_data", false};
inline constexpr Switch BlocksFriendRequests{"BlockFriendRequests", false};
inline constexpr Switch ShowFrameRate{"displayFPSCounter", false};

}  // namespace Settings

}  // namespace Gushmere::Client
