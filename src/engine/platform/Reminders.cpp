#include "engine/platform/Reminders.h"

#include <SDL.h>

#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/text/DateTime.h"

namespace {
struct Reminder {
    std::string text;
    int64_t moment;
};
struct State {
    std::vector<Reminder> waiting;
    std::string title;  // the window's own title, while another is shown
};
}  // namespace

void Reminders::Add(std::string text, int64_t moment) {
    Static<State>().waiting.push_back({std::move(text), moment});
}

void Reminders::Clear() {
    State& state = Static<State>();
    SDL_Window* window = SDL_GL_GetCurrentWindow();
    if (window && !state.title.empty()) SDL_SetWindowTitle(window, state.title.c_str());
    state = {};
}

void Reminders::TellDue() {
    State& state = Static<State>();
    int64_t now = DateTime::UtcNow().ToUnixSeconds();
    std::erase_if(state.waiting, [&](const Reminder& each) {
        if (each.moment > now) return false;
        LogInfo("the device reminds: " + each.text);
        if (SDL_Window* window = SDL_GL_GetCurrentWindow()) {
            if (state.title.empty()) state.title = SDL_GetWindowTitle(window);
            SDL_SetWindowTitle(window, (each.text + " - " + state.title).c_str());
            SDL_FlashWindow(window, SDL_FLASH_UNTIL_FOCUSED);
        }
        return true;
    });
}
