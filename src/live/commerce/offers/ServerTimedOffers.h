#pragma once
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "engine/core/Component.h"

class ModalDialogDefinition;
class UiGrid;
class UiLabel;
class UiSprite;
class UiPicture;

/// Opens a timed bundle, and shows the time left.
class Component_NGUI_ServerTimedOffer : public Component {
public:
    void SetOffer(const ServerTimedBundleMgr::Bundle& offer);
    void Update() override;
    void OnButtonClicked();
    static void Describe(Fields<Component_NGUI_ServerTimedOffer>& fields);

private:
    void ShowPicture();

    Ref<UiLabel> CountdownLabel;
    Ref<UiSprite> Sprite;
    Ref<UiPicture> Texture;  // replaces it with a picture from the web
    ServerTimedBundleMgr::Bundle m_offer;
};

/// In the camp, the buttons of all timed bundles that are now available.
class Componet_ServerTimedBundleMgr : public Component {
public:
    /// Asks the server for offers.
    void Init();
    /// In the camp, one that the player hasn't seen yet, if any.
    static Shared<ModalDialogDefinition> Due();
    static void Describe(Fields<Componet_ServerTimedBundleMgr>& fields);

private:
    Task<> Watch();
    void OnServerBundleChanged();

    Ref<UiGrid> Grid;
    List<ServerTimedBundleMgr::Bundle> m_shown;
    bool m_isWatching = false;
};
