#include "engine/files/Preferences.h"

#include <atomic>
#include <cerrno>
#include <limits>
#include <memory>
#include <mutex>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Map.h"
#include "engine/core/Static.h"
#include "engine/core/Waits.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"

namespace {
/// Writes the newest values to disk, whichever thread comes first.
class Writer {
public:
    /// The text contains that many changes.
    void Write(const std::string& path, const std::string& text, int changes) {
        std::lock_guard lock(m_lock);
        if (HasWritten(changes)) return;
        Files::Replace(path, text, 0600);
        m_written = changes;
    }
    bool HasWritten(int changes) const { return changes <= m_written; }
    /// After this, nothing more is written.
    void End() {
        std::lock_guard lock(m_lock);
        m_written = std::numeric_limits<int>::max();
    }

private:
    std::mutex m_lock;
    std::atomic<int> m_written = 0;  // number of changes on disk
};

struct State {
    std::string path = Files::Join(Places::Data(), "preferences.json");
    Map<std::string, Json> values;
    std::shared_ptr<Writer> writer = std::make_shared<Writer>();
    int changes = 0;     // number of changes so far
    int handedOver = 0;  // number of changes that workers were asked to write; 0 after a failure

    State() {
        try {
            Read();
        } catch (const FileError&) {
            // there are none yet, or `Reload` will report it
        }
    }
    void Read() {
        Map<std::string, Json> read;
        try {
            for (const auto& [key, value] : Json::Parse(Files::Read(path)).Members()) read.Set(key, value);
        } catch (const FormatError& error) {
            PutAside(error.what());
        } catch (const FileError& error) {
            if (error.reason != EFBIG) throw;
            PutAside(error.what());
        }
        values = std::move(read);
    }
    /// Kept for inspection; the next save would overwrite it.
    void PutAside(const std::string& why) const {
        std::string aside = path + ".unreadable";
        LogError(path + " can't be read and was moved to " + aside + ": " + why);
        Files::Delete(aside);
        Files::Move(path, aside);
    }
    ~State() { writer->End(); }
    void Set(std::string_view key, Json value) {
        if (const Json* known = values.Find(key); known && *known == value) return;
        values.Set(std::string(key), std::move(value));
        ++changes;
    }
    std::string Text() const {
        Json json = Json::MakeObject();
        for (const auto& entry : values) json.Members().emplace_back(entry.key, entry.value);
        return json.Text();
    }
    Json Get(std::string_view key, Json::Kind kind) const {
        const Json* value = values.Find(key);
        return value && value->GetKind() == kind ? *value : Json();
    }
};
State& Get() {
    return Static<State>();
}

Task<> WriteOnWorker() {
    State& state = Get();
    state.handedOver = state.changes;
    try {
        co_await RunOnWorker([writer = state.writer, path = state.path, text = state.Text(),
                              changes = state.changes] { writer->Write(path, text, changes); });
    } catch (...) {
        Get().handedOver = 0;
        throw;
    }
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
    Get().changes += Get().values.Remove(key);
}
void Preferences::DeleteAll() {
    Get().values.Clear();
    ++Get().changes;
}

void Preferences::Reload() {
    if (Files::Exists(Get().path)) Get().Read();
}

bool Preferences::Save() {
    State& state = Get();
    if (state.writer->HasWritten(state.changes)) return true;
    try {
        state.writer->Write(state.path, state.Text(), state.changes);
        return true;
    } catch (const FileError& error) {
        LogError(error.what());
        return false;
    }
}

void Preferences::SaveSoon() {
    // Doesn't ask what has been written: how far the workers are is chance, and with `--late`, each job
    // changes when later answers come.
    if (Get().handedOver != Get().changes) WriteOnWorker().Forget();
}
