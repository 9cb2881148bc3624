#pragma once
#include <array>
#include <string_view>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

// Shows a picture in its node's rectangle. If the node has no size, the picture has its natural size, with its pivot at
// the node's position. Layouts of objects in the world therefore only need to name the picture.
class Image : public Graphic {
public:
    enum class Form { Plain, Tiled, Filled };
    friend EnumNames NamesOf(Form) { return {"plain", "tiled", "filled"}; }
    // The side from which a filled picture grows. Round grows clockwise from the top.
    enum class From { Left, Right, Bottom, Top, Round };
    friend EnumNames NamesOf(From) { return {"left", "right", "bottom", "top", "round"}; }

    GUSHMERE_DERIVED_MEMBERS(Graphic,
                             // Picture: null for a plain colour. If it has borders, only its middle is stretched.
                             (const Sprite*, Picture),
                             // Fill: the visible part of a filled picture, 0 to 1.
                             (Form, Shape, Form::Plain), (float, Fill, 1), (From, FillFrom, From::Left),
                             (bool, KeepsAspect),  // shrinks the picture into the rectangle without distortion
                             (bool, FlipX), (bool, FlipY))

    void ShowSprite(std::string_view sprite);  // shows a sprite of the resources: ShowSprite("hud/rig")
    void Draw(Painter& painter) override;
    Rect GetBounds() const override;
    // Returns the picture's natural size in the node's units.
    Vec2 GetNaturalSize() const;

private:
    float PixelsPerUnit() const;
    void DrawSliced(Painter& painter, const Sprite& sprite, const Rect& rect) const;
    void DrawTiled(Painter& painter, const Sprite& sprite, const Rect& rect) const;
    void DrawFilled(Painter& painter, const Sprite* sprite, const Rect& rect) const;
    void DrawCorner(Painter& painter, const Sprite* sprite, const Rect& rect, const std::array<Vec2, 3>& corner) const;
};

}  // namespace Engine
