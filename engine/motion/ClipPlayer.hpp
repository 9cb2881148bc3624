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

// Plays animation clips on the parts of its Figure and on other nodes below it, by their ids ("." is its own node).
//
//   player->Play("walk");                 // does nothing if "walk" is playing; may be called in each frame
//   player->Play("talk");                 // plays at the same time, since it has another channel
//   Listen(player->Ended, &Cup::Thrown);  // passes the clip's name
//
// Clips move parts relative to their normal place, which code may change at any time. If code moves a node in each
// frame, let the clip move a child of that node.
class ClipPlayer : public Component {
public:
    GUSHMERE_MEMBERS((std::string, Clips),    // path of the file in data/clips that contains the clips
                     (std::string, Clip),     // name of the clip that is played from the start
                     (float, Speed, 1),       // speed factor for all clips
                     (bool, StartsAnywhere),  // starts the clip at a random time, so that figures don't move in step
                     (bool, RealTime))        // uses real time, even if the scene is paused or fast-forwarded

    // Starts this clip and fades out the current clip of the same channel within `fadeSeconds`. An unknown name is
    // logged.
    void Play(std::string_view clip, float speed = 1, float fadeSeconds = 0.12f);
    // Ends the clip and moves the parts that it animates back to their normal places.
    void Stop(std::string_view clip, float fadeSeconds = 0.12f);
    bool IsPlaying(std::string_view clip) const;  // false once the clip has ended, even though the last pose stays
    float GetTime(std::string_view clip) const;
    void SetTime(std::string_view clip, float seconds);
    float GetLength(std::string_view clip) const;

    Base::Event<ClipPlayer, std::string> Ended;    // raised when a clip that doesn't loop has ended; passes its name
    Base::Event<ClipPlayer, std::string> Reached;  // raised at each event in a clip; passes its name

    void Start() override;
    void Update() override;

private:
    struct Part {  // an animated property of a node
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
        std::vector<size_t> Parts;  // for each track, the index of its part; NoPart if the figure doesn't have it
    };

    static constexpr size_t NoPart = SIZE_MAX;
    const ClipSet* GetClipSet();
    const Playing* FindPlaying(std::string_view clip) const;
    Playing* FindPlaying(std::string_view clip) {
        return const_cast<Playing*>(static_cast<const ClipPlayer*>(this)->FindPlaying(clip));
    }
    void Bind(Playing& one);
    size_t FindPart(const Engine::Clip::Track& track);
    void Advance(size_t index, float seconds);
    void RaiseEvents(const Engine::Clip& clip, float from, float to);
    void Apply();
    float Read(const Part& part) const;
    void Write(Part& part, float value) const;

    std::string loadedClips;
    const ClipSet* set = nullptr;
    std::vector<Part> parts;
    std::vector<Playing> playing;
};

}  // namespace Engine
