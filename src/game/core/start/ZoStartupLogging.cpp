#include "core/start/ZoStartupLogging.h"

#include "core/app/SROptions.h"
#include "engine/ui/Ui.h"

void ZoStartupLoggingUI::Describe(Fields<ZoStartupLoggingUI>& fields) {
    using T = ZoStartupLoggingUI;
    fields.Require<&T::UserId>().Require<&T::AppVersion>().Require<&T::Log>();
}
void ZoStartupLoggingUI::Awake() {
    for (const Ref<UiLabel>& label : {UserId, AppVersion, Log}) SetText(label, "");
}

namespace {
void Show(Ref<UiLabel> ZoStartupLoggingUI::*label, const std::string& text) {
    if (GameDebugHelper::S().isDebugMode && ZoStartupLoggingUI::Exists())
        SetText((*ZoStartupLoggingUI::Instance()).*label, text);
}
}  // namespace

void ZoStartupLogging::DisplayUserId(const std::string& id) {
    Show(&ZoStartupLoggingUI::UserId, id);
}
void ZoStartupLogging::DisplayAppVersion(const std::string& version) {
    Show(&ZoStartupLoggingUI::AppVersion, version);
}
void ZoStartupLogging::Log(const std::string& text) {
    Show(&ZoStartupLoggingUI::Log, text);
}
