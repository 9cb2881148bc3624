#pragma once
#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Base class for all components in a level's scene. Gives access to the running level.
class LevelComponent : public Engine::Component {
protected:
    LevelScript& GetLevelScript() const { return LevelScript::Of(GetScene()); }
    Level& GetLevel() const { return *GetLevelScript().level; }

    // Converts a position of the level to the scene's world.
    Engine::Vec2 ToWorld(GamePosition p) const { return GushmereHelper::Of(GetScene()).ToWorldPosition(p); }
    float ToWorld(Fix32 length) const { return length.Float() * GushmereHelper::Of(GetScene()).WorldScale(); }

    void PlaySound(std::string_view path, float volume = 1) const { GetLevelScript().PlaySound(path, volume); }
    // Returns whether machines and animals are audible.
    bool IsWorkAudible() const {
        return GetLevelScript().PlaySounds() && !GetScene().IsPaused() && !GetLevel().Data().Done;
    }
    // Starts or stops a continuous sound. Must be called in each frame. The sound fades in and out, because hooves and
    // pumps often rest for only a moment.
    void UpdateContinuousSound(Engine::VoiceId& voice, std::string_view path, bool plays) const {
        constexpr float Fade = 0.4f;
        Engine::Audio& audio = GetApp().Audio;
        if (plays && !audio.IsPlaying(voice)) {
            voice = audio.Play(audio.GetSound(path), {.Volume = 0});
            audio.SetVolume(voice, 1, Fade);
        }
        if (!plays && voice != 0) audio.Stop(std::exchange(voice, 0), Fade);
    }
};

// Base class for the view of a level's object. LevelScript creates views (LevelViews.cpp has the list), sets their
// object and positions their node. Derived classes override Bound and Update:
//
//   class SiloScript : public LevelView<Silo> {
//       void Bound() override { Listen(Shown().SiloUpgraded, &SiloScript::ShowTier); ShowTier(); }
//       void Update() override { fill->Fill = Shown().OilFillFraction().Float(); }
//   };
//   ENGINE_COMPONENT(SiloScript);       // in the .cpp; data/layouts/level/silo.json holds the node
//
// A view only displays its object. To change the object, it must use the level's commands.
template <class T>
class LevelView : public LevelComponent {
public:
    T& Shown() const { return *shown; }
    void Bind(T& object) {
        shown = &object;
        if constexpr (requires { object.Destroyed; }) {
            if (object.Destroyed) return GetNode().Destroy();  // the object was removed before this scene was opened
        }
        if constexpr (requires(GamePosition p) { p = object.Position; }) {
            GetNode().SetPosition(ToWorld(object.Position));
        } else if constexpr (requires(Fix32 i) { i = object.Position; }) {
            GetNode().SetPosition(ToWorld(GamePosition(object.Position, Fix32::Zero())));
        }
        Bound();
    }

protected:
    virtual void Bound() {}  // called after Created, when the object and the position are set

private:
    T* shown = nullptr;
};

}  // namespace Gushmere::Client
