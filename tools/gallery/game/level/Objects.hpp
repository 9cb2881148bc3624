#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/level/LevelScript.hpp"
#include "tools/gallery/game/level/Played.hpp"

// Shows rows of a level's objects in all states and tiers, without simulating a level: the objects are created
// directly, and no rule changes them. Each row is shown in ordinary weather and in snow, as in objects_dowsers-snow.
// Kinds names the row's layouts in data/layouts/level. A test fails if no row shows a layout.
//
//   OBJECTS(dowsers, .Kinds = {"dowser"}) {
//       frame = {{-20, -4}, {20, 10}};
//       Add<DowserScript>("dowser", std::make_shared<Dowser>(TheLevel(), Fix32()));
//       TakePicture();
//   }
namespace Gallery {

struct ObjectsOptions {
    std::vector<std::string> Kinds{};
    std::function<void(Gushmere::LevelConfig&)> Rules{};
    bool IsDeep = false, ShowsLand = false;
};
std::vector<std::string>& GetShownKinds();

class Objects {
public:
    virtual ~Objects() = default;
    void Show(Stage& where, const ObjectsOptions& options);

protected:
    virtual void Fill() = 0;

    // Adds a view of an object.
    template <class View, class Thing>
    View& Add(const char* layout, std::shared_ptr<Thing> thing) {
        View& view =
            Gushmere::Client::LevelScript::Of(*scene).GetNode().AddTemplate<View>("level/" + std::string(layout));
        view.Bind(*thing);
        scene->Members.GetOrAdd<Things>().push_back(std::move(thing));
        shown.emplace_back(view.GetNode());
        return view;
    }
    void TakePicture(const std::string& state = {}, float seconds = 1);
    void Clear();
    // Returns the position of object `number` among `count` in a row, in game units.
    static Gushmere::Fix32 GetPlace(int number, int count, int apart);
    Engine::Hand& GetHand() const { return stage->Hand; }
    Gushmere::Level& TheLevel() const { return *Gushmere::Client::LevelScript::Of(*scene).level; }

    static constexpr Engine::Rect Surface{{-60, -8}, {60, 26}}, Underground{{-20, -20}, {20, 2}};

    Engine::Scene* scene = nullptr;
    Engine::Rect frame;  // the visible part of the world

private:
    using Things = std::vector<std::shared_ptr<void>>;  // the objects, kept alive as long as the scene that shows them
    Stage* stage = nullptr;
    std::string province;
    std::vector<Engine::Handle<Engine::Node>> shown;
};

}  // namespace Gallery

#define OBJECTS(name, ...)                                                                         \
    namespace {                                                                                    \
    struct Objects_##name : Gallery::Objects {                                                     \
        void Fill() override;                                                                      \
    };                                                                                             \
    const Gallery::ObjectsOptions options_##name{__VA_ARGS__};                                     \
    [[maybe_unused]] const auto kinds_##name = Gallery::GetShownKinds().insert(                    \
        Gallery::GetShownKinds().end(), options_##name.Kinds.begin(), options_##name.Kinds.end()); \
    }                                                                                              \
    PICTURES(objects_##name) { Objects_##name().Show(stage, options_##name); }                     \
    void Objects_##name::Fill()
