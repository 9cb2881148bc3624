#pragma once
#include "client/foundation/looks/GushmereHelper.hpp"
#include "client/level/LevelScript.hpp"
#include "engine/app/App.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Scene.hpp"

namespace Gushmere::Client {

// Base of all that lives in a level's scene, be it ground, HUD or effect: it knows the running level.
class LevelComponent : public Engine::Component {
protected:
    LevelScript& GetLevelScript() const { return LevelScript::Of(GetScene()); }
    Level& GetLevel() const { return *GetLevelScript().level; }

    // From the level's units to the scene's.
    Engine::Vec2 ToWorld(GamePosition p) const { return GushmereHelper::Of(GetScene()).ToWorldPosition(p); }
    float ToWorld(Fix32 length) const { return length.Float() * GushmereHelper::Of(GetScene()).WorldScale(); }

    void PlaySound(std::string_view path, float volume = 1) const { GetLevelScript().PlaySound(path, volume); }
    // Machines and animals at work.
    bool IsWorkHeard() const {
        return GetLevelScript().PlaySounds() && !GetScene().IsPaused() && !GetLevel().Data().Done;
    }
    // For sounds that go on: call it each frame.
    void KeepPlaying(Engine::VoiceId& voice, std::string_view path, bool plays) const {
        Engine::Audio& audio = GetApp().Audio;
        if (plays && !audio.IsPlaying(voice)) voice = audio.Play(audio.GetSound(path));
        if (!plays && voice != 0) audio.Stop(std::exchange(voice, 0), 0.2f);
    }
};

// Base of what shows one object of the level. LevelScript makes it (LevelViews.cpp has the list), hands it its object
// and puts its node there; everything else a view does in Bound and Update:
//
//   class SiloScript : public LevelView<Silo> {
//       void Bound() override { Listen(Shown().SiloUpgraded, &SiloScript::ShowTier); ShowTier(); }
//       void Update() override { fill->Fill = Shown().OilFillFraction().Float(); }
//   };
//   ENGINE_COMPONENT(SiloScript);       // in the .cpp; data/layouts/level/silo.json holds the node
//
// A view draws; it never changes what it shows but through the level's commands.
template <class T>
class LevelView : public LevelComponent {
public:
    T& Shown() const { return *shown; }
    void Bind(T& object) {
        shown = &object;
        if constexpr (requires { object.Destroyed; }) {
            if (object.Destroyed) return GetNode().Destroy();  // before this scene was opened
        }
        if constexpr (requires(GamePosition p) { p = object.Position; }) {
            GetNode().SetPosition(ToWorld(object.Position));
        } else if constexpr (requires(Fix32 i) { i = object.Position; }) {
            GetNode().SetPosition(ToWorld(GamePosition(object.Position, Fix32::Zero())));
        }
        Bound();
    }

protected:
    virtual void Bound() {}  // after Created: the object is there, the node stands at it

private:
    T* shown = nullptr;
};

}  // namespace Gushmere::Client
