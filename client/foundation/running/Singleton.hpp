#pragma once
#include <string>
#include <typeinfo>

#include "engine/app/App.hpp"

// Base class for the game's services. There is one object of each type, which exists as long as the app. `Instance`
// creates it on first use and can be called from any code on the main thread. Views and screens aren't singletons,
// because they end with their scene.
//
//   class InputManager : public Singleton<InputManager> { ... };
//   if (auto* input = InputManager::Instance()) ...      // null only while the app ends
namespace Gushmere::Client {

// Returns the running app and throws if there is none. Components should use their own GetApp().
Engine::App& GetRunningApp();

namespace Detail {
// Returns the running app for a singleton. Logs a warning and returns null if there is no app, or if it is ending.
Engine::App* AppForSingleton(const std::type_info& type);
}  // namespace Detail

template <class T>
class Singleton {
public:
    Singleton(const Singleton&) = delete;
    Singleton& operator=(const Singleton&) = delete;

    static T* Instance() {
        Engine::App* app = Detail::AppForSingleton(typeid(T));
        return app ? &app->Members.GetOrAdd<T>() : nullptr;
    }
    // Returns whether the service exists, without creating it.
    static bool HasInstance();

protected:
    Singleton() = default;
    ~Singleton() = default;
};

// Registers the running app. Call it directly after creating the app. The registration ends with the app.
void SetRunningApp(Engine::App& app);
bool HasRunningApp();

// Returns a name for the log, such as "Gushmere::Client::InputManager".
std::string FullName(const std::type_info& type);

template <class T>
bool Singleton<T>::HasInstance() {
    return HasRunningApp() && GetRunningApp().Members.Get<T>();
}

}  // namespace Gushmere::Client
