#include "client/foundation/running/Singleton.hpp"

#include <cxxabi.h>

#include <cstdlib>
#include <stdexcept>
#include <typeindex>
#include <unordered_set>

#include "base/Log.hpp"

namespace Gushmere::Client {
namespace {

Engine::App* running = nullptr;

// Resets `running` when the app ends. An object of this type is the app's first member, and therefore destroyed last.
struct RunningApp {
    explicit RunningApp(Engine::App& app) { running = &app; }
    ~RunningApp() { running = nullptr; }
};

}  // namespace

std::string FullName(const std::type_info& type) {
    int status = 0;
    char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    const std::string text = name ? name : type.name();
    std::free(name);
    return text;
}

void SetRunningApp(Engine::App& app) {
    if (running) throw std::logic_error("a game is running already");
    app.Members.Add<RunningApp>(app);
}

bool HasRunningApp() { return running != nullptr; }

Engine::App& GetRunningApp() {
    if (!running) throw std::logic_error("no game is running");
    return *running;
}

Engine::App* Detail::AppForSingleton(const std::type_info& type) {
    constexpr Base::Log log("Singleton");
    if (running && !running->Members.IsEnding()) {
        static std::unordered_set<std::type_index> created;
        if (created.insert(type).second)
            log.Info("[Singleton] An instance of {0} is needed in the scene, so '(singleton) {0}' was created",
                     FullName(type));
        return running;
    }
    log.Warn("[Singleton] Instance '{}' already destroyed on application quit. Won't create again - returning null.",
             FullName(type));
    return nullptr;
}

}  // namespace Gushmere::Client
