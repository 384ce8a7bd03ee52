#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Shared.h"
#include "engine/drawing/Sprite.h"

/// Gives the sprites of an atlas their pictures: existing ones, and those named later. Binding again replaces
/// the pictures in place.
class AtlasBinder {
public:
    struct Entry {
        std::string name;  // without the atlas's name
        Rect pixels;       // of the picture, from its upper left corner
        Vector2 size;      // at full quality, in pixels
        Vector2 pivot{0.5f, 0.5f};
        Sprite::Borders borders;
        Sprite::Solid solid;
    };
    /// Invalid entries are logged, and their sprites stay unbound.
    static void Bind(std::string_view atlas, Shared<Texture> picture, float pixelsPerUnit,
                     const std::vector<Entry>& sprites);
    static void Unbind(std::string_view atlas);
    static bool IsBound(std::string_view atlas);
    /// All atlases of which a sprite was ever named, in that order: these must be loaded.
    static const std::vector<std::string>& Named();

private:
    friend Ptr<Sprite> FindSprite(std::string_view name);
    struct Atlas;
    struct State;
    static Sprite* Find(std::string_view name);
    static void Apply(const Atlas& atlas, Sprite& sprite);
};
