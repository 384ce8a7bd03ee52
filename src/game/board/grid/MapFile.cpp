#include "board/grid/MapFile.h"

#include "foundation/ByteReader.h"
#include "save/engine/ZoBinaryReader.h"

namespace {
constexpr int32_t k_format = 1;

void ReadFormat(ByteReader& reader, const char* record) {
    if (reader.Int32() > k_format) throw InvalidSaveDataFormat(record);
}
int ReadCount(ByteReader& reader) {
    return reader.Count(uint32_t(reader.Int32()));
}
}  // namespace

MapFile MapFile::Read(std::string_view bytes) {
    ByteReader reader(bytes);
    MapFile map;
    ReadFormat(reader, "MapData");
    for (int left = ReadCount(reader); left > 0; --left) {
        int firstGid = reader.Int32();
        map.tilesets.push_back({firstGid, std::string(reader.SevenBitText())});
    }
    for (int left = ReadCount(reader); left > 0; --left) {
        Layer layer{std::string(reader.SevenBitText()), reader.Int32(), reader.Int32(), {}};
        reader.Byte();
        layer.gids.resize(size_t(ReadCount(reader)));
        for (int32_t& gid : layer.gids) gid = reader.Int32();
        map.layers.push_back(std::move(layer));
    }
    return map;
}

std::string MapFile::ToBytes() const {
    ByteWriter writer;
    writer.Value(k_format);
    writer.Value(int32_t(tilesets.size()));
    for (const TilesetReference& tileset : tilesets) {
        writer.Value(int32_t(tileset.firstGid));
        writer.SevenBitText(tileset.source);
    }
    writer.Value(int32_t(layers.size()));
    for (const Layer& layer : layers) {
        writer.SevenBitText(layer.name);
        writer.Value(int32_t(layer.width));
        writer.Value(int32_t(layer.height));
        writer.Value(uint8_t(1));
        writer.Value(int32_t(layer.gids.size()));
        for (int32_t gid : layer.gids) writer.Value(gid);
    }
    return writer.Bytes();
}

TilesetFile TilesetFile::Read(std::string_view bytes) {
    ByteReader reader(bytes);
    TilesetFile tileset;
    ReadFormat(reader, "TiledTileset");
    tileset.id = reader.SevenBitText();
    tileset.slotCount = reader.Int32();
    for (int left = ReadCount(reader); left > 0; --left) {
        Tile tile{reader.Int32(), 0, {}};
        ReadFormat(reader, "TiledTile");
        tile.id = reader.Int32();
        for (int more = ReadCount(reader); more > 0; --more) {
            std::string name(reader.SevenBitText());
            tile.properties.push_back({std::move(name), std::string(reader.SevenBitText())});
        }
        tileset.tiles.push_back(std::move(tile));
    }
    return tileset;
}

std::string TilesetFile::ToBytes() const {
    ByteWriter writer;
    writer.Value(k_format);
    writer.SevenBitText(id);
    writer.Value(int32_t(slotCount));
    writer.Value(int32_t(tiles.size()));
    for (const Tile& tile : tiles) {
        writer.Value(int32_t(tile.localId));
        writer.Value(k_format);
        writer.Value(int32_t(tile.id));
        writer.Value(int32_t(tile.properties.size()));
        for (const Property& property : tile.properties) {
            writer.SevenBitText(property.name);
            writer.SevenBitText(property.value);
        }
    }
    return writer.Bytes();
}
