#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/MathTypes.h"
#include "engine/core/Ptr.h"

class Texture;  // pixels on the graphics card

/// A picture in an atlas. It can be named and held before its atlas is loaded: until then it draws nothing,
/// but if it is in the game's package, it already has its size, so that layouts are right. Sprites live as
/// long as the process, so binding one affects everything that uses it.
class Sprite {
public:
    const std::string& Name() const { return m_name; }  // "atlas/sprite"
    bool IsBound() const { return m_texture; }
    /// In world units, the same at every quality level.
    Vector2 Size() const { return m_size; }
    /// The point that is at the node, 0..1 from the lower left corner.
    Vector2 Pivot() const { return m_pivot; }
    /// Its size in pixels of the original picture (full quality), for widgets.
    Vector2 PixelSize() const { return m_pixelSize; }
    /// The parts that keep their size when the picture is stretched, in the same pixels.
    struct Borders {
        float left = 0, top = 0, right = 0, bottom = 0;
    };
    const Borders& GetBorders() const { return m_borders; }
    const Texture* GetTexture() const { return m_texture; }
    Rect Area() const { return m_area; }  // of the texture, 0..1 from its upper left corner
    /// The corners of a convex part that hides everything below it, 0..1 from the lower left corner; none if
    /// it is too small to matter. Drawn from afar, pictures have softer edges.
    struct Solid {
        std::vector<Vector2> nearby, afar;
    };
    const Solid& GetSolid() const { return m_solid; }

private:
    friend class AtlasBinder;
    std::string m_name;
    Vector2 m_size, m_pivot{0.5f, 0.5f}, m_pixelSize;
    Borders m_borders;
    const Texture* m_texture = nullptr;
    Rect m_area;
    Solid m_solid;
};

/// The sprite with that name; created unbound on first use. None for an empty name.
Ptr<Sprite> FindSprite(std::string_view name);

VALUE_JSON(Ptr<Sprite>);
