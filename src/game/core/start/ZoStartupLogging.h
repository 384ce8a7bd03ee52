#pragma once
#include <string>

#include "engine/ui/UiLabel.h"
#include "foundation/Singleton.h"

/// What developers read on the game loader's screen. Players see nothing of it.
struct ZoStartupLogging {
    static void DisplayUserId(const std::string& id);
    static void DisplayAppVersion(const std::string& version);
    static void Log(const std::string& text);  // in the place of the last one
};

/// Its labels, on that screen.
class ZoStartupLoggingUI : public Singleton<ZoStartupLoggingUI> {
public:
    Ref<UiLabel> UserId, AppVersion, Log;

    void Awake() override;
    static void Describe(Fields<ZoStartupLoggingUI>& fields);
};
