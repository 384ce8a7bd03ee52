#pragma once
#include "events/features/SteamPunkData.h"
#include "events/features/UI_FeatureController.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"
#include "text/IFollowsLanguage.h"

class UiLabel;

/// Shows how many of a steam event's chargers are working.
class UIFeatureSteamPunk : public ILevelFeature, public IFollowsLanguage {
public:
    static constexpr const char* k_name = "SteamPunk";

    const std::optional<SteamPunkData::Config>& GetConfig() const { return m_config; }

    void Init(const ZoEventCustomData& event, const LevelData& level) override;
    void Start() override;
    void ShowOverview();
    void ShowLanguage() override { ShowChargers(m_chargers); }
    static void Describe(Fields<UIFeatureSteamPunk>& fields);

private:
    void ShowChargers(int count);

    std::optional<SteamPunkData::Config> m_config;
    int m_chargers = 0;  // number of working ones
    Ref<UiLabel> m_activationInfo, m_count;
};

/// Shows what the chargers have given so far.
class Component_NGUI_SteamPunk : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    static void Describe(Fields<Component_NGUI_SteamPunk>& fields);

private:
    Ref<UiLabel> m_steam, m_orbs, m_eggStorage, m_chargers;
};
