#pragma once
#include "engine/core/Enum.h"
#include "engine/core/Event.h"

ENUM(WindowNotice, Minimised, Restored, FocusLost, FocusGained, CloseAsked, Resized)

/// What the window system says of the window, told in step "Events" by whoever reads the window's events.
Event<WindowNotice>& WindowNotices();
