#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// The packaged form of maps and tilesets, written by the packer. Reading throws `UnderflowError` at the end
// of damaged bytes and `InvalidSaveDataFormat` for those of a newer game.

struct MapFile {
    struct TilesetReference {
        int firstGid;
        std::string source;  // a path; the tileset is named after the file, without its extension
    };
    struct Layer {
        std::string name;
        int width, height;
        std::vector<int32_t> gids;  // row by row from the top; 0 for no tile
    };
    std::vector<TilesetReference> tilesets;
    std::vector<Layer> layers;

    static MapFile Read(std::string_view bytes);
    std::string ToBytes() const;
};

struct TilesetFile {
    struct Property {
        std::string name, value;
    };
    struct Tile {
        int localId, id;
        std::vector<Property> properties;
    };
    std::string id;
    int slotCount = 0;  // how many ids a map reserves for it
    std::vector<Tile> tiles;

    static TilesetFile Read(std::string_view bytes);
    std::string ToBytes() const;
};
