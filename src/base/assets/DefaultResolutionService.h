#pragma once
#include "assets/IBundleMgr.h"
#include "assets/IResolutionService.h"
#include "core/services/AbstractService.h"
#include "engine/core/Event.h"
#include "engine/core/Map.h"
#include "engine/core/Task.h"

class DefaultResolutionService : public AbstractService, public IResolutionService {
public:
    explicit DefaultResolutionService(IBundleMgr& bundles) : m_bundles(bundles) {}
    void Awake() override;
    void Start() override;

    void DeterminedResolution() override;
    void SetResolutionState(ResolutionEnum resolution, ResolutionStatue statue) override;
    void SetCurrentLoadedResolution(ResolutionEnum resolution) override;
    bool ChangeResolution(ResolutionEnum resolution) override;
    bool IsResolutionLoadedOrStartLoading(ResolutionEnum resolution) override {
        return GetResolutionPackage(resolution).Statue != ResolutionStatue::Unload;
    }
    std::string GetPackName(ResolutionEnum resolution) override {
        return GetResolutionPackage(resolution).PackName;
    }
    ResolutionEnum QueryCurrentResolution() const override {
        return m_waiting == ResolutionEnum::Unset ? m_current : m_waiting;
    }
    ResolutionEnum GetResolutionEnumFromPackName(const std::string& packName) const override;
    ResolutionPackage& GetResolutionPackage(ResolutionEnum resolution) override {
        return m_packages.At(resolution);
    }
    void AddListener(const Callback<void(ResolutionEnum)>& listener) override { m_change.Add(listener); }

private:
    void OnBundleStateChange(std::string name, BundleLoadState state);
    Task<> Confirm(ResolutionEnum resolution);

    IBundleMgr& m_bundles;
    Map<ResolutionEnum, ResolutionPackage> m_packages;
    ResolutionEnum m_userSetting = ResolutionEnum::Unset;
    ResolutionEnum m_current = ResolutionEnum::Unset, m_waiting = ResolutionEnum::Unset;
    Event<ResolutionEnum> m_change;
};
