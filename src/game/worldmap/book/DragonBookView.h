#pragma once
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"
#include "worldmap/book/DragonBook.h"

class DragonBookController;
class ShopTicket;
class UiGrid;
class UiLabel;
class UiSprite;
class UiToggle;

/// A breed's tab at the top of the book.
class DragonBookTabView : public Component {
public:
    void ShowBreed(const DragonBookTab& tab, bool isActive);
    void OnTap(bool isOn);
    const std::string& BreedId() const { return id; }
    static void Describe(Fields<DragonBookTabView>& fields);

private:
    std::string id;
    Ref<UiToggle> toggle;
    Ref<UiSprite> background, icon;
    Ref<UiLabel> dpAmount, itemCount;
    Ref<Node> newBadge, eventBadge, mergeIndicator;
};

/// An entry in the album: a dragon or egg that the player has.
class DragonBookItemView : public Component {
public:
    void Awake() override;
    void ShowItem(const DragonBookItem& item, RarityID breedRarity);
    /// The shine on a precious one's card; none for others.
    Ref<Node> GetRarityFrameObject() const;
    void OnInfo();
    void OnMerge();
    void OnRename();
    static void Describe(Fields<DragonBookItemView>& fields);

private:
    uint64_t id = 0;
    Ref<UiSprite> frame, icon;
    Ref<UiLabel> nameLabel, levelLabel, dragonPowerLabel, mergeButtonLabel;
    Ref<Node> mergeButton, renameContainer, dragonPowerContainer, FarmingBtn, frameShine;
    RarityID m_rarity{};
    Vector2 m_iconSize, m_nameSize;  // as in the template
};

/// The dragon book: a tab for each breed, whose page shows what the player has of it. It exists as long as
/// the scene, and is switched off while closed.
class DragonBookView : public Component_NGUI_ModalDialog_ThreeButton {
public:
    struct Statics {
        bool ShowMerge3Btn = false;  // also offers merges of three to players who prefer five
        std::string NextTabName;     // the breed on which the book opens next
    };
    static Statics& S() { return Static<Statics>(); }

    void Awake() override;
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;
    void OnClose();
    void OnSwitchMerge3Btn(bool isOn);
    /// Shows all breeds at a glance.
    void ShowTabIndexPanel();

    /// Makes an open book update in the next frame.
    void SetStale() { m_isStale = true; }
    DragonBookController& Controller() const { return *m_controller; }
    void ShowTabs(const DragonBook& book, std::string_view activeBreed);
    /// `tab` is none if the player never had a dragon.
    void ShowPage(Ptr<const DragonBookTab> tab, bool isOther);
    void SetStats(int dragonPower, int discoveredKinds);
    /// Scrolls so that the tab isn't cut off at the edge.
    void MoveTabToScrollCenter(const std::string& breedId, bool glides);

    static void Describe(Fields<DragonBookView>& fields);

private:
    bool IsDiscovered(const std::string& breedId);
    bool IsMergeable(const std::string& breedId);
    void SwitchToNextTab(const std::string& breedId);
    void UpdateGyroTextures(const DragonBookItemView& photo);
    void ShowGoods(Ptr<const DragonBookTab> tab);
    void UpdateGoods();

    Shared<DragonBookController> m_controller;
    bool m_isStale = false;
    Ref<UiGrid> tabsGrid, itemsGrid;
    List<Ref<ShopTicket>> ShopItemList;
    Ref<UiLabel> breedName, breedText, discoveriesLabel, dragonPowerLabel;
    Ref<UiSprite> breedPicture;
    Ref<Node> Merge3Switch;
    Ref<UiToggle> Merge3Toggle;
};
