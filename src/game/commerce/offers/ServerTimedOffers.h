#pragma once
#include "commerce/offers/ServerTimedBundleMgr.h"
#include "engine/core/Component.h"

class ModalDialogDefinition;
class UiGrid;
class UiLabel;
class UiSprite;
class UiPicture;

/// Leads to a timed bundle, and counts its time down.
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
    Ref<UiPicture> Texture;  // from the web, instead
    ServerTimedBundleMgr::Bundle m_offer;
};

/// The buttons of all timed bundles that can be had now, in the camp.
class Componet_ServerTimedBundleMgr : public Component {
public:
    /// The camp stands: asks the server what there is.
    void Init();
    /// One that the player hasn't seen yet, in the camp; else none.
    static Shared<ModalDialogDefinition> Due();
    static void Describe(Fields<Componet_ServerTimedBundleMgr>& fields);

private:
    Task<> Watch();
    void OnServerBundleChanged();

    Ref<UiGrid> Grid;
    List<ServerTimedBundleMgr::Bundle> m_shown;
    bool m_isWatching = false;
};
