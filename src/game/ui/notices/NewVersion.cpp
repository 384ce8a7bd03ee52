#include "ui/notices/NewVersion.h"

#include "core/app/ZoApp.h"
#include "core/app/ZoAppVersionTracker.h"
#include "core/app/ZoUtils.h"
#include "core/services/ZoServices.h"
#include "engine/core/Static.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "popups/ModalGenericDefinition.h"
#include "save/store/IPersistencyService.h"

namespace {
struct Told {
    bool isDone = false;
};

bool IsNewerVersionLive() {
    if (!ZoServices::IsReady()) return false;
    std::string live =
        ZoServices::GetDB().GetString(ZoAppVersionConsts::LOCAL_DB_LIVE_APP_VERSION, ZoApp::AppVersion());
    try {
        return ZoUtils::CompareAppVersions(live, ZoApp::AppVersion()) > 0;
    } catch (const FormatError&) {
        return false;  // the server's settings may contain anything
    }
}
}  // namespace

Shared<ModalDialogDefinition> NewVersion::TakeDue() {
    if (!IsNewerVersionLive() || std::exchange(Static<Told>().isDone, true)) return {};
    std::string text = Localization::Get("Script/Dialog_Update_NewVersion_Text");
    auto offer = ModalGeneric1ButtonDefinition::Create(
        Localization::Get("Script/Dialog_Update_NewVersion_Title"),
        Format(text, Localization::Get("Script/Dialog_Update_NewVersion_GoogleStore")));
    offer->ConfirmButtonLabel = Localization::Get("Script/Dialog_Update_NewVersion_Button");
    offer->ConfirmCallback = &ZoUtils::OpenFablecrestStorePage;
    return offer;
}
