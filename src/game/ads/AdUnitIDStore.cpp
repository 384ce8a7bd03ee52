#include "ads/AdUnitIDStore.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/drawing/Screen.h"
#include "engine/text/Numbers.h"

namespace {
constexpr float k_tabletInches = 6;     // tablets have a longer diagonal
constexpr float k_tabletBanner = 728;   // points
constexpr float k_pointsPerInch = 160;  // for a screen of common density

void Log(const std::string& text) {
    LogInfo("[AdUnitIDStore] " + text);
}
/// The choice of a unit depends on the platform.
void LogChoice(const std::string& text) {
    LogInfo("[AdUnitIDStoreBackendAndroid] " + text);
}

const char* TestRoleOf(AdType type) {
    switch (type) {
        case AdType::BANNER: return TestAdConfig::BANNER;
        case AdType::INTERSTITIAL: return TestAdConfig::INTERSTITIAL;
        case AdType::REWARDED_VIDEO: return TestAdConfig::REWARDED_VID;
        case AdType::UNKOWN: break;
    }
    return "";
}
}  // namespace

void AdUnitIDStoreStack::Add(const AdUnitInfo& unit) {
    if (Exists(unit.deviceType, unit.infoId))
        throw InvalidOperation("there are two ad units for " + unit.infoId);
    m_units.push_back(unit);
}

const AdUnitInfo* AdUnitIDStoreStack::GetAdUnitInfo(AdDeviceType deviceType, std::string_view infoId) const {
    auto found = std::ranges::find_if(m_units, [&](const AdUnitInfo& unit) {
        return unit.deviceType == deviceType && unit.infoId == infoId;
    });
    return found == m_units.end() ? nullptr : &*found;
}

const AdUnitInfo* AdUnitIDStoreStack::GetAdUnitInfoByAdUnitId(std::string_view adUnitId) const {
    auto found = std::ranges::find(m_units, adUnitId, &AdUnitInfo::adUnitId);
    return found == m_units.end() ? nullptr : &*found;
}

std::vector<AdUnitInfo> TestAdConfig::IDs() {
    using enum AdDeviceType;
    return {{MOBILE, BANNER, "7e570000000000000000000000000b01", AdType::BANNER},
            {MOBILE, INTERSTITIAL, "7e570000000000000000000000001c01", AdType::INTERSTITIAL},
            {MOBILE, REWARDED_VID, "7e570000000000000000000000002e01", AdType::REWARDED_VIDEO},
            {TABLET, BANNER, "7e570000000000000000000000000b02", AdType::BANNER},
            {TABLET, INTERSTITIAL, "7e570000000000000000000000001c02", AdType::INTERSTITIAL},
            {TABLET, REWARDED_VID, "7e570000000000000000000000002e02", AdType::REWARDED_VIDEO}};
}

AdUnitIDStore::Display AdUnitIDStore::Display::Current() {
    return {Screen::Width(), Screen::Height(), Screen::Dpi()};
}

AdUnitIDStore::AdUnitIDStore(const std::vector<AdUnitInfo>& units, bool testMode, Display display)
    : m_units(units) {
    SetTestMode(testMode);
    float width = float(display.width) / display.dpi, height = float(display.height) / display.dpi;
    bool isTablet = std::hypot(width, height) > k_tabletInches;
    if (isTablet) m_device = AdDeviceType::TABLET;
    SetScreenHasEnoughSpaceToShowBanner(!isTablet || width * k_pointsPerInch >= k_tabletBanner);
    Log(isTablet ? "We are tablet!" : "We are not a tablet!");
}

void AdUnitIDStore::SetScreenHasEnoughSpaceToShowBanner(bool hasSpace) {
    if (std::exchange(m_hasBannerSpace, hasSpace) != hasSpace)
        LogChoice("Screen Has Enough Space To Show Banner Value Has Changed: " + ToText(hasSpace));
}

// ---- Choosing ----

const AdUnitInfo* AdUnitIDStore::GetAdUnitInfo(std::string_view infoId, bool* isFound) const {
    if (isFound) *isFound = false;
    if (infoId.empty()) return nullptr;
    AdDeviceType device = m_device;
    const AdUnitInfo* unit = m_units.GetAdUnitInfo(device, infoId);
    if (unit) {
        if (isFound) *isFound = true;
        if (unit->adUnitId.empty()) return nullptr;
        if (IsTablet() && unit->adType == AdType::BANNER && !m_hasBannerSpace) {
            device = AdDeviceType::MOBILE;
            unit = m_units.GetAdUnitInfo(device, infoId);
            if (!unit) return nullptr;
            LogChoice(
                "[Fallback] Replacing Tablet Unit ID with Mobile Unit ID, because we don't have enough space "
                "to show banner. Replaced AdUnitID: " +
                unit->adUnitId);
        }
    } else if (m_testMode) {
        unit = m_testUnits.GetAdUnitInfo(device, infoId);
    }
    return unit && m_testMode ? FindTestUnit(*unit, device) : unit;
}

const AdUnitInfo* AdUnitIDStore::FindTestUnit(const AdUnitInfo& unit, AdDeviceType deviceType) const {
    const AdUnitInfo* test = m_testUnits.GetAdUnitInfo(deviceType, TestRoleOf(unit.adType));
    if (test)
        LogChoice("[TestMode] We are replacing current ad unit " + unit.infoId + " (" + unit.adUnitId +
                  ") with " + test->infoId + " (" + test->adUnitId + ")");
    return test;
}

const AdUnitInfo* AdUnitIDStore::GetAdUnitInfoByAdUnitId(std::string_view adUnitId) const {
    if (adUnitId.empty()) return nullptr;
    const AdUnitInfo* unit = m_units.GetAdUnitInfoByAdUnitId(adUnitId);
    return unit ? unit : m_testUnits.GetAdUnitInfoByAdUnitId(adUnitId);
}

std::string AdUnitIDStore::GetAdUnitId(std::string_view infoId) const {
    const AdUnitInfo* unit = GetAdUnitInfo(infoId);
    return unit ? unit->adUnitId : "";
}

std::string AdUnitIDStore::GetStringTypeOfAdUnit(std::string_view adUnitId) const {
    if (const AdUnitInfo* unit = GetAdUnitInfoByAdUnitId(adUnitId)) return EnumText(unit->adType);
    Log("Cannot found AdUnitInfo of ad unit id: " + std::string(adUnitId));
    return "";
}

std::vector<AdUnitInfo> AdUnitIDStore::GetAllAdInfo(AdDeviceType deviceType) const {
    const auto& units = (m_testMode ? m_testUnits : m_units).GetAllAdUnitInfo();
    bool showsPhoneBanners = deviceType == AdDeviceType::TABLET && !m_hasBannerSpace;
    std::vector<AdUnitInfo> all;
    auto take = [&](AdDeviceType device, bool banners, bool others) {
        std::ranges::copy_if(units, std::back_inserter(all), [&](const AdUnitInfo& unit) {
            return unit.deviceType == device && !unit.adUnitId.empty() &&
                   (unit.adType == AdType::BANNER ? banners : others);
        });
    };
    take(deviceType, !showsPhoneBanners, true);
    if (showsPhoneBanners) take(AdDeviceType::MOBILE, true, false);
    return all;
}

std::vector<std::string> AdUnitIDStore::GetAllAdUnitIds(AdType adTypeFilter) const {
    std::vector<std::string> ids;
    for (const AdUnitInfo& unit : GetAllAdInfo(m_device))
        if (adTypeFilter == AdType::UNKOWN || unit.adType == adTypeFilter) ids.push_back(unit.adUnitId);
    return ids;
}

// ---- Test mode ----

void AdUnitIDStore::SetTestMode(bool on) {
    if (std::exchange(m_testMode, on) == on) return;
    LogChoice("Test Mode Value Has Changed: " + ToText(on));
    m_testUnits = on ? AdUnitIDStoreStack(TestAdConfig::IDs()) : AdUnitIDStoreStack();
}

void AdUnitIDStore::SetCustomTestModeIdList(const std::vector<AdUnitInfo>& units) {
    SetTestMode(true);
    LogChoice("Setting custom test mode id list.");
    m_testUnits = AdUnitIDStoreStack(units);
}

void AdUnitIDStore::RestoreTestModeIdList() {
    if (!m_testMode) return SetTestMode(true);
    LogChoice("Restoring actual test mode id list.");
    m_testUnits = AdUnitIDStoreStack(TestAdConfig::IDs());
}
