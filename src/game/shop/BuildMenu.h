#pragma once
#include "shop/ShopPage.h"
#include "shop/ShopTicket.h"

/// What dragons build for the player: a row of the table "DataCatalogBuild".
struct BuildMenu_ItemDefinition : ShopRow {
    int BuildTime_Hours = 0, BuildTime_Mins = 0, BuildTime_Seconds = 0;
    ObjectName BuildSitePrefabName;
    bool ShowInHomeMenu = false, ShowInLevelMenu = false;
    int SpeedUpCost = 0;  // gems

    static void Init_LoadDefinitions();
    float BuildSeconds() const {
        return float(BuildTime_Hours) * 3600 + float(BuildTime_Mins) * 60 + float(BuildTime_Seconds);
    }
    static void Describe(Fields<BuildMenu_ItemDefinition>& fields);
};

class Component_NGUI_BuildMenu : public ShopPage {
public:
    static void Register();

protected:
    std::vector<Ptr<const ShopRow>> Rows() const override;
};

/// Buying one creates a building site; the dragons do the rest.
class Component_NGUI_BuildMenu_Scroll_Item : public ShopTicket {
public:
    void UpdateInfo() override;
    static void Describe(Fields<Component_NGUI_BuildMenu_Scroll_Item>& fields);

protected:
    const char* StoreType() const override { return ShopTab::StoreType(ShopButtonID::BuildingShop); }
    Ref<DrawnObject> Deliver() override;
    std::string TextForBought() const override;
    const char* CheerForUnlocked() const override { return "SFX_LevelComplete_2"; }

private:
    const BuildMenu_ItemDefinition& Item() const {
        return static_cast<const BuildMenu_ItemDefinition&>(*Row());
    }
    Ref<UiLabel> m_buildTime;
};
