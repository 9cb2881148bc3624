/*
 * Collects the exhibits that register themselves during static initialization, and runs them one
 * at a time on a Stage. Show clears the app, stores the exhibit's name and calls its Fill, which
 * opens scenes and calls Save for its pictures. The stored name must be set before Fill runs,
 * because OpenCanvas and Save build their names from it.
 */
#include "tools/gallery/Stage.hpp"

#include <algorithm>

#include "engine/app/App.hpp"
#include "engine/ui/Canvas.hpp"

namespace Gallery {

static std::vector<Exhibit>& Registered() {
    // Created on first use, so registrations in other source files work whatever the order of
    // static initialization.
    static std::vector<Exhibit> exhibits;
    return exhibits;
}

Registration::Registration(Exhibit exhibit) { Registered().push_back(std::move(exhibit)); }

std::vector<Exhibit> GetExhibits(const std::string& only) {
    std::vector<Exhibit> all = Registered(), named;
    std::ranges::sort(all, {}, &Exhibit::Name);
    std::ranges::copy_if(all, std::back_inserter(named), [&](const Exhibit& one) {
        // The second test lets "saloon-empty" select the exhibit "saloon".
        return one.Name.find(only) != std::string::npos || only.starts_with(one.Name + "-");
    });
    // A text such as "empty" may match only state names, which aren't known here, so everything is
    // returned and Save does the filtering.
    return named.empty() ? all : named;
}

Engine::Node& Stage::OpenCanvas() {
    Engine::Node& canvas = App.OpenEmptyScene(shown).GetRoot().AddChild(shown);
    canvas.Add<Engine::Canvas>();
    return canvas;
}

void Stage::ClosePopups() {
    Engine::Node& overlay = App.GetOverlay().GetRoot();
    // Counts down, so that removing a child can't shift those still to be visited.
    for (size_t i = overlay.ChildCount(); i > 0; --i) overlay.GetChild(i - 1).Destroy();
}

void Stage::Save(const std::string& state) {
    if (GetName(state).find(only) == std::string::npos) return;
    Hand.Step(2);
    saver(GetName(state));
}

bool Stage::IsWanted(const std::string& state) const {
    const std::string name = GetName(state);
    // Wider than the test in Save: with `only` as "saloon-empty", IsWanted() is true for "saloon",
    // but Save() skips that picture.
    return name.find(only) != std::string::npos || only.starts_with(name + "-");
}

void Stage::Clear() {
    for (Engine::Scene* scene : App.GetScenes()) {
        if (scene != &App.GetOverlay()) scene->Close();
    }
    ClosePopups();
    Hand.Step();
}

void Show(Stage& stage, const Exhibit& exhibit) {
    stage.Clear();
    stage.shown = exhibit.Name;
    exhibit.Fill(stage);
}

}  // namespace Gallery
