#include "engine/motion/Motions.hpp"

#include <nlohmann/json.hpp>

#include "base/Log.hpp"
#include "engine/motion/Clips.hpp"
#include "engine/motion/ParticleRecipe.hpp"
#include "engine/resources/Resources.hpp"

namespace Engine {

Motions::Motions(Resources& resources) : resources(resources) {}
Motions::~Motions() = default;

template <class T>
const T* Motions::Get(Files<T>& files, const char* folder, std::string_view path) {
    constexpr Base::Log log("Motions");
    if (const auto found = files.find(path); found != files.end()) return found->second.get();
    auto& made = files[std::string(path)];
    const std::string file = std::string(folder) + "/" + std::string(path);
    try {
        made = std::make_unique<T>(T::Read(nlohmann::json::parse(resources.GetText(file)), resources));
    } catch (const std::exception& error) {
        log.Error("{}: {}", file, error.what());
    }
    return made.get();
}

const ClipSet* Motions::GetClips(std::string_view path) { return Get(clips, "clips", path); }
const ParticleRecipe* Motions::GetParticles(std::string_view path) { return Get(particles, "particles", path); }

}  // namespace Engine
