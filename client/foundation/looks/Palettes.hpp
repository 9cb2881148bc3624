#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "client/foundation/running/Singleton.hpp"
#include "engine/maths/Geometry.hpp"

namespace Gushmere::Client {

// The colours that code uses, by palette and name. They are defined in data/art/colours.py and provinces.py:
//
//   const Palettes& colors = *Palettes::Instance();
//   colors.Get("level", "RockColor1");  colors.GetAll("snow", "cover");
class Palettes : public Singleton<Palettes> {
public:
    using List = std::vector<Engine::Color>;
    Palettes();
    // Returns white and logs an error if the colour doesn't exist.
    Engine::Color Get(std::string_view palette, std::string_view name) const { return GetAll(palette, name).front(); }
    const List& GetAll(std::string_view palette, std::string_view name) const;

private:
    std::map<std::string, List, std::less<>> colors;
};

}  // namespace Gushmere::Client
