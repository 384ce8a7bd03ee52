#include "engine/files/Preferences.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
struct State {
    std::string path = Files::Join(Places::Data(), "preferences.json");
    Map<std::string, Json> values;
    bool isChanged = false;

    State() {
        auto text = Files::TryRead(path);
        if (!text) return;
        try {
            for (const auto& [key, value] : Json::Parse(*text).Members()) values.Set(key, value);
        } catch (const FormatError& error) {
            // Kept for whoever wants to look at it; the next save would overwrite it.
            std::string aside = path + ".unreadable";
            LogError(path + " can't be read and was moved to " + aside + ": " + error.what());
            Files::Delete(aside);
            Files::Move(path, aside);
        }
    }
    void Set(std::string_view key, Json value) {
        values.Set(std::string(key), std::move(value));
        isChanged = true;
    }
    Json Get(std::string_view key, Json::Kind kind) const {
        const Json* value = values.Find(key);
        return value && value->GetKind() == kind ? *value : Json();
    }
};
State& Get() {
    return Static<State>();
}
}  // namespace

int Preferences::GetInt(std::string_view key, int missing) {
    return int(Get().Get(key, Json::Kind::Int).AsInt(missing));
}
float Preferences::GetFloat(std::string_view key, float missing) {
    return float(Get().Get(key, Json::Kind::Float).AsFloat(missing));
}
std::string Preferences::GetText(std::string_view key, std::string missing) {
    Json value = Get().Get(key, Json::Kind::Text);
    return value.IsText() ? value.AsText() : missing;
}
void Preferences::SetInt(std::string_view key, int value) {
    Get().Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
    Get().Set(key, double(value));
}
void Preferences::SetText(std::string_view key, std::string value) {
    Get().Set(key, std::move(value));
}
bool Preferences::Has(std::string_view key) {
    return Get().values.Contains(key);
}
void Preferences::Delete(std::string_view key) {
    Get().isChanged |= Get().values.Remove(key);
}
void Preferences::DeleteAll() {
    Get().values.Clear();
    Get().isChanged = true;
}

bool Preferences::Save() {
    State& state = Get();
    if (!state.isChanged) return true;
    Json json = Json::MakeObject();
    for (const auto& entry : state.values) json.Members().emplace_back(entry.key, entry.value);
    try {
        Files::Replace(state.path, json.Text(), 0600);
        state.isChanged = false;
        return true;
    } catch (const FileError& error) {
        LogError(error.what());
        return false;
    }
}
