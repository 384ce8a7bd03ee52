#pragma once
#include <string>

#include "engine/ui/UiLabel.h"
#include "foundation/Singleton.h"

/// What developers see on the game loader's screen. Hidden from players.
struct ZoStartupLogging {
    static void DisplayUserId(const std::string& id);
    static void DisplayAppVersion(const std::string& version);
    static void Log(const std::string& text);  // replaces the last text
};

/// The labels for it on that screen.
class ZoStartupLoggingUI : public Singleton<ZoStartupLoggingUI> {
public:
    Ref<UiLabel> UserId, AppVersion, Log;

    void Awake() override;
    static void Describe(Fields<ZoStartupLoggingUI>& fields);
};
