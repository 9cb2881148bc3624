#include "client/foundation/running/Scenes.hpp"

#include <stdexcept>

#include "base/Log.hpp"
#include "client/foundation/running/Singleton.hpp"

namespace Gushmere::Client {

void WarnMissingInScene(const Engine::Component& owner, const std::type_info& wanted) {
    Base::Log("Extensions")
        .Warn("{} requires a {} in the scene to function", FullName(typeid(owner)), FullName(wanted));
}

void ThrowMissingInScene(const Engine::Scene& scene, const std::type_info& wanted) {
    throw std::logic_error("scene \"" + scene.GetName() + "\" has no " + FullName(wanted));
}

}  // namespace Gushmere::Client
