#pragma once
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Engine {

class ClipSet;
class Resources;
struct ParticleRecipe;

// Loads the clips and particle recipes of the data folder. Each file is read once. Methods return null if a file is
// missing or faulty, which is logged once.
class Motions {
public:
    explicit Motions(Resources& resources);
    ~Motions();
    const ClipSet* GetClips(std::string_view path);             // reads data/clips/<path>.json
    const ParticleRecipe* GetParticles(std::string_view path);  // reads data/particles/<path>.json

    // Whether nodes with an Entrance appear gradually. App::Run turns it on, so that tests and tools see the final
    // state.
    bool PlaysEntrances = false;

private:
    template <class T>
    using Files = std::map<std::string, std::unique_ptr<T>, std::less<>>;
    template <class T>
    const T* Get(Files<T>& files, const char* folder, std::string_view path);

    Resources& resources;
    Files<ClipSet> clips;
    Files<ParticleRecipe> particles;
};

}  // namespace Engine
