#include "assets/DefaultResolutionService.h"

#include "assets/SpriteAtlasSettings.h"
#include "core/game/PlayState.h"
#include "core/services/ZoServices.h"
#include "engine/platform/App.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "popups/ModalGenericDefinition.h"
#include "popups/PopupManager.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* RESOLUTION_SETTING_KEY = "_user_resolution";

ResolutionStatue StatueOf(BundleLoadState state) {
    switch (state) {
        case BundleLoadState::Loading:
        case BundleLoadState::WaitingWifi: return ResolutionStatue::Loading;
        case BundleLoadState::Unload:
        case BundleLoadState::Success: return ResolutionStatue::Loaded;
        default: return ResolutionStatue::Unload;
    }
}
}  // namespace

std::string IResolutionService::QueryResolutionName(ResolutionEnum resolution) {
    const char* names[] = {"", "Low", "Medium", "High"};
    return Localization::Get("Script/ResolutionChange_" + std::string(names[int(resolution)]));
}

void DefaultResolutionService::Awake() {
    m_userSetting = ResolutionEnum(ZoServices::GetDB().GetInt(RESOLUTION_SETTING_KEY));
    if (m_userSetting < ResolutionEnum::Low || m_userSetting > ResolutionEnum::High)
        m_userSetting = ResolutionEnum::Middle;
    SpriteAtlasSettings settings = SpriteAtlasSettings::Load();
    for (ResolutionEnum each : {ResolutionEnum::Low, ResolutionEnum::Middle, ResolutionEnum::High})
        m_packages.Add(each, {.PackName = settings.ResolutionPackName.at(size_t(each)),
                              .Level = settings.ResolutionLevel.at(size_t(each))});
}

void DefaultResolutionService::Start() {
    for (auto& entry : m_packages)
        entry.value.Statue = StatueOf(m_bundles.QueryBundleLoadStatus(entry.value.PackName));
    m_bundles.AddBundleLoadedListener({this, &DefaultResolutionService::OnBundleStateChange});
}

void DefaultResolutionService::OnBundleStateChange(std::string name, BundleLoadState state) {
    ResolutionEnum resolution = GetResolutionEnumFromPackName(name);
    if (resolution != ResolutionEnum::Unset) SetResolutionState(resolution, StatueOf(state));
}

ResolutionEnum DefaultResolutionService::GetResolutionEnumFromPackName(const std::string& packName) const {
    for (const auto& entry : m_packages)
        if (entry.value.PackName == packName) return entry.key;
    return ResolutionEnum::Unset;
}

void DefaultResolutionService::SetResolutionState(ResolutionEnum resolution, ResolutionStatue statue) {
    GetResolutionPackage(resolution).Statue = statue;
    if (statue != ResolutionStatue::Loaded || m_waiting != resolution) return;
    m_waiting = ResolutionEnum::Unset;
    Confirm(resolution).Forget();
}

void DefaultResolutionService::DeterminedResolution() {
    if (GetResolutionPackage(m_userSetting).Statue != ResolutionStatue::Loaded)
        m_userSetting = ResolutionEnum::Middle;
    bool isSmall = ZoServices::GetDB().GetBool(ZoServices::LowMemoryUseUnity, false) &&
                   GetResolutionPackage(ResolutionEnum::Low).Statue == ResolutionStatue::Loaded;
    m_current = isSmall ? ResolutionEnum::Low : m_userSetting;
}

void DefaultResolutionService::SetCurrentLoadedResolution(ResolutionEnum resolution) {
    m_current = resolution;
    ZoServices::GetDB().SetInt(RESOLUTION_SETTING_KEY, int(resolution));
    // Players who choose larger pictures want to see them.
    if (resolution != ResolutionEnum::Low) ZoServices::GetDB().SetBool(ZoServices::LowMemoryUseUnity, false);
    ZoServices::GetDB().PersistData();
}

bool DefaultResolutionService::ChangeResolution(ResolutionEnum resolution) {
    const ResolutionPackage& package = GetResolutionPackage(resolution);
    if (package.Statue != ResolutionStatue::Loaded) {
        m_waiting = resolution;
        return false;
    }
    m_bundles.LoadBundle(package.PackName);
    m_bundles.AddBundleLoadSuccess(package.PackName,
                                   {this, [=, this](std::string) { Confirm(resolution).Forget(); }});
    return true;
}

Task<> DefaultResolutionService::Confirm(ResolutionEnum resolution) {
    std::string text =
        Format(Localization::Get("Script/SwitchImageQualityConfirm"), QueryResolutionName(resolution));
    if (PlayState::S().IsDataLoaded) text += "\n\n" + Localization::Get("Misc/Settings_Pictures_Closes");
    auto question = ModalGeneric1ButtonDefinition::CreatePlain(text);
    if (!co_await PopupManager::ShowAsync(question, PopupAdditionMode::REPLACE)) co_return;
    SetCurrentLoadedResolution(resolution);
    m_change.CallEach("DefaultResolutionService::OnResolutionChange", resolution);
    for (const auto& entry : m_packages)
        if (entry.key != resolution) m_bundles.UnloadBundle(entry.value.PackName, true);
    if (PlayState::S().IsDataLoaded) App::Quit();  // the next start has the other pictures
}
