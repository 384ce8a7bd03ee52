#include "save/store/PlayersNotes.h"

#include <algorithm>
#include <vector>

#include "core/services/ZoServices.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_waiting = "notes_of/";  // before the player's name

std::vector<std::string>& Beginnings() {
    static auto* all = new std::vector<std::string>;
    return *all;
}
}  // namespace

void PlayersNotes::Add(std::string beginning) {
    Beginnings().push_back(std::move(beginning));
}

void PlayersNotes::ChangeTo(const std::string& player) {
    constexpr const char* k_whose = "players_notes_of";
    IPersistencyService& store = ZoServices::GetDB();
    const std::string before = store.GetString(k_whose), his = k_waiting + player + "/";
    if (before == player) return;
    auto isNote = [](const std::string& key) {
        return std::ranges::any_of(Beginnings(),
                                   [&](const std::string& each) { return key.starts_with(each); });
    };
    if (!before.empty())  // older games didn't say whose notes they are
        for (const std::string& key : store.GetKeys())
            if (isNote(key)) store.Rename(key, k_waiting + before + "/" + key);
    for (const std::string& key : store.GetKeys())
        if (key.starts_with(his)) store.Rename(key, key.substr(his.size()));
    store.SetString(k_whose, player, true);
}

bool PlayersNotes::IsWaiting(const std::string& key) {
    return key.starts_with(k_waiting);
}
