#include "save/engine/ZoSaveLoad.h"

#include "engine/text/Codecs.h"

std::string ZoSaveLoad::GetBase64FromBin(std::string_view bytes) {
    return "{" + ToBase64(bytes) + "}";
}

std::optional<std::string> ZoSaveLoad::GetSaveDataBinFromBase64(std::string_view text) {
    if (text.size() < 2 || !text.starts_with('{') || !text.ends_with('}')) return {};
    return FromBase64(text.substr(1, text.size() - 2));
}
