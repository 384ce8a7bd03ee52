#include "ui/settings/PlayerOption.h"

#include <algorithm>
#include <iterator>

#include "core/events/GameEvents.h"
#include "core/game/GameSettings.h"
#include "core/services/ZoServices.h"
#include "creatures/MonsterScale.h"
#include "data/RowReader.h"
#include "engine/core/Errors.h"
#include "engine/platform/Device.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiToggle.h"
#include "features/orbmachine/OrbMachineMgr.h"
#include "fx/particles/Component_EffectController.h"
#include "login/ChannelHelper.h"
#include "popups/ToastMgr.h"
#include "reports/Track.h"
#include "reports/ZoAnalyticsHelper.h"
#include "save/store/IPersistencyService.h"
#include "sound/AudioManager.h"
#include "sound/MusicManager.h"
#include "ui/LevelExit.h"
#include "ui/notices/ZoNotifications.h"

namespace {
template <auto Field>
constexpr PlayerOption Of(const char* name, const char* event = nullptr, bool isHeard = true) {
    return {name, [] { return bool(GameSettings::S().*Field); },
            [](bool isOn) { GameSettings::S().*Field = isOn; }, event, isHeard};
}
constexpr bool k_isSilent = false;

/// Stored separately, as soon as it is tapped.
bool Stored(const char* key, bool missing) {
    return ZoServices::GetDB().GetBool(key, missing);
}
void Store(const char* key, bool isOn) {
    ZoServices::GetDB().SetBool(key, isOn, true);
}

/// What the bubble machine asks about, and what tapping a bubble does.
template <OrbMachineSettingsEnum Flag>
constexpr PlayerOption OfOrbMachine(const char* name) {
    return {name, [] { return OrbMachineMgr::GetInstance().MachineData.IsSettingEnabled(Flag); },
            [](bool isOn) {
                OrbMachineMgr::GetInstance().MachineData.SetSetting(Flag, isOn);
                OrbMachineMgr::GetInstance().SaveSettings();
            },
            nullptr, false};
}

constexpr const char* k_personalAdverts = "quick_ads_personalization";
using G = GameSettings;
constexpr PlayerOption k_options[] = {
    {"Sound", [] { return AudioManager::S().IsSoundOn; },
     [](bool isOn) { AudioManager::S().IsSoundOn = isOn; }, "Sound"},
    {"Music", [] { return MusicManager::S().IsMusicOn; },
     [](bool isOn) {
         MusicManager::S().IsMusicOn = isOn;
         if (MusicManager::Exists()) MusicManager::Instance()->MusicToggled(isOn);
     },
     "Music"},
    {"Notch", [] { return Stored(ToastMgr::NotchedStr, true); },
     [](bool isOn) {
         Store(ToastMgr::NotchedStr, isOn);
         ToastMgr::Instance()->SetNotchUI(isOn);
     },
     nullptr, k_isSilent},
    {"Notifications",
     [] { return ZoNotifications::isLocalNotificationsOn() && ZoNotifications::isPermissionGranted(); },
     [](bool) { ZoNotifications::ToggleLocalNotifications(); }, nullptr, k_isSilent},
    {"WorldMapConfirm", [] { return Stored(LevelExit::k_confirmKey, false); },
     [](bool isOn) { Store(LevelExit::k_confirmKey, isOn); }},
    {"AdsPersonalization", [] { return Stored(k_personalAdverts, true); },
     [](bool isOn) {
         Store(k_personalAdverts, isOn);
         G::S().AdsPersonalization = isOn;
         ChannelHelper::Instance().TriggerAdsPersonalization();
     },
     nullptr, k_isSilent},
    {"ScreenNeverSleep", [] { return G::S().ScreenNeverSleep; },
     [](bool isOn) {
         G::S().ScreenNeverSleep = isOn;
         Device::KeepScreenAwake(isOn);
     }},
    {"TapEffect", [] { return Component_EffectController::S().EffectEnabled; },
     [](bool isOn) {
         isOn ? Component_EffectController::OpenEffect() : Component_EffectController::CloseEffect();
     },
     nullptr, k_isSilent},
    {"NewSellButton", [] { return G::S().UseNewSellBtn; },
     [](bool isOn) {
         G::S().UseNewSellBtn = isOn;
         GameEventTrashBtnChanged::Fire();
     },
     nullptr, k_isSilent},
    {"LargeDragons", [] { return MonsterScale::ChosenLevel() == 1; },
     [](bool isOn) { MonsterScale::SetLevel(isOn ? 1 : 0); }, nullptr, k_isSilent},
    {"DragonBook", [] { return !G::S().DragonBookAutoOpen; },
     [](bool isOn) { G::S().DragonBookAutoOpen = !isOn; }, nullptr, k_isSilent},
    Of<&G::TutorialOn>("Tutorial", "Tutorial"),
    Of<&G::TapConfirmSettingOn>("TapConfirm", "TapConfirm"),
    {"FarmConfirm", [] { return G::S().UIToggleSetting == UIToggleSettingEnum::WorkQuickCompleteConfirm; },
     [](bool isOn) {
         G::S().UIToggleSetting =
             isOn ? UIToggleSettingEnum::WorkQuickCompleteConfirm : UIToggleSettingEnum::None;
         GameEvent_UIToggleSettingChanged::Fire(UIToggleSettingEnum::WorkQuickCompleteConfirm, isOn);
     }},
    Of<&G::CampAutonomyOn>("CampAutonomy", "AutonomyToggle"),
    Of<&G::MatchCountDisplay>("MatchCount", nullptr, k_isSilent),
    Of<&G::CampMergeRequiresOverlapToInitiate>("CampMergeOverlap", "CampMergeOverlapToggle"),
    Of<&G::CampAllowChainReactions>("CampCombos"),
    Of<&G::LevelForbiddenChainReactions>("NoLevelCombos"),
    Of<&G::PreferDragonMerge5>("PreferMerge5", "PreferMerge5"),
    Of<&G::ShowSoldOutItemInShop>("ShowSoldOut"),
    Of<&G::EventEntryRotationDisabled>("CalmEvents"),
    Of<&G::OverlayMergeEnabled>("OverlayMerge", nullptr, k_isSilent),
    Of<&G::LongTouchIndicatorEnabled>("LongTouch", nullptr, k_isSilent),
    Of<&G::Event_Dupe_Disabled>("NoEventDupes", nullptr, k_isSilent),
    Of<&G::EnableExtraBar>("ExtraBar", nullptr, k_isSilent),
    {"BigPadUI", [] { return G::S().BigPadUI; },
     [](bool isOn) {
         G::S().BigPadUI = isOn;
         ToastMgr::Instance()->DimensionsChanged();
     },
     nullptr, k_isSilent},
    Of<&G::CameraFreeViewFeatureEnabled>("FreeView"),
    // Options for asking before an action.
    Of<&G::WormholeConfirm>("WormholeConfirm"),
    Of<&G::BlackHoleConfirm>("BlackHoleConfirm"),
    Of<&G::HideWormhole>("HideWormhole"),
    OfOrbMachine<OrbMachineSettingsEnum::MakeOrb_SingleConfirm>("OrbMachine_Make"),
    OfOrbMachine<OrbMachineSettingsEnum::AddOrb_ModeOne>("OrbMachine_AddOne"),
    OfOrbMachine<OrbMachineSettingsEnum::AddOrb_SignleConfirm>("OrbMachine_Add"),
    OfOrbMachine<OrbMachineSettingsEnum::AddOrb_ChainConfirm>("OrbMachine_AddAll"),
    OfOrbMachine<OrbMachineSettingsEnum::MergeOrb_Confirm>("OrbMachine_Merge"),
    OfOrbMachine<OrbMachineSettingsEnum::ExitOrb_Confirm>("OrbMachine_Exit"),
    {"OrbMachine_Sort", [] { return bool(G::S().OrbMachineSortOrbConfirm); },
     [](bool isOn) {
         G::S().OrbMachineSortOrbConfirm = isOn;
         OrbMachineMgr::GetInstance().SaveSettings();
     },
     nullptr, k_isSilent},
};
}  // namespace

const PlayerOption* PlayerOption::Find(const std::string& name) {
    const auto* option = std::ranges::find(k_options, name, &PlayerOption::name);
    return option == std::end(k_options) ? nullptr : option;
}
const PlayerOption& PlayerOption::Named(const std::string& name) {
    if (const PlayerOption* option = Find(name)) return *option;
    throw RangeError("there is no option " + name);
}

void PlayerOptionSwitch::Describe(Fields<PlayerOptionSwitch>& fields) {
    fields.Require("option", &PlayerOptionSwitch::m_option).Require("toggle", &PlayerOptionSwitch::m_toggle);
    fields.Handler<&PlayerOptionSwitch::Toggled>();
}
void PlayerOptionSwitch::Show() {
    SetChosen(m_toggle, PlayerOption::Named(m_option).get());
}
void PlayerOptionSwitch::Toggled(bool isOn) {
    const PlayerOption& option = PlayerOption::Named(m_option);
    if (option.get() == isOn) return;
    option.set(isOn);
    Track::Tell("SettingChanged", option.name, isOn);
    if (option.event) ZoAnalyticsHelper::SendUIEvent("ModalSettings", option.event);
    if (option.isHeard) AudioManager::Play(isOn ? "SFX_OptionToggleOn" : "SFX_OptionToggleOff");
}
