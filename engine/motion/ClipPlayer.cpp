/*
 * Blends the running clips of a figure and writes the result to its nodes and images. Play and
 * Stop change only the list of playing clips. Update then moves each clip's time and weight,
 * raises its events and calls Apply, which starts every part from its normal value, adds the
 * clips' share and writes the sum. Parts stay in their list after their clips are gone, so that
 * Apply puts them back to normal. Playing clips refer to parts by index, so parts may only be
 * appended.
 */
#include "engine/motion/ClipPlayer.hpp"

#include <algorithm>
#include <cmath>

#include "base/Log.hpp"
#include "engine/app/App.hpp"
#include "engine/motion/Figure.hpp"
#include "engine/motion/Motions.hpp"
#include "engine/render/Image.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {
namespace {

using Property = Clip::Property;

// Relies on the order of the enum: a property inserted between ScaleX and Blue would be
// multiplied, not added.
bool IsFactor(Property what) { return what >= Property::ScaleX && what <= Property::Blue; }
bool IsChoice(Property what) { return what == Property::Visible || what == Property::Picture; }

}  // namespace

ENGINE_COMPONENT(ClipPlayer);

// Playing entries point to clips of the previous set, so they are dropped when Clips changes.
// Update doesn't call this; a new path takes effect with the next Play or GetLength.
const ClipSet* ClipPlayer::GetClipSet() {
    if (loadedClips != Clips) {
        loadedClips = Clips;
        set = GetApp().Motions.GetClips(Clips);
        playing.clear();
    }
    return set;
}

// Skips clips that are fading out. If such a clip is played again, it gets a second entry that
// fades in while the first one fades out.
const ClipPlayer::Playing* ClipPlayer::FindPlaying(std::string_view clip) const {
    for (const Playing& one : playing) {
        if (!one.Leaves && one.What->Name == clip) return &one;
    }
    return nullptr;
}

void ClipPlayer::Play(std::string_view name, float speed, float fadeSeconds) {
    constexpr Base::Log log("ClipPlayer");
    const ClipSet* clips = GetClipSet();
    const Engine::Clip* clip = clips ? clips->Find(name) : nullptr;
    if (!clip) {
        log.Error("{}: \"{}\" has no clip \"{}\"", GetNode().GetPath(), Clips, name);
        return;
    }
    // A running loop keeps its time and weight, so a call in each frame doesn't disturb it. A clip
    // that doesn't loop starts again from 0.
    if (Playing* same = FindPlaying(name)) {
        same->Speed = speed;
        if (!clip->Loops) same->Time = 0;
        same->HasEnded = false;
        return;
    }
    // The change of weight per second: 0.25 seconds give 4. The old and new clips of a channel
    // share this step, so halfway through a fade from full weight both are at 0.5. Without a fade,
    // the huge step brings the old weight to 0 in one ordinary frame.
    const float step = fadeSeconds > 0 ? 1 / fadeSeconds : 1e9f;
    for (Playing& one : playing) {
        if (one.What->Channel != clip->Channel) continue;
        one.Leaves = true;
        one.WeightStep = step;
    }
    Playing one;
    one.What = clip;
    one.Speed = speed;
    one.Weight = fadeSeconds > 0 ? 0 : 1;
    one.WeightStep = step;
    playing.push_back(std::move(one));
}

void ClipPlayer::Stop(std::string_view name, float fadeSeconds) {
    if (Playing* one = FindPlaying(name)) {
        one->Leaves = true;
        one->WeightStep = fadeSeconds > 0 ? 1 / fadeSeconds : 1e9f;
    }
}

bool ClipPlayer::IsPlaying(std::string_view name) const {
    const Playing* one = FindPlaying(name);
    return one && !one->HasEnded;
}

float ClipPlayer::GetTime(std::string_view name) const {
    const Playing* one = FindPlaying(name);
    return one ? one->Time : 0;
}

// A clip that has ended takes the pose of the new time but doesn't run on, since HasEnded stays
// set.
void ClipPlayer::SetTime(std::string_view name, float seconds) {
    if (Playing* one = FindPlaying(name)) one->Time = std::clamp(seconds, 0.f, one->What->Length);
}

float ClipPlayer::GetLength(std::string_view name) const {
    const ClipSet* clips = const_cast<ClipPlayer*>(this)->GetClipSet();
    const Engine::Clip* clip = clips ? clips->Find(name) : nullptr;
    return clip ? clip->Length : 0;
}

void ClipPlayer::Start() {
    if (Clip.empty() || !playing.empty()) return;
    Play(Clip, 1, 0);
    if (StartsAnywhere && !playing.empty()) playing.back().Time = GetScene().Random.Range(0.f, GetLength(Clip));
}

void ClipPlayer::Update() {
    const float seconds = GetMotionTime(*this, RealTime);
    // Uses an index because event handlers can call Play and make the list grow. A clip added that
    // way is advanced in the same pass.
    for (size_t i = 0; i < playing.size(); ++i) Advance(i, seconds);
    Apply();
    std::erase_if(playing, [](const Playing& one) { return one.Leaves && one.Weight <= 0; });
}

void ClipPlayer::Advance(size_t index, float seconds) {
    Playing& one = playing[index];
    one.Weight = std::clamp(one.Weight + seconds * one.WeightStep * (one.Leaves ? -1.f : 1.f), 0.f, 1.f);
    // The weight has to change before this exit, so that a clip resting in its last pose can still
    // fade out.
    if (one.HasEnded) return;
    const Engine::Clip& clip = *one.What;
    const float from = one.Time, to = from + seconds * one.Speed * Speed;
    const bool passes = to >= clip.Length || to < 0;
    // A loop of 0.8 seconds that gets to 0.85 continues at 0.05. Played backwards to -0.1, it
    // continues at 0.7, since floor rounds down to -1.
    one.Time = !passes      ? to
               : clip.Loops ? to - clip.Length * std::floor(to / clip.Length)
                            : std::clamp(to, 0.f, clip.Length);
    one.HasEnded = passes && !clip.Loops;
    if (one.Leaves) return;
    // Event handlers can play other clips, which may invalidate `one`. Therefore `one` isn't used below this line.
    const float now = one.Time;
    const bool hasEnded = one.HasEnded;
    if (to >= from) {
        // Each range includes its start but not its end, so an event exactly at `to` waits for the
        // next frame and isn't raised twice. The bound beyond the length catches an event at the
        // very end. A step from 0.75 to 0.85 in a loop of 0.8 seconds covers the end first, then 0
        // to 0.05.
        RaiseEvents(clip, from, passes ? clip.Length + 1 : to);
        if (passes && clip.Loops) RaiseEvents(clip, 0, now);
    }
    if (!hasEnded) return;
    // A handler of Reached may have stopped or replaced this clip; then nothing follows. The next
    // clip starts before Ended is raised, so that a handler's own Play on that channel has the
    // last word.
    if (!clip.Then.empty() && FindPlaying(clip.Name)) Play(clip.Then);
    Ended.Raise(*this, clip.Name);
}

void ClipPlayer::RaiseEvents(const Engine::Clip& clip, float from, float to) {
    for (const auto& event : clip.Events) {
        if (event.Time >= from && event.Time < to) Reached.Raise(*this, event.Name);
    }
}

// --- Parts

size_t ClipPlayer::FindPart(const Engine::Clip::Track& track) {
    Node* node = track.Part == "." ? &GetNode() : nullptr;
    // A part of the figure takes precedence over another node found by the same id.
    if (const Figure* figure = GetNode().Get<Figure>(); figure && !node) node = figure->GetPart(track.Part);
    if (!node) node = GetNode().Find(track.Part);
    if (!node) return NoPart;
    // Clips that animate the same property of a node must share one Part. A second one, created
    // during a movement, would take the animated value for the normal one.
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].At == node && parts[i].What == track.What) return i;
    }
    Part part;
    part.At = node;
    part.Drawn = node->Get<Image>();
    part.What = track.What;
    part.Rest = part.Written = Read(part);
    if (part.Drawn) part.RestPicture = part.WrittenPicture = part.Drawn->Picture;
    parts.push_back(part);
    return parts.size() - 1;
}

void ClipPlayer::Bind(Playing& one) {
    // NoPart is stored too, because Apply matches tracks and parts by index and takes equal counts
    // as a sign that the clip is bound. A node added later therefore isn't picked up by an entry
    // that is already bound.
    for (const auto& track : one.What->Tracks) one.Parts.push_back(FindPart(track));
}

void ClipPlayer::Apply() {
    const float perPixel = 1 / GetPicturePixelsPerUnit(GetNode());
    for (Playing& one : playing) {
        if (one.Parts.size() != one.What->Tracks.size()) Bind(one);
    }
    // If the normal X is 10 and a clip adds 3, 13 is written. Reading 13 in the next frame keeps
    // the 10; reading 20 makes 20 the normal value. The comparison is exact, so getters must
    // return precisely what Write has set.
    for (Part& part : parts) {
        if (!part.At) continue;
        if (part.What == Property::Picture) {
            if (part.Drawn && part.Drawn->Picture != part.WrittenPicture) part.RestPicture = part.Drawn->Picture;
            part.Picture = part.RestPicture;
        } else if (const float now = Read(part); now != part.Written) {
            part.Rest = now;  // other code has set a new normal value since the last frame
        }
        part.Now = part.Rest;
    }
    for (const Playing& one : playing) {
        for (size_t i = 0; i < one.Parts.size(); ++i) {
            if (one.Parts[i] == NoPart) continue;
            const Engine::Clip::Track& track = one.What->Tracks[i];
            Part& part = parts[one.Parts[i]];
            const float value = track.At(one.Time);
            if (IsChoice(track.What)) {
                // Choices can't be blended, so a clip counts from half its weight on. If several
                // qualify, the latest in the list wins.
                if (one.Weight < 0.5f) continue;
                part.Now = value;
                if (!track.Pictures.empty()) part.Picture = track.Pictures[static_cast<size_t>(value)];
            } else if (IsFactor(track.What)) {
                // Fades from the neutral factor 1: a factor of 0.5 at weight 0.5 multiplies by
                // 0.75.
                part.Now *= Lerp(1.f, value, one.Weight);
            } else {
                part.Now += value * one.Weight * (track.What == Property::Angle ? 1 : perPixel);
            }
        }
    }
    for (Part& part : parts) {
        if (part.At) Write(part, part.Now);
    }
}

float ClipPlayer::Read(const Part& part) const {
    const Node& node = *part.At;
    // Without an image, the default colour yields 1 for each channel, and Write leaves the tint
    // out.
    const Color tint = part.Drawn ? part.Drawn->Tint : Color{};
    switch (part.What) {
        case Property::X:
            return node.GetPosition().X;
        case Property::Y:
            return node.GetPosition().Y;
        case Property::Angle:
            return node.GetAngle();
        case Property::ScaleX:
            return node.GetScale().X;
        case Property::ScaleY:
            return node.GetScale().Y;
        case Property::Opacity:
            return node.GetOpacity();
        case Property::Red:
            return tint.R;
        case Property::Green:
            return tint.G;
        case Property::Blue:
            return tint.B;
        case Property::Visible:
            return node.IsActive() ? 1 : 0;
        case Property::Picture:
            // Apply compares pictures by pointer, so their number has no meaning here.
            break;
    }
    return 0;
}

void ClipPlayer::Write(Part& part, float value) const {
    Node& node = *part.At;
    part.Written = value;
    Image* image = part.Drawn.Get();
    switch (part.What) {
        case Property::X:
            // Takes Y from the node at this moment, since it belongs to another Part that may have
            // been written just before.
            return node.SetPosition({value, node.GetPosition().Y});
        case Property::Y:
            return node.SetPosition({node.GetPosition().X, value});
        case Property::Angle:
            return node.SetAngle(value);
        case Property::ScaleX:
            return node.SetScale({value, node.GetScale().Y});
        case Property::ScaleY:
            return node.SetScale({node.GetScale().X, value});
        case Property::Opacity:
            return node.SetOpacity(value);
        case Property::Red:
            if (image) image->Tint.R = value;
            return;
        case Property::Green:
            if (image) image->Tint.G = value;
            return;
        case Property::Blue:
            if (image) image->Tint.B = value;
            return;
        case Property::Visible:
            return node.SetActive(value > 0.5f);
        case Property::Picture:
            if (image) image->Picture = part.WrittenPicture = part.Picture;
            return;
    }
}

}  // namespace Engine
