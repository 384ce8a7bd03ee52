#include "engine/drawing/Sprite.h"

#include <utility>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/drawing/Stage.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Resources.h"

struct AtlasBinder::Atlas {
    Shared<Texture> texture;
    float pixelsPerUnit = 1;
    Map<std::string, Entry> entries;
    std::vector<Sprite*> sprites;  // every sprite that was ever named
};
struct AtlasBinder::State {
    Map<std::string, Sprite> sprites;
    Map<std::string, Atlas> atlases;
    std::vector<std::string> named;

    static State& Get() { return Static<State>(); }
};

namespace {
/// Splits "atlas/sprite" into its two parts.
std::pair<std::string_view, std::string_view> Split(std::string_view name) {
    size_t slash = name.rfind('/');
    if (slash == name.npos) return {{}, name};
    return {name.substr(0, slash), name.substr(slash + 1)};
}

std::string Fault(const AtlasBinder::Entry& entry, const Texture& picture) {
    const Rect& area = entry.pixels;
    bool inside = area.x >= 0 && area.y >= 0 && area.width > 0 && area.height > 0 &&
                  area.x + area.width <= float(picture.Width()) &&
                  area.y + area.height <= float(picture.Height());
    if (!inside) return "lies outside of the picture";
    if (!(entry.size.x > 0 && entry.size.y > 0)) return "has no size";
    return {};
}

/// The sizes of the packaged sprites, whether their atlases are loaded or not.
struct SpriteSizes {
    float pixelsPerUnit = 1;
    Map<std::string, std::vector<float>> sprites;  // width and height in pixels, then the pivot

    static const SpriteSizes& Get() {
        struct Loaded {
            SpriteSizes sizes = Resources::LoadSettings<SpriteSizes>("SpriteSizes").value_or(SpriteSizes());
        };
        return Static<Loaded>().sizes;
    }
    static void Describe(Fields<SpriteSizes>& fields) {
        fields.Add<&SpriteSizes::pixelsPerUnit>().Add<&SpriteSizes::sprites>();
    }
};
}  // namespace

Ptr<Sprite> FindSprite(std::string_view name) {
    return name.empty() ? nullptr : AtlasBinder::Find(name);
}

Sprite* AtlasBinder::Find(std::string_view name) {
    auto& state = State::Get();
    if (Sprite* known = state.sprites.Find(name)) return known;
    Sprite& sprite = state.sprites.Add(std::string(name), Sprite());
    sprite.m_name = name;
    std::string atlasName(Split(name).first);
    if (!state.atlases.Contains(atlasName)) state.named.push_back(atlasName);
    Atlas& atlas = state.atlases.GetOrAdd(atlasName);
    atlas.sprites.push_back(&sprite);
    Apply(atlas, sprite);
    return &sprite;
}

void AtlasBinder::Apply(const Atlas& atlas, Sprite& sprite) {
    std::string name = std::move(sprite.m_name);
    sprite = Sprite();
    sprite.m_name = std::move(name);
    if (!atlas.texture) {
        const SpriteSizes& known = SpriteSizes::Get();
        if (const auto* box = known.sprites.Find(sprite.m_name); box && box->size() == 4) {
            sprite.m_pixelSize = {(*box)[0], (*box)[1]};
            sprite.m_size = sprite.m_pixelSize / known.pixelsPerUnit;
            sprite.m_pivot = {(*box)[2], (*box)[3]};
        }
        return;
    }
    const Entry* entry = atlas.entries.Find(Split(sprite.m_name).second);
    if (!entry) return LogWarning("there is no sprite " + sprite.m_name);
    float width = float(atlas.texture->Width()), height = float(atlas.texture->Height());
    sprite.m_texture = atlas.texture.Get();
    sprite.m_area = {entry->pixels.x / width, entry->pixels.y / height, entry->pixels.width / width,
                     entry->pixels.height / height};
    sprite.m_pixelSize = entry->size;
    sprite.m_size = entry->size / atlas.pixelsPerUnit;
    sprite.m_pivot = entry->pivot;
    sprite.m_borders = entry->borders;
    sprite.m_solid = entry->solid;
}

void AtlasBinder::Bind(std::string_view name, Shared<Texture> picture, float pixelsPerUnit,
                       const std::vector<Entry>& sprites) {
    if (picture->Width() <= 0 || !(pixelsPerUnit > 0))
        return LogError("the atlas " + std::string(name) + " has no size");
    Atlas& atlas = State::Get().atlases.GetOrAdd(std::string(name));
    atlas.pixelsPerUnit = pixelsPerUnit;
    atlas.entries.Clear();
    for (const Entry& entry : sprites) {
        std::string fault = Fault(entry, *picture);
        if (fault.empty())
            atlas.entries.Set(entry.name, entry);
        else
            LogError("the sprite " + std::string(name) + "/" + entry.name + " " + fault);
    }
    atlas.texture = std::move(picture);
    for (Sprite* sprite : atlas.sprites) Apply(atlas, *sprite);
    Stage::Get().ForgetAll();
}

void AtlasBinder::Unbind(std::string_view name) {
    Atlas* atlas = State::Get().atlases.Find(name);
    if (!atlas) return;
    atlas->texture = nullptr;
    atlas->entries.Clear();
    for (Sprite* sprite : atlas->sprites) Apply(*atlas, *sprite);
    Stage::Get().ForgetAll();
}

bool AtlasBinder::IsBound(std::string_view name) {
    const Atlas* atlas = State::Get().atlases.Find(name);
    return atlas && bool(atlas->texture);
}

const std::vector<std::string>& AtlasBinder::Named() {
    return State::Get().named;
}

std::string ValueJson<Ptr<Sprite>>::Read(const Json& json, Ptr<Sprite>& sprite) {
    sprite = FindSprite(json.AsText());
    return sprite || json.IsNone() || json == Json("") ? ""
                                                       : "expected a sprite such as \"flowers/flower_1\"";
}
Json ValueJson<Ptr<Sprite>>::Write(const Ptr<Sprite>& sprite) {
    return sprite ? Json(sprite->Name()) : Json();
}
