#pragma once
#include <string>
#include <typeinfo>

#include "engine/app/App.hpp"

// The game's own services: one object a type, which lives as long as the app. Any code on the main thread reaches it
// through `Instance`, which makes it on first use. Views and screens are no singletons: they end with their scene.
//
//   class InputManager : public Singleton<InputManager> { ... };
//   if (auto* input = InputManager::Instance()) ...      // null only while the app ends
namespace Gushmere::Client {

// The running game. Throws if there is none. Components use their own GetApp().
Engine::App& GetRunningApp();

namespace Detail {
// Null, with a warning, when there is no app or it ends.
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
    // Whether it was made; never makes it.
    static bool HasInstance();

protected:
    Singleton() = default;
    ~Singleton() = default;
};

// Makes this app the running game. First thing after the app itself; it ends with the app.
void SetRunningApp(Engine::App& app);
bool HasRunningApp();

std::string FullName(const std::type_info& type);  // for messages: "Gushmere::Client::InputManager"

template <class T>
bool Singleton<T>::HasInstance() {
    return HasRunningApp() && GetRunningApp().Members.Get<T>();
}

}  // namespace Gushmere::Client
