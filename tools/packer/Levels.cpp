// Level maps and their tilesets. content/levels/tilesets/NAME.json names the tiles:
//
//     {"grass": {"id": 1, "prefab": "Cell_Grass"}, "dead": {"id": 20}, "fog A": {"id": 40, "Fog": "A"}}
//
// content/levels/NAME.json draws a map with them, one character per cell, the farthest row first. Missing
// layers are empty; a map without any has a size.
//
//     {"tilesets": ["Land"], "signs": {"g": "grass", "d": "dead"},
//      "Ground": ["ggg ", "gggg"],
//      "Death":  ["  d ", "    "]}
//
// {"sameAs": "NAME"} uses another level's map.
#include <algorithm>
#include <map>

#include "Packer.h"
#include "board/grid/Cell.h"
#include "board/grid/MapData.h"
#include "board/grid/MapFile.h"
#include "engine/core/Json.h"
#include "engine/files/Files.h"

namespace fs = std::filesystem;

namespace {
struct Source {
    Packer& packer;
    fs::path file;
    std::string text;
    Json json;

    Source(Packer& packer, const fs::path& file)
        : packer(packer), file(file), text(Files::Read(file)), json(packer.ReadJson(file)) {}
    /// Reports it at the first place where these words appear in quotes, in this order.
    void Problem(std::vector<std::string> words, std::string_view what) const {
        for (std::string& word : words) word = "\"" + word + "\"";
        packer.ProblemAt(file, text, words, what);
    }
};

struct Tile {
    int gid = 0;
    bool isGround = false;  // it can become a cell
    std::string fog;
    bool isMark = false;  // needs no ground
};

struct Tileset {
    int slotCount = 0;
    std::map<std::string, Tile> tiles;  // the ids count from 0
};

const std::set<std::string> k_properties = {"id", "prefab", "IsFiller", "cameraStart", "Fog", "KeyObject"};

Tileset PackTileset(const Source& source) {
    Tileset tileset;
    TilesetFile file{source.file.stem(), 0, {}};
    for (const auto& [name, json] : source.json.Members()) {
        int id = json["id"].IsNumber() ? int(json["id"].AsInt()) : -1;
        if (id < 0 || id > 9999 || std::ranges::count(file.tiles, id, &TilesetFile::Tile::id))
            source.Problem({name, "id"}, "the tile needs an id of its own, 0 to 9999");
        TilesetFile::Tile tile{id, id, {}};
        for (const auto& [property, value] : json.Members()) {
            if (property != "id") tile.properties.push_back({property, value.AsText()});
            if (!k_properties.contains(property))
                source.Problem({name, property}, "no such property: " + property);
        }
        Tile known{.gid = id, .isMark = json.Has("cameraStart")};
        if (const std::string& prefab = json["prefab"].AsText(); !prefab.empty()) {
            Ptr<Template> found = FindTemplate(prefab);
            if (!found) source.Problem({name, "prefab"}, "there is no template " + prefab);
            known.isGround = found && found->Prototype() && found->Prototype()->GetComponent<Cell>();
        }
        for (const char* property : {"Fog", "KeyObject"})
            if (const std::string& group = json[property].AsText(); !group.empty()) {
                known.fog = group;
                if (!ParseEnum<FogGroupID>(group))
                    source.Problem({name, property}, "there is no fog group " + group);
            }
        tileset.tiles[name] = known;
        tileset.slotCount = std::max(tileset.slotCount, id + 1);
        file.tiles.push_back(std::move(tile));
    }
    file.slotCount = tileset.slotCount;
    source.packer.Write(fs::path("Levels") / (file.id + ".bytes"), file.ToBytes());
    return tileset;
}

/// The tiles of a map by their characters.
std::map<char, Tile> ReadSigns(const Source& source, const std::map<std::string, Tileset>& tilesets,
                               MapFile& map) {
    std::map<std::string, Tile> tiles;
    int firstGid = 1;
    for (const Json& name : source.json["tilesets"].Items()) {
        auto tileset = tilesets.find(name.AsText());
        if (tileset == tilesets.end()) {
            source.Problem({"tilesets", name.AsText()}, "there is no tileset " + name.AsText());
            continue;
        }
        map.tilesets.push_back({firstGid, tileset->first});
        for (auto [tileName, tile] : tileset->second.tiles) {
            tile.gid += firstGid;
            tiles.emplace(tileName, tile);
        }
        firstGid += tileset->second.slotCount;
    }
    std::map<char, Tile> signs;
    for (const auto& [sign, name] : source.json["signs"].Members()) {
        auto tile = tiles.find(name.AsText());
        if (tile == tiles.end()) source.Problem({"signs", sign}, "there is no tile " + name.AsText());
        if (sign.size() != 1 || sign == " ") source.Problem({"signs", sign}, "a sign must be one character");
        if (tile != tiles.end() && !sign.empty()) signs[sign[0]] = tile->second;
    }
    return signs;
}

void PackMap(const Source& source, const std::map<std::string, Tileset>& tilesets) {
    if (tilesets.contains(source.file.stem()))
        return source.Problem({}, "there is already a tileset with this name");
    MapFile map;
    std::map<char, Tile> signs = ReadSigns(source, tilesets, map);
    size_t width = size_t(source.json["size"][0].AsInt()), height = size_t(source.json["size"][1].AsInt());
    auto rowsOf = [&](std::string_view layer) { return source.json[layer].Items(); };
    for (const auto& layer : EnumInfoOf(MapTileLayerID()).Values()) {
        height = std::max(height, rowsOf(layer.name).size());
        for (const Json& row : rowsOf(layer.name)) width = std::max(width, row.AsText().size());
    }
    if (width == 0 || height == 0) return source.Problem({}, "the map needs layers or a size");
    for (const auto& [name, member] : source.json.Members())
        if (name != "tilesets" && name != "signs" && name != "size" && !ParseEnum<MapTileLayerID>(name))
            source.Problem({name}, "there is no layer " + name);

    std::vector<bool> hasGround(width * height);
    for (const auto& layer : EnumInfoOf(MapTileLayerID()).Values()) {
        std::vector<Json> rows = rowsOf(layer.name);
        if (rows.empty() && layer.name != "Ground") continue;
        if (!rows.empty() && rows.size() != height)
            source.Problem({layer.name}, "the layer needs " + std::to_string(height) + " rows");
        MapFile::Layer packed{layer.name, int(width), int(height), std::vector<int32_t>(width * height)};
        for (size_t y = 0; y < rows.size(); ++y) {
            const std::string& row = rows[y].AsText();
            for (size_t x = 0; x < row.size(); ++x) {
                if (row[x] == ' ') continue;
                auto tile = signs.find(row[x]);
                std::string place = "place " + std::to_string(x + 1) + ": ";
                if (tile == signs.end()) {
                    source.Problem({layer.name, row}, place + "there is no sign " + row[x]);
                    continue;
                }
                size_t at = y * width + x;
                packed.gids[at] = tile->second.gid;
                if (layer.name == "Ground") {
                    hasGround[at] = true;
                    if (!tile->second.isGround)
                        source.Problem({layer.name, row}, place + "the tile's template is no cell");
                } else if (layer.name == "Fog") {
                    if (tile->second.fog.empty())
                        source.Problem({layer.name, row}, place + "the tile has no fog group");
                    FogOn(source.file.stem()).insert(tile->second.fog);
                } else if (!hasGround[at] && !tile->second.isMark) {
                    source.Problem({layer.name, row}, place + "there is no ground");
                }
            }
        }
        map.layers.push_back(std::move(packed));
    }
    source.packer.Write(fs::path("Levels") / (source.file.stem().string() + ".bytes"), map.ToBytes());
}
}  // namespace

std::set<std::string>& FogOn(const std::string& level) {
    static std::map<std::string, std::set<std::string>> fog;
    return fog[level.substr(0, level.find(" - "))];  // parts that are added to a camp later belong to it
}

void PackLevels(Packer& packer) {
    std::map<std::string, Tileset> tilesets;
    for (const fs::path& file : packer.Files("levels/tilesets", {".json"}))
        tilesets[file.stem()] = PackTileset(Source(packer, file));
    for (const fs::path& file : packer.Files("levels", {".json"})) {
        if (file.parent_path().filename() == "tilesets") continue;
        Source source(packer, file);
        if (const std::string name = source.json["sameAs"].AsText(); !name.empty()) {
            fs::path other = file.parent_path() / (name + ".json");
            if (!fs::exists(other)) {
                source.Problem({"sameAs", name}, "there is no map " + name);
                continue;
            }
            source.json = Source(packer, other).json;
        }
        PackMap(source, tilesets);
    }
}
