#pragma once
#include <string_view>
#include <vector>

#include "ads/AdUnitInfo.h"

/// Ad units in the order in which they were added. The result of a lookup stays valid until the stack
/// changes. Given; nothing in the game uses it.
class AdUnitIDStoreStack {
public:
    AdUnitIDStoreStack() = default;
    explicit AdUnitIDStoreStack(const std::vector<AdUnitInfo>& units) {
        for (const AdUnitInfo& unit : units) Add(unit);
    }
    /// Throws if the device type already has one for that purpose.
    void Add(const AdUnitInfo& unit);
    void Clear() { m_units.clear(); }
    bool IsEmpty() const { return m_units.empty(); }
    bool Exists(AdDeviceType deviceType, std::string_view infoId) const {
        return GetAdUnitInfo(deviceType, infoId);
    }
    const AdUnitInfo* GetAdUnitInfo(AdDeviceType deviceType, std::string_view infoId) const;
    const AdUnitInfo* GetAdUnitInfoByAdUnitId(std::string_view adUnitId) const;
    const std::vector<AdUnitInfo>& GetAllAdUnitInfo() const { return m_units; }

private:
    std::vector<AdUnitInfo> m_units;
};

/// Units without a real network, for test mode.
struct TestAdConfig {
    static constexpr const char *BANNER = "TEST_BANNER", *INTERSTITIAL = "TEST_INTERSTITIAL",
                                *REWARDED_VID = "TEST_REWARDED_VID";
    static std::vector<AdUnitInfo> IDs();
};

/// Chooses the ad unit for this device: tablets have their own, but small ones use the phones' banners.
class AdUnitIDStore {
public:
    struct Display {
        int width, height;  // pixels
        float dpi;
        static Display Current();
    };
    AdUnitIDStore(const std::vector<AdUnitInfo>& units, bool testMode, Display display = Display::Current());

    bool IsTablet() const { return m_device == AdDeviceType::TABLET; }
    /// None if it doesn't exist, or has no id. In test mode, a test unit of the same type; `isFound` says
    /// whether there is a real one.
    const AdUnitInfo* GetAdUnitInfo(std::string_view infoId, bool* isFound = nullptr) const;
    const AdUnitInfo* GetAdUnitInfoByAdUnitId(std::string_view adUnitId) const;
    std::string GetAdUnitId(std::string_view infoId) const;  // empty for none
    /// "BANNER"; empty if unknown.
    std::string GetStringTypeOfAdUnit(std::string_view adUnitId) const;
    std::vector<AdUnitInfo> GetAllAdInfo(AdDeviceType deviceType) const;
    /// For this device; `UNKOWN` means all types.
    std::vector<std::string> GetAllAdUnitIds(AdType adTypeFilter) const;

    void SetTestMode(bool on);
    bool GetTestMode() const { return m_testMode; }
    void SetCustomTestModeIdList(const std::vector<AdUnitInfo>& units);
    void RestoreTestModeIdList();

private:
    const AdUnitInfo* FindTestUnit(const AdUnitInfo& unit, AdDeviceType deviceType) const;
    void SetScreenHasEnoughSpaceToShowBanner(bool hasSpace);

    AdUnitIDStoreStack m_units, m_testUnits;
    bool m_testMode = false, m_hasBannerSpace = true;
    AdDeviceType m_device = AdDeviceType::MOBILE;
};
