#include "engine/platform/WindowNotices.h"

#include "engine/core/Static.h"

Event<WindowNotice>& WindowNotices() {
    struct Notices {
        Event<WindowNotice> event;
    };
    return Static<Notices>().event;
}
