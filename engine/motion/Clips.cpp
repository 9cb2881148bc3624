/*
 * Turns the JSON of a clip file into the clips that ClipPlayer samples. ClipSet::Read calls
 * ReadClip for each clip, which reads the general properties and passes each track to ReadTrack.
 * That makes a separate Track for each pair of part and property, with a curve from MakeCurve.
 * Mistakes are thrown as exceptions, and each level puts the name of its clip or track in front of
 * the message.
 */
#include "engine/motion/Clips.hpp"

#include <algorithm>
#include <array>
#include <limits>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

#include "engine/resources/Resources.hpp"

namespace Engine {
namespace {

using Json = nlohmann::json;
using Property = Clip::Property;

// A key of an animation: its time, a value for each property of the track ("scale" has two), and the kind of curve to
// the next key.
struct ClipKey {
    float Time;
    std::array<float, 4> Values{};
    std::string Way;
};

// The order matters: the property at index i takes Values[i] of each key. So "color" must list its
// properties as ReadTrack stores red, green, blue and alpha, and no list may exceed the four
// values of a key.
std::vector<Property> PropertiesOf(const std::string& word) {
    if (word == "x") return {Property::X};
    if (word == "y") return {Property::Y};
    if (word == "angle") return {Property::Angle};
    if (word == "scale") return {Property::ScaleX, Property::ScaleY};
    if (word == "scaleX") return {Property::ScaleX};
    if (word == "scaleY") return {Property::ScaleY};
    if (word == "opacity") return {Property::Opacity};
    if (word == "color") return {Property::Red, Property::Green, Property::Blue, Property::Opacity};
    if (word == "visible") return {Property::Visible};
    if (word == "sprite") return {Property::Picture};
    throw std::runtime_error("a part has no \"" + word + "\"");
}

Curve MakeCurve(const std::vector<ClipKey>& keys, size_t value, const Clip& clip, bool steps) {
    std::vector<Vec2> points;
    for (const ClipKey& key : keys) points.push_back({key.Time, key.Values[value]});
    // A loop counts as closed if its keys span the whole clip and end with the value they began
    // with, as in 0: -25, 0.4: 25, 0.8: -25 for a length of 0.8. Only then is the length passed on
    // instead of 0.
    const bool closed = clip.Loops && points.size() > 2 && points.front().X == 0 && points.back().X == clip.Length &&
                        points.front().Y == points.back().Y;
    Curve curve = Curve::Through(points, closed ? clip.Length : 0);
    // Replaces slopes that Curve::Through has chosen, and expects one curve key per point in the
    // same order. The last key has no section after it, so its kind of curve has no effect.
    for (size_t i = 0; i + 1 < keys.size(); ++i) {
        CurveKey &from = curve.Keys[i], &to = curve.Keys[i + 1];
        if (steps || keys[i].Way == "hold") {
            from.Out = std::numeric_limits<float>::infinity();
        } else if (keys[i].Way == "linear") {
            // Gives both ends the slope of the straight line: from 0 to 4 in 0.2 seconds is 20 per
            // second. The times can't be equal, since ReadTrack demands that they increase.
            from.Out = to.In = (to.Value - from.Value) / (to.Time - from.Time);
        }
    }
    return curve;
}

void ReadTrack(Clip& clip, const std::string& name, const Json& json, Resources& resources) {
    std::istringstream stream(name);
    // "body head y" becomes the parts "body" and "head" and the property "y", which is taken off
    // the end below.
    std::vector<std::string> words{std::istream_iterator<std::string>(stream), {}};
    if (words.size() < 2) throw std::runtime_error("expected parts and a property, such as \"leg angle\"");
    const std::string what = words.back();
    const std::vector<Property> properties = PropertiesOf(what);
    words.pop_back();
    std::vector<ClipKey> keys;
    std::vector<const Sprite*> pictures;
    for (const Json& item : json) {
        ClipKey key{item.at(0).get<float>(), {}, item.size() > 2 ? item.at(2).get<std::string>() : ""};
        if (!key.Way.empty() && key.Way != "hold" && key.Way != "linear") {
            throw std::runtime_error("the interpolation must be \"hold\" or \"linear\", not \"" + key.Way + "\"");
        }
        if (!keys.empty() && key.Time <= keys.back().Time)
            throw std::runtime_error("keys must be in chronological order");
        if (key.Time < 0 || key.Time > clip.Length) throw std::runtime_error("a key lies outside the clip");
        const Json& value = item.at(1);
        if (what == "sprite") {
            const std::string path = value;
            if (!resources.HasSprite(path)) throw std::runtime_error("there is no sprite \"" + path + "\"");
            // The value is the index that the sprite gets in `pictures`, so it must be set before
            // the sprite is added.
            key.Values[0] = static_cast<float>(pictures.size());
            pictures.push_back(resources.GetSprite(path));
        } else if (what == "color") {
            const Color color = resources.GetColor(value.get<std::string>());
            key.Values = {color.R, color.G, color.B, color.A};
        } else if (what == "visible") {
            key.Values[0] = value.get<bool>() ? 1 : 0;
        } else {
            // Fills all values, so that "scale" finds the same factor for both axes.
            key.Values.fill(value.get<float>());
        }
        keys.push_back(key);
    }
    if (keys.empty()) throw std::runtime_error("has no keys");
    const bool steps = what == "sprite" || what == "visible";
    for (const std::string& part : words) {
        const size_t at = part.find('@');
        const float delay = at == std::string::npos ? 0 : std::stof(part.substr(at + 1)) * clip.Length;
        for (size_t i = 0; i < properties.size(); ++i) {
            clip.Tracks.push_back(
                {part.substr(0, at), properties[i], MakeCurve(keys, i, clip, steps), pictures, delay, clip.Length});
        }
    }
}

Clip ReadClip(const std::string& name, const Json& json, Resources& resources) {
    Clip clip;
    clip.Name = name;
    // Read ahead of the other properties because ReadTrack checks key times against it. It must be
    // above 0, since ClipPlayer divides by it to wrap a loop.
    clip.Length = json.at("length");
    if (!(clip.Length > 0)) throw std::runtime_error("a clip needs a length");
    for (auto item = json.begin(); item != json.end(); ++item) {
        const std::string& word = item.key();
        if (word == "loops") {
            clip.Loops = item.value();
        } else if (word == "channel") {
            clip.Channel = item.value();
        } else if (word == "then") {
            clip.Then = item.value();
        } else if (word == "events") {
            for (const Json& event : item.value()) clip.Events.push_back({event.at(0), event.at(1)});
            // Events at the same time keep their order from the file.
            std::ranges::stable_sort(clip.Events, {}, &Clip::Event::Time);
        } else if (word != "length" && word != "tracks" && word != "comment") {
            throw std::runtime_error("unknown clip property \"" + word + "\"");
        }
    }
    // Tracks have to wait until the loop above is done, because MakeCurve needs to know whether
    // the clip loops.
    const Json tracks = json.value("tracks", Json::object());
    for (auto track = tracks.begin(); track != tracks.end(); ++track) {
        try {
            ReadTrack(clip, track.key(), track.value(), resources);
        } catch (const std::exception& error) {
            throw std::runtime_error("\"" + track.key() + "\": " + error.what());
        }
    }
    return clip;
}

}  // namespace

float Clip::Track::At(float time) const {
    if (Delay == 0) return Values.At(time);
    // Times before the delay wrap round to the end of the track. With a length of 0.8 and a delay
    // of 0.2, time 0.5 reads the curve at 0.3, and time 0.1 reads it at 0.7. This also applies to
    // clips that don't loop.
    return Values.At(time < Delay ? time + Length - Delay : time - Delay);
}

ClipSet ClipSet::Read(const Json& json, Resources& resources) {
    ClipSet set;
    for (auto item = json.begin(); item != json.end(); ++item) {
        if (item.key() == "comment") continue;
        try {
            set.clips.push_back(ReadClip(item.key(), item.value(), resources));
        } catch (const std::exception& error) {
            throw std::runtime_error("clip \"" + item.key() + "\": " + error.what());
        }
    }
    // Checked once all clips are read, since a clip may be followed by one that comes later in the
    // file.
    for (const Clip& clip : set.clips) {
        if (!clip.Then.empty() && !set.Find(clip.Then)) {
            throw std::runtime_error("clip \"" + clip.Name + "\": there is no \"" + clip.Then + "\" to follow");
        }
    }
    return set;
}

// The result points into the set's own list, so it must not be used after the set is gone.
const Clip* ClipSet::Find(std::string_view name) const {
    const auto found = std::ranges::find(clips, name, &Clip::Name);
    return found == clips.end() ? nullptr : &*found;
}

}  // namespace Engine
