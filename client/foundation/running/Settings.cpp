#include "client/foundation/running/Settings.hpp"

#include "base/Log.hpp"
#include "client/foundation/running/Desktop.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

bool SetBool(std::string_view name, bool value) {
    try {
        GetRunningApp().Preferences.SetInt(name, value ? 1 : 0);
        return true;
    } catch (const std::exception& error) {
        Base::Log("Extensions").Error("{}", error.what());
        return false;
    }
}

bool GetBool(std::string_view name, bool defaultValue) {
    return GetRunningApp().Preferences.GetInt(name, defaultValue ? 1 : 0) == 1;
}

bool Switch::IsOn() const { return GetBool(Key, Desktop::IsHere() ? OnDesktops : Usual); }

int Number::Get() const { return GetRunningApp().Preferences.GetInt(Key, Desktop::IsHere() ? OnDesktops : Usual); }
void Number::Set(int value) const { GetRunningApp().Preferences.SetInt(Key, value); }

}  // namespace Gushmere::Client
