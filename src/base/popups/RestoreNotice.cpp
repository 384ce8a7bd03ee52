#include "popups/RestoreNotice.h"

#include <utility>
#include <vector>

#include "core/game/PlayCalls.h"
#include "engine/core/Waits.h"
#include "engine/text/DateTime.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"

namespace {
struct Restored {
    const char* term;
    int64_t time;
};
struct Untold {
    std::vector<Restored> all;
};

/// Uses the language that is set by then.
Task<> Tell() {
    co_await Until(+[] { return PlayCalls::Get().IsSettled() && !PlayCalls::Get().IsBannerShown(); });
    std::string text;
    for (const Restored& each : std::exchange(Static<Untold>().all, {})) {
        std::string date = DateTime::FromUnixSeconds(each.time).ToLocal().Text("yyyy-MM-dd HH:mm");
        text += (text.empty() ? "" : "\n\n") + Format(Localization::Get(each.term), date);
    }
    auto notice = ModalGeneric1ButtonDefinition::Create(Localization::Get("Saves/Restored_Title"), text);
    notice->IsUnexpected = true;  // the last click may have been the one that started the game
    PopupManager::Show(notice);
}

void Add(const char* term, int64_t time) {
    if (Static<Untold>().all.empty()) Tell().Forget();
    Static<Untold>().all.push_back({term, time});
}
}  // namespace

void RestoreNotice::AddSave(int64_t time) {
    Add(time ? "Saves/Restored_Save" : "Saves/Rescued_Save", time);
}
void RestoreNotice::AddServer(int64_t time) {
    Add(time ? "Saves/Restored_Server" : "Saves/Rescued_Server", time);
}
