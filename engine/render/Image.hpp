#pragma once
#include <array>

#include "engine/render/Graphic.hpp"
#include "engine/scene/Fields.hpp"

namespace Engine {

// A picture in its node's rectangle. A node without a size takes the picture's own, held at the picture's pivot: so
// things in the world need name nothing but the picture.
class Image : public Graphic {
public:
    enum class Form { Plain, Sliced, Tiled, Filled };
    friend EnumNames NamesOf(Form) { return {"plain", "sliced", "tiled", "filled"}; }
    // Where a filled picture begins. Round ones run clockwise from the top.
    enum class From { Left, Right, Bottom, Top, Round };
    friend EnumNames NamesOf(From) { return {"left", "right", "bottom", "top", "round"}; }

    GUSHMERE_DERIVED_MEMBERS(Graphic, (const Sprite*, Picture),  // null: plain colour
                             (Form, Shape, Form::Plain),         // a plain one with borders is sliced, too
                             (float, Fill, 1),                   // the part seen of a filled picture, 0 to 1
                             (From, FillFrom, From::Left), (bool, Counterclockwise),
                             (bool, KeepsAspect),  // as large as fits the rectangle
                             (bool, FlipX), (bool, FlipY))

    void Draw(Painter& painter) override;
    Rect GetBounds() const override;
    // The picture's own size in the node's units.
    Vec2 GetNaturalSize() const;

private:
    float PixelsPerUnit() const;
    void DrawSliced(Painter& painter, const Sprite& sprite, const Rect& rect) const;
    void DrawTiled(Painter& painter, const Sprite& sprite, const Rect& rect) const;
    void DrawFilled(Painter& painter, const Sprite* sprite, const Rect& rect) const;
    void DrawCorner(Painter& painter, const Sprite* sprite, const Rect& rect, const std::array<Vec2, 3>& corner) const;
};

}  // namespace Engine
