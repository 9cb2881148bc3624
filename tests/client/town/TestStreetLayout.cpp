#include <algorithm>

#include "client/town/street/Jill.hpp"
#include "client/town/street/MainStreetBuilding.hpp"
#include "engine/input/Touchable.hpp"
#include "tests/client/TownGame.hpp"

using namespace Gushmere::Client;

TEST_CASE("In every full town each building is clickable, and its name is readable") {
    for (const std::string town : {"gushmere", "vantrel", "underground"}) {
        for (const std::string language : {"english", "chinese"}) {
            CAPTURE(town);
            TownGame game(town, false, language);
            game.Data().Occasion = 12;
            game.OpenTown();
            std::vector<Engine::Node*> things;  // in drawing order: objects in front come later
            for (auto* building : game.Scene->GetRoot().GetAllBelow<MainStreetBuilding>()) {
                if (building->GetNode().IsActiveInScene()) things.push_back(&building->GetNode());
                CHECK(building->buildingNameText->Fits());
            }
            CHECK(things.size() ==
                  static_cast<size_t>(std::ranges::count_if(game.Data().Campaign->Buildings,
                                                            [](const auto& one) { return one.Name != "saloon"; })) +
                      (town == "gushmere" ? 1 : 0));
            things.push_back(&game.Street().GetJill()->GetNode());
            for (size_t i = 0; i < things.size(); ++i) {
                const auto area = [&](size_t k) {
                    const Engine::Vec2 foot = things[k]->GetPosition();
                    const Engine::Vec2 size = things[k]->GetSize() * things[k]->GetScale().X;
                    return Engine::Rect{foot - Engine::Vec2{size.X / 2, 0}, foot + Engine::Vec2{size.X / 2, size.Y}};
                };
                float left = area(i).Min.X, right = area(i).Max.X;
                for (size_t k = i + 1; k < things.size(); ++k) {
                    const Engine::Rect nearer = area(k);
                    if (nearer.Max.X <= left || nearer.Min.X >= right || nearer.Max.Y < area(i).Min.Y) continue;
                    nearer.Min.X > left ? right = nearer.Min.X : left = nearer.Max.X;
                }
                CAPTURE(things[i]->GetId());
                CHECK(right - left >= 100);
            }
        }
    }
}
