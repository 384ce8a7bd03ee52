#pragma once
#include "core/game/LoadScript.h"
#include "save/engine/SaveFileKind.h"
#include "save/engine/ZoSaveLoad.h"

namespace savedparts {
template <class From, class To>
void Assign(const From& from, To& to) {
    if constexpr (std::is_enum_v<From> || std::is_enum_v<To>)
        to = To(from);
    else
        to = from;
}
struct ToRecord {
    void operator()(auto& field, const auto& now) const { Assign(now, field); }
    void Bit(auto& bits, int bit, bool now) const { Assign(now ? int(bits) | bit : int(bits) & ~bit, bits); }
};
struct ToGame {
    void operator()(const auto& field, auto& now) const { Assign(field, now); }
    void Bit(const auto& bits, int bit, auto& now) const { now = (int(bits) & bit) != 0; }
};
}  // namespace savedparts

/// One of the records that are saved with every scene. Its fields belong to several parts of the game: each
/// writes its own, and reads them in the data load and whenever another save is loaded. Fields that nobody
/// claims stay as they were saved.
template <records::Record T>
class SavedParts {
public:
    static void Register(LoadScriptID place, const char* fileId) {
        FileId() = fileId;
        SaveFileKind::Register<T>(fileId);
        ZoSaveLoad::RegisterEssential(fileId, [] { return records::Export(Make()); });
        if constexpr (requires(const T& record) { record.IsLarge(); })
            ZoSaveLoad::RegisterLarge(fileId, []() -> ZoSaveLoad::LateFile {
                const T& record = Make();
                if (!record.IsLarge()) return {};
                return [copy = std::make_shared<const T>(record)] { return records::Export(*copy); };
            });
        LoadScript::Restore(place, [] { ZoSaveLoad::Restore<T>(FileId(), &Take); });
    }

    static void Add(void (*write)(T&), void (*take)(const T&)) { Parts().push_back({write, take}); }
    /// Pairs each field with the variable that it stores, written once for both directions:
    /// `AddPairs([](auto& saved, auto copy) { copy(saved.m_soundOn, AudioManager::S().IsSoundOn); })`.
    template <class F>
    static void AddPairs(F) {
        Add([](T& saved) { F{}(saved, savedparts::ToRecord{}); },
            [](const T& saved) { F{}(saved, savedparts::ToGame{}); });
    }

    /// Whether there was no save, so that everything has its initial value.
    static bool IsNew() { return Static<State>().isNew; }
    static const T& Make() {
        T& record = Static<State>().record;
        for (const Part& part : Parts()) part.write(record);
        return record;
    }

private:
    struct Part {
        void (*write)(T&);
        void (*take)(const T&);
    };
    struct State {
        T record;
        std::optional<T> fresh;  // as it is before the first save is loaded
        bool isNew = true;
    };

    static void Take(const std::optional<T>& saved) {
        State& state = Static<State>();
        if (!state.fresh) state.fresh = Make();
        state.isNew = !saved;
        state.record = saved ? *saved : *state.fresh;
        for (const Part& part : Parts()) part.take(state.record);
    }
    static std::vector<Part>& Parts() {
        static auto* parts = new std::vector<Part>;
        return *parts;
    }
    static const char*& FileId() {
        static const char* fileId = nullptr;
        return fileId;
    }
};
