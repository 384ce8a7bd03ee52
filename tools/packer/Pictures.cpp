// Draws the SVG files of content/pictures/ into atlases: one for each folder, at three quality levels. Those
// of announcements/, which the server provides, and of desktop/, which the desktop shows, become separate
// files.
#include <librsvg/rsvg.h>

#include <algorithm>
#include <atomic>
#include <climits>
#include <cmath>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <sstream>
#include <thread>

#include "Packer.h"
#include "SolidPart.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/drawing/Image.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"

namespace fs = std::filesystem;

namespace {
constexpr double k_pixelsPerUnit = 200;  // for the drawn pictures
constexpr int k_largestSide = 4096;
constexpr int k_gap = 2;  // empty pixels around each picture, for smooth edges
struct Level {
    const char* name;
    double scale;
} k_levels[] = {{"low", 0.35}, {"mid", 0.8}, {"high", 1}};
const std::map<std::string, std::string> k_separate = {  // folder in the content, in the package
    {"announcements", "events"},
    {"desktop", "desktop"}};

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;
Surface NewSurface(int width, int height) {
    return {cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height), cairo_surface_destroy};
}

/// A picture's size, and the drawing's own attributes.
struct Source {
    fs::path file;
    std::string text;
    double x, y, width, height;   // the view box; (0, 0) is the thing's position
    std::vector<double> stretch;  // left, top, right, bottom borders
    double detail = 1;            // relative to its size: less for plain pictures, more for enlarged ones

    std::string Name() const { return file.stem(); }
};

/// Reads the numbers of an attribute in the tag <svg>, which a declaration and remarks may precede.
std::vector<double> Numbers(const std::string& text, const std::string& attribute) {
    size_t svg = std::min(text.find("<svg"), text.size());
    std::string tag = text.substr(svg, text.find('>', svg) - svg);
    size_t start = tag.find(" " + attribute + "=\"");
    if (start == tag.npos) return {};
    std::istringstream values(tag.substr(start + attribute.size() + 3));
    std::vector<double> numbers;
    for (double number; values >> number;) numbers.push_back(number);
    return numbers;
}

Source Read(const fs::path& file) {
    Source source{file, Files::Read(file), 0, 0, 0, 0, {}};
    std::vector<double> box = Numbers(source.text, "viewBox");
    if (box.size() != 4 || box[2] <= 0 || box[3] <= 0) throw FormatError("the picture has no viewBox");
    source.x = box[0], source.y = box[1], source.width = box[2], source.height = box[3];
    source.stretch = Numbers(source.text, "data-stretch");
    if (!source.stretch.empty() && source.stretch.size() != 4)
        throw FormatError("data-stretch needs 4 numbers");
    if (std::vector<double> detail = Numbers(source.text, "data-detail"); !detail.empty())
        source.detail = detail[0];
    if (!(source.detail > 0 && source.detail <= 2))
        throw FormatError("data-detail must be above 0 and at most 2");
    return source;
}

struct Placed {
    const Source* source;
    int width, height, x = 0, y = 0;
};

struct Sheet {
    int width = 0, height = 0;
};

/// Arranges the pictures in rows of at most that width, the tallest first; returns the space that they need.
Sheet Arrange(std::vector<Placed>& pictures, int width) {
    std::ranges::stable_sort(pictures, [](auto& a, auto& b) { return a.height > b.height; });
    Sheet sheet;
    int x = k_gap, y = k_gap;
    for (Placed& picture : pictures) {
        if (x > k_gap && x + picture.width + k_gap > width) {
            x = k_gap;
            y = sheet.height;
        }
        picture.x = x;
        picture.y = y;
        x += picture.width + k_gap;
        sheet.width = std::max(sheet.width, x);
        sheet.height = std::max(sheet.height, y + picture.height + k_gap);
    }
    return sheet;
}

/// Returns the smallest sheet for a range of widths; none if the pictures don't fit.
std::optional<Sheet> ArrangeBest(std::vector<Placed>& pictures) {
    int best = 0, bestArea = INT_MAX;
    for (int width = 128; width <= k_largestSide; width += 128) {
        Sheet sheet = Arrange(pictures, width);
        if (std::max(sheet.width, sheet.height) > k_largestSide || sheet.width * sheet.height >= bestArea)
            continue;
        best = width;
        bestArea = sheet.width * sheet.height;
    }
    return best ? std::optional(Arrange(pictures, best)) : std::nullopt;
}

void Draw(const Source& source, cairo_t* canvas, const Placed& place) {
    GError* error = nullptr;
    RsvgHandle* handle = rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(source.text.data()),
                                                   source.text.size(), &error);
    if (handle) {
        RsvgRectangle area{double(place.x), double(place.y), double(place.width), double(place.height)};
        cairo_save(canvas);
        cairo_rectangle(canvas, area.x, area.y, area.width, area.height);
        cairo_clip(canvas);  // parts outside a drawing's frame must not reach its neighbours
        rsvg_handle_render_document(handle, canvas, &area, &error);
        cairo_restore(canvas);
        g_object_unref(handle);
    }
    if (error) {
        std::string why = error->message;
        g_error_free(error);
        throw FormatError(why);
    }
}

std::string Png(cairo_surface_t* surface) {
    std::string png;
    cairo_surface_write_to_png_stream(
        surface,
        [](void* out, const unsigned char* bytes, unsigned length) {
            static_cast<std::string*>(out)->append(reinterpret_cast<const char*>(bytes), length);
            return CAIRO_STATUS_SUCCESS;
        },
        &png);
    return png;
}

void PackAlone(Packer& packer, const fs::path& file, const fs::path& folder) {
    fs::path png = folder / (file.stem().string() + ".png");
    if (packer.IsFresh(png, {file})) return packer.Keep(png);
    try {
        Source source = Read(file);
        Placed place{&source, int(std::ceil(source.width)), int(std::ceil(source.height))};
        Surface surface = NewSurface(place.width, place.height);
        std::unique_ptr<cairo_t, decltype(&cairo_destroy)> canvas(cairo_create(surface.get()), cairo_destroy);
        Draw(source, canvas.get(), place);
        packer.Replace(png, Png(surface.get()));
    } catch (const Error& error) {
        packer.Problem(file, 1, 1, error.what());
    }
}

/// The corners of the parts that hide what is below them: nearby, and from afar. If the picture's middle is
/// stretched, both are the same rectangle: the widget places it, and doesn't know which one the painter uses.
Json Solid(const Image& atlas, const Placed& place) {
    Rect picture{float(place.x), float(place.y), float(place.width), float(place.height)};
    bool isStretched = !place.source->stretch.empty();
    Json parts = Json::MakeArray();
    for (size_t copies : {isStretched ? 2 : 1, 2}) {
        Json corners = Json::MakeArray();
        for (Vector2 corner : SolidPart(atlas, copies, picture, isStretched))
            for (float part : {corner.x, corner.y}) corners.Add(std::round(part * 10) / 10);
        parts.Add(corners);
    }
    return parts;
}

void PackAtlas(Packer& packer, std::mutex& lock, const std::string& atlas, const std::vector<fs::path>& files,
               const Level& level) {
    fs::path folder = fs::path("streaming/bindAB") / (std::string("pack_") + level.name);
    fs::path list = folder / (atlas + ".json"), image = folder / (atlas + ".png");
    auto keep = [&] {
        std::lock_guard guard(lock);
        packer.Keep(list);
        packer.Keep(image);
    };
    if (packer.IsFresh(image, files)) return keep();

    bool isWhole = true;
    auto report = [&](const fs::path& file, const Error& error) {
        std::lock_guard guard(lock);
        packer.Problem(file, 1, 1, error.what());
        isWhole = false;
    };
    std::vector<Source> sources;
    for (const fs::path& file : files) {
        try {
            sources.push_back(Read(file));
        } catch (const Error& error) {
            report(file, error);
        }
    }
    std::vector<Placed> places;
    for (const Source& source : sources)
        places.push_back({&source, int(std::ceil(source.width * source.detail * level.scale)),
                          int(std::ceil(source.height * source.detail * level.scale))});
    auto sheet = ArrangeBest(places);
    if (!sheet) {
        std::lock_guard guard(lock);
        return packer.Problem(files[0].parent_path(), 1, 1,
                              "the folder's pictures don't fit into one atlas: split it");
    }
    Surface surface = NewSurface(sheet->width, sheet->height);
    std::unique_ptr<cairo_t, decltype(&cairo_destroy)> canvas(cairo_create(surface.get()), cairo_destroy);
    for (const Placed& place : places) {
        try {
            Draw(*place.source, canvas.get(), place);
        } catch (const Error& error) {
            report(place.source->file, error);
        }
    }
    std::string png = Png(surface.get());
    Image drawn = Image::Decode(png).value_or(Image());  // empty if all its pictures are damaged
    if (!drawn.IsEmpty()) drawn.Prepare();
    Json sprites = Json::MakeObject();
    for (const Placed& place : places) {
        const Source& source = *place.source;
        Json sprite;
        sprite.Set("area", Json::MakeArray({place.x, place.y, place.width, place.height}));
        sprite.Set("size", Json::MakeArray({source.width, source.height}));
        sprite.Set("pivot", Json::MakeArray({-source.x / source.width, 1 + source.y / source.height}));
        if (!source.stretch.empty())
            sprite.Set("borders", Json::MakeArray({source.stretch.begin(), source.stretch.end()}));
        if (Json solid = Solid(drawn, place); !solid[0].Items().empty()) sprite.Set("solid", solid);
        sprites.Members().emplace_back(source.Name(), sprite);
    }
    Json json;
    json.Set("picture", image.filename().string());
    json.Set("pixelsPerUnit", k_pixelsPerUnit);
    json.Set("sprites", sprites);
    std::lock_guard guard(lock);
    packer.Write(list, json.Text());
    packer.Replace(image, png, isWhole);
}

/// The template "ATLAS_sprites" shows all pictures of an atlas in a square, for developers.
Json SpriteSheet(const std::string& atlas, const Json& sprites) {
    constexpr double k_side = 5, k_share = 0.9;  // units, and how much of its place a picture may fill
    double columns = std::ceil(std::sqrt(double(sprites.Members().size()))), cell = k_side / columns;
    Json pictures = Json::MakeArray();
    for (const auto& [name, sprite] : sprites.Members()) {
        double width = sprite["size"][0].AsFloat(), height = sprite["size"][1].AsFloat(),
               pixel = cell * k_share / std::max(width, height), index = double(pictures.Items().size());
        double x = std::fmod(index, columns) * cell + (sprite["pivot"][0].AsFloat() - 0.5) * width * pixel,
               y = -std::floor(index / columns) * cell +
                   (sprite["pivot"][1].AsFloat() - 0.5) * height * pixel;
        Json renderer, picture;
        renderer.Set("sprite", atlas + "/" + name);
        renderer.Set("sortingLayer", "Screen UI");
        picture.Set("name", name);
        picture.Set("position", Json::MakeArray({x, y}));
        picture.Set("scale", pixel * k_pixelsPerUnit);
        picture.Set("SpriteRenderer", renderer);
        pictures.Add(picture);
    }
    Json sheet;
    sheet.Set("name", atlas + "_sprites");
    sheet.Set("children", pictures);
    return sheet;
}

/// The sizes of all sprites, for widgets whose atlases aren't loaded yet.
Json SpriteSizes(Packer& packer, const std::map<std::string, std::vector<fs::path>>& atlases) {
    Json sprites = Json::MakeObject();
    for (const auto& [atlas, files] : atlases) {
        Json packed = Json::Parse(Files::Read(packer.Package() / "streaming/bindAB" /
                                              (std::string("pack_") + k_levels[0].name) / (atlas + ".json")));
        packer.Write(atlas + "_sprites" + std::string(Resources::k_template),
                     SpriteSheet(atlas, packed["sprites"]).Text());
        for (const auto& [name, sprite] : packed["sprites"].Members())
            sprites.Set(atlas + "/" + name, Json::MakeArray({sprite["size"][0], sprite["size"][1],
                                                             sprite["pivot"][0], sprite["pivot"][1]}));
    }
    Json json;
    json.Set("pixelsPerUnit", k_pixelsPerUnit);
    json.Set("sprites", sprites);
    return json;
}

/// The document that says which bundle contains an atlas at each quality level.
Json AtlasConfig(const std::map<std::string, std::vector<fs::path>>& atlases) {
    Json config = Json::MakeObject();
    for (const auto& [atlas, files] : atlases) {
        Json levels, names = Json::MakeArray();
        for (const Level& level : k_levels) {
            Json entry;
            entry.Set("AssetBundleName", std::string("pack_") + level.name);
            entry.Set("SpriteAtlasName", atlas);
            levels.Set(level.name, entry);
            names.Add(level.name);
        }
        Json tag;
        tag.Set("SpriteAtlasName", atlas);
        tag.Set("MainCnt", 1);
        tag.Set("Levels", levels);
        tag.Set("InGame", names);
        config.Set(atlas, tag);
    }
    return config;
}
}  // namespace

void PackPictures(Packer& packer) {
    std::map<std::string, std::vector<fs::path>> atlases;
    for (const fs::path& file : packer.Files("pictures", {".svg"})) {
        fs::path folder = file.parent_path().filename();
        if (auto separate = k_separate.find(folder); separate != k_separate.end())
            PackAlone(packer, file, separate->second);
        else
            atlases[folder].push_back(file);
    }

    if (atlases.empty()) return;  // an overlay uses the pictures of the package below it

    struct Job {
        const std::string* atlas;
        const std::vector<fs::path>* files;
        const Level* level;
    };
    std::vector<Job> jobs;
    for (const auto& [atlas, files] : atlases)
        for (const Level& level : k_levels) jobs.push_back({&atlas, &files, &level});
    std::atomic<size_t> next = 0;
    std::mutex lock;
    auto work = [&] {
        for (size_t i; (i = next++) < jobs.size();)
            PackAtlas(packer, lock, *jobs[i].atlas, *jobs[i].files, *jobs[i].level);
    };
    std::vector<std::thread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back(work);
    for (std::thread& thread : threads) thread.join();

    packer.Write("SpriteSizes.json", SpriteSizes(packer, atlases).Text());
    packer.Write("streaming/bindAB/main_cfg/AtlasConfig.json", AtlasConfig(atlases).Text());
    packer.Write("streaming/bindAB/main_cfg/version.txt", "plain");
}
