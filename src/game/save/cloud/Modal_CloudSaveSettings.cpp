#include "save/cloud/Modal_CloudSaveSettings.h"

#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "data/FCConsts.h"
#include "engine/core/Text.h"
#include "engine/text/Format.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiLabel.h"
#include "loot/Currencies.h"
#include "popups/Component_PopupBtn.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/cloud/ZoCloudSaveManager.h"
#include "save/engine/ZoSaveLoad.h"
#include "save/store/IPersistencyService.h"
#include "server/client/GameServer.h"
#include "sound/AudioManager.h"
#include "text/ScriptLocalization.h"
#include "worldmap/WorldMap_UIEventHandler.h"

namespace Texts = ScriptLocalization::Script;

namespace {
constexpr const char *k_screen = FCConsts::CLOUD_FUNNEL_SCREEN__SETTINGS, *k_amount = "+25";

/// The flag is saved together with the gems. It is also on the device, as the player may
/// return to an older save.
bool IsGiftLeft() {
    constexpr const char* k_collected = Modal_CloudSaveSettings::k_collected;
    return !GameSettings::S().FixedRewardKeyIDs.Contains(k_collected) &&
           !ZoServices::GetDB().GetBool(k_collected);
}
void Tell(std::string header, std::string body) {
    PopupManager::Show(ModalGeneric1ButtonDefinition::Create(std::move(header), std::move(body)),
                       PopupAdditionMode::REPLACE);
}
}  // namespace

void HUD_Button_CloudSettings::Describe(Fields<HUD_Button_CloudSettings>& fields) {
    fields.Require<&HUD_Button_CloudSettings::Container_Spinner>();
    fields.Require<&HUD_Button_CloudSettings::Container_SyncFailed>();
}
void HUD_Button_CloudSettings::Start() {
    if (auto button = GetComponent<Component_PopupBtn>())
        button->filter = [] {
            if (GameServer::IsReachable()) return true;
            WorldMap_UIEventHandler::Event_GenericConnection_Fail();
            return false;
        };
}
void HUD_Button_CloudSettings::Update() {
    const ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    Show(Container_Spinner, cloud.isSyncing);
    Show(Container_SyncFailed, !cloud.isSyncing && cloud.didLastSyncFail());
}

void Modal_CloudSaveSettings::Describe(Fields<Modal_CloudSaveSettings>& fields) {
    using T = Modal_CloudSaveSettings;
    fields.Inherit<Component_NGUI_ModalDialog_ThreeButton>();
    fields.Require<&T::Container_NotConnected>()
        .Require<&T::Container_Connected>()
        .Require<&T::Container_FirstTimeGemBonus>()
        .Require<&T::m_offer>()
        .Require<&T::m_noCamp>()
        .Require<&T::Label_FirstTimeGemBounsAmount>()
        .Require<&T::Label_LastSave>();
    fields.Handler<&T::Event_TryGiveFirstTimeGems>().Handler<&T::DisconnectPressed>();
}

void Modal_CloudSaveSettings::InitFromDefinition(Shared<ModalDialogDefinition> definition) {
    Component_NGUI_ModalDialog_ThreeButton::InitFromDefinition(definition);
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__OPEN_SETTINGS,
                                          FCConsts::CLOUD_FUNNEL_SCREEN__MAP);
    Show(Container_Connected, ZoCloudSaveManager::isActive());
    Show(Container_NotConnected, !ZoCloudSaveManager::isActive());
    Show(m_offer, ZoSaveLoad::HasHomeStats());
    Show(m_noCamp, !ZoSaveLoad::HasHomeStats());
    Show(Container_FirstTimeGemBonus, IsGiftLeft());
    SetText(Label_FirstTimeGemBounsAmount, k_amount);
    ShowLastSave();
}

void Modal_CloudSaveSettings::Update() {
    if (m_isSaving != ZoCloudSaveManager::Instance().isSyncing) ShowLastSave();
}
void Modal_CloudSaveSettings::ShowLastSave() {
    const ZoCloudSaveManager& cloud = ZoCloudSaveManager::Instance();
    m_isSaving = cloud.isSyncing;
    if (m_isSaving) return SetText(Label_LastSave, Texts::CloudSave_LastSave_SavingNow());
    int64_t age = ZoServices::Now() - int64_t(cloud.cloudDBWriteTime);
    SetText(Label_LastSave,
            Texts::CloudSave_LastSave_Preface() + " " + (cloud.cloudDBWriteTime ? AgeText(age) : ""));
}

std::string Modal_CloudSaveSettings::AgeText(int64_t seconds) {
    auto text = [](int64_t count, const std::string& one, const std::string& many) {
        return count == 1 ? one : Format(many, count);
    };
    if (int64_t days = seconds / 86400; days > 0)
        return text(days, Texts::CloudSave_LastSave_Days_Singular(), Texts::CloudSave_LastSave_Days_Plural());
    if (int64_t hours = seconds / 3600; hours > 0)
        return text(hours, Texts::CloudSave_LastSave_Hours_Singular(),
                    Texts::CloudSave_LastSave_Hours_Plural());
    if (int64_t minutes = seconds / 60; minutes > 0)
        return text(minutes, Texts::CloudSave_LastSave_Minutes_Singular(),
                    Texts::CloudSave_LastSave_Minutes_Plural());
    return Texts::CloudSave_LastSave_JustNow();
}

void Modal_CloudSaveSettings::Event_TryGiveFirstTimeGems() {
    if (!IsGiftLeft()) return;
    // Only for players who connect.
    if (!ZoCloudSaveManager::isActive())
        return PopupManager::Show("ModalCloudMode", PopupAdditionMode::REPLACE);
    GameSettings::S().FixedRewardKeyIDs.Add(k_collected);
    Currencies::Credit(CurrencyID::Premium, k_firstTimeConnectGemBonus);
    ZoSaveLoad::SavePlayerData();
    ZoSaveLoad::MarkOnceSaved(k_collected).Forget();
    AudioManager::Play("SFX_PremiumPurchased");
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__GIFT_REWARDED, k_screen);
    Tell(Replaced(Texts::CloudSave_FirstTimeGems_Received_Header(), "{GEMAMOUNT}", k_amount),
         Replaced(Texts::CloudSave_FirstTimeGems_Received_Body(), "{GEMAMOUNT}", k_amount));
}

void Modal_CloudSaveSettings::Event_ConnectFacebook_Fail() {
    Tell(Texts::Cloud_Modal_ConnectFB_Fail_Header(), Texts::Cloud_Modal_ConnectFB_Fail_Body());
}
void Modal_CloudSaveSettings::DisconnectPressed() {
    ZoAnalyticsHelper::SendCloudSaveEvent(FCConsts::CLOUD_FUNNEL_EVENT_TYPE__CLOUD_LOGOUT, k_screen);
    ZoCloudSaveManager::Deactivate();
    Tell(Texts::Cloud_Modal_DisconnectFB_Success_Header(), Texts::Cloud_Modal_DisconnectFB_Success_Body());
    AudioManager::Play("SFX_OptionToggleOff");
}
