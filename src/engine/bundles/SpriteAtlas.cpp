#include "engine/bundles/SpriteAtlas.h"

#include "engine/core/Frame.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/drawing/AtlasBinder.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"

namespace {
/// The format of an atlas file.
struct SpriteEntry {
    std::vector<float> area, borders;  // x, y, width, height; left, top, right, bottom
    Vector2 size, pivot{0.5f, 0.5f};
    std::vector<std::vector<float>> solid;  // x and y of each corner in the area: nearby, and from afar
    static void Describe(Fields<SpriteEntry>& fields) {
        fields.Add<&SpriteEntry::area>().Add<&SpriteEntry::borders>();
        fields.Add<&SpriteEntry::size>().Add<&SpriteEntry::pivot>();
        fields.Add<&SpriteEntry::solid>();
    }
};
struct AtlasFile {
    std::string picture;
    float pixelsPerUnit = 0;
    Map<std::string, SpriteEntry> sprites;
    static void Describe(Fields<AtlasFile>& fields) {
        fields.Add<&AtlasFile::picture>().Add<&AtlasFile::pixelsPerUnit>();
        fields.Add<&AtlasFile::sprites>();
    }
};

struct LoadedAtlas {
    Shared<Texture> picture;
    float pixelsPerUnit = 0;
    std::vector<AtlasBinder::Entry> entries;
};

/// A damaged part hides nothing beyond its sprite.
std::vector<Vector2> PartOf(const SpriteEntry& entry, const std::vector<float>& corners) {
    std::vector<Vector2> part;
    for (size_t i = 0; i + 1 < corners.size(); i += 2)
        part.push_back({Clamp01(corners[i] / entry.area[2]), Clamp01(1 - corners[i + 1] / entry.area[3])});
    return part;
}

LoadedAtlas Load(const std::string& folder, const std::string& name) {
    JsonReader reader;
    AtlasFile file;
    reader.Read(Json::Parse(Files::Read(Files::Join(folder, name + ".json"))), TypeOf<AtlasFile>(), &file);
    if (!reader.problems.empty()) throw FormatError(reader.problems[0]);
    if (file.picture != Files::NameOf(file.picture)) throw FormatError("the picture is in another folder");
    auto picture = Image::Decode(Files::Read(Files::Join(folder, file.picture)));
    if (!picture) throw FormatError(file.picture + " can't be decoded");
    LoadedAtlas atlas{nullptr, file.pixelsPerUnit, {}};
    for (const auto& [sprite, entry] : file.sprites) {
        if (entry.area.size() != 4 || (!entry.borders.empty() && entry.borders.size() != 4))
            throw FormatError(sprite + " has no proper area or borders");
        AtlasBinder::Entry& bound = atlas.entries.emplace_back();
        bound.name = sprite;
        bound.pixels = {entry.area[0], entry.area[1], entry.area[2], entry.area[3]};
        bound.size = entry.size;
        bound.pivot = entry.pivot;
        if (entry.solid.size() == 2)
            bound.solid = {PartOf(entry, entry.solid[0]), PartOf(entry, entry.solid[1])};
        if (!entry.borders.empty())
            bound.borders = {entry.borders[0], entry.borders[1], entry.borders[2], entry.borders[3]};
    }
    atlas.picture = Make<Texture>(std::move(*picture));
    return atlas;
}

struct RequestState : Object {
    Callback<void(std::string, AtlasRequests::Answer)> listener;
    size_t asked = 0;
    struct Bound {
        Ref<SpriteAtlas> atlas;
        std::string path;  // of the atlas, even if that is gone
        int round = 0;
    };
    Map<std::string, Bound> bound;               // the last atlas bound for each tag
    Map<std::string, int> rounds;                // number of bindings, to drop older answers that arrive late
    Map<std::string, Shared<SpriteAtlas>> kept;  // the atlases that answered

    static RequestState& Get() {
        struct Holder {
            Shared<RequestState> state = Make<RequestState>();
        };
        return *Static<Holder>().state;
    }
    void Ask() {
        while (listener && asked < AtlasBinder::Named().size()) {
            std::string tag = AtlasBinder::Named()[asked++];
            bool isOurs = !AtlasBinder::IsBound(tag) || kept.Contains(tag);
            if (tag.empty() || !isOurs) continue;
            listener(tag, {this, [this, tag](Shared<SpriteAtlas> atlas) {
                               kept.Set(tag, atlas);
                               atlas->BindTo(tag).Forget();
                           }});
        }
    }
};
}  // namespace

std::string SpriteAtlas::Path() const {
    return Files::Join(m_folder, m_name);
}

Task<bool> SpriteAtlas::BindTo(std::string tag) {
    int round = ++RequestState::Get().rounds.GetOrAdd(tag);
    if (auto* bound = RequestState::Get().bound.Find(tag); bound && bound->path == Path()) {
        *bound = {this, Path(), round};
        co_return true;
    }
    try {
        LoadedAtlas atlas =
            co_await RunOnWorker([folder = m_folder, name = m_name] { return Load(folder, name); });
        if (RequestState::Get().rounds.Get(tag) != round) co_return false;
        AtlasBinder::Bind(tag, std::move(atlas.picture), atlas.pixelsPerUnit, atlas.entries);
        RequestState::Get().bound.Set(tag, {this, Path(), round});
        co_return true;
    } catch (const Error& error) {
        LogError("the atlas " + Path() + " can't be used: " + error.what());
        co_return false;
    }
}

void SpriteAtlas::Unbind() {
    RequestState& state = RequestState::Get();
    std::vector<std::string> tags;
    for (const auto& [tag, bound] : state.bound)
        if (bound.atlas == this && bound.round == state.rounds.Get(tag)) tags.push_back(tag);
    for (const std::string& tag : tags) {
        AtlasBinder::Unbind(tag);
        state.bound.Remove(tag);
    }
}

void AtlasRequests::Listen(Callback<void(std::string, Answer)> listener) {
    RequestState::Get().listener = std::move(listener);
    RequestState::Get().asked = 0;
    RequestState::Get().Ask();
}

void AtlasRequests::AnswerFrom(std::string folder) {
    RequestState& state = RequestState::Get();
    Listen({&state, [folder](std::string tag, Answer answer) { answer(Make<SpriteAtlas>(folder, tag)); }});
}

void RegisterBundles() {
    AddToFrame(FrameStep::Tasks, [] { RequestState::Get().Ask(); });
}
