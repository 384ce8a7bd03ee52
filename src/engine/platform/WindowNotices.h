#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

ENUM(WindowNotice, Minimised, Restored, FocusLost, FocusGained, CloseAsked, Resized)

/// What the window system says about the window, passed on in step "Events" as its events are read.
Event<WindowNotice>& WindowNotices();
