#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Static.h"

namespace pb {
class ErrorInfo;
class LoginEvent;
}  // namespace pb

/// Handles notices: those that the server pushes, and those of failed requests.
struct SmapleHandle {
    struct Statics {
        Event<std::string> OnErrorMessage;
    };
    static Statics& S() { return Static<Statics>(); }

    static void Notice(const pb::ErrorInfo& info);
    /// The player has signed in elsewhere.
    static void Notice(const pb::LoginEvent& event);
};
