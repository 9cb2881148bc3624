#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.hpp"
#include "engine/motion/Clips.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

class Image;

// Moves the parts of its node: those of its Figure, and other nodes below it by their ids ("." is the node itself).
//
//   player->Play("walk");                 // goes on if it walks already: may be called each frame
//   player->Play("talk");                 // on another channel, so at the same time
//   Listen(player->Ended, &Cup::Thrown);  // names the clip
//
// Parts come to rest where code puts them; a clip's movement is added to that. Where code moves a node step by step,
// let the clip move a child of it.
class ClipPlayer : public Component {
public:
    GUSHMERE_MEMBERS((std::string, Clips),    // a file of data/clips
                     (std::string, Clip),     // plays from the start
                     (float, Speed, 1),       // of all; 0 stands still
                     (bool, StartsAnywhere),  // so that a crowd isn't in step
                     (bool, RealTime))        // whatever the scene's time scale and pause

    // Replaces what plays on the clip's channel, within `fadeSeconds`. An unknown clip is logged.
    void Play(std::string_view clip, float speed = 1, float fadeSeconds = 0.12f);
    // Its parts go back to rest.
    void Stop(std::string_view clip, float fadeSeconds = 0.12f);
    bool IsPlaying(std::string_view clip) const;  // false once it has ended, though it keeps its last pose
    float GetTime(std::string_view clip) const;
    void SetTime(std::string_view clip, float seconds);
    float GetLength(std::string_view clip) const;

    Base::Event<ClipPlayer, std::string> Ended;    // of clips that don't loop; with the clip's name
    Base::Event<ClipPlayer, std::string> Reached;  // an event of a clip; with its name

    void Start() override;
    void Update() override;

private:
    struct Part {  // one property of one node
        Handle<Node> At;
        Handle<Image> Drawn;
        Engine::Clip::Property What{};
        float Rest = 0, Written = 0, Now = 0;
        const Sprite *RestPicture = nullptr, *WrittenPicture = nullptr, *Picture = nullptr;
    };
    struct Playing {
        const Engine::Clip* What = nullptr;
        float Time = 0, Speed = 1, Weight = 0, WeightStep = 0;
        bool Leaves = false, HasEnded = false;
        std::vector<size_t> Parts;  // one a track; NoPart where the figure has none
    };

    static constexpr size_t NoPart = SIZE_MAX;
    const ClipSet* GetSet();
    const Playing* FindPlaying(std::string_view clip) const;
    Playing* FindPlaying(std::string_view clip) {
        return const_cast<Playing*>(static_cast<const ClipPlayer*>(this)->FindPlaying(clip));
    }
    void Bind(Playing& one);
    size_t FindPart(const Engine::Clip::Track& track);
    void Advance(size_t index, float seconds);
    void RaiseBetween(const Engine::Clip& clip, float from, float to);
    void Apply();
    float Read(const Part& part) const;
    void Write(Part& part, float value) const;

    std::string loadedClips;
    const ClipSet* set = nullptr;
    std::vector<Part> parts;
    std::vector<Playing> playing;
};

}  // namespace Engine
