#pragma once
#include "engine/ui/UiLabel.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class DrawnObject;
class FocalObjectView;

/// What an object will leave when its time is up, and a film that turns it into something else at once.
class ShowDieLootDefinition : public ModalDialogDefinition {
public:
    static constexpr const char* k_popup = "ModalDialogCNnewyearSurpriseB_3";
    explicit ShowDieLootDefinition(Ref<DrawnObject> object)
        : ModalDialogDefinition(k_popup), Object_(object) {}
    const Ref<DrawnObject> Object_;
};

class Component_NGUI_Convert2DieLoot : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void InitFromDefinition(Shared<ModalDialogDefinition> definition) override;
    void OnWatchVideo();
    /// Makes all panels show their time, or hide it.
    void OnChangeTimeDisplayMode();
    static void Describe(Fields<Component_NGUI_Convert2DieLoot>& fields);
    /// Changes the death loot to another member of the object's chain.
    static void ConvertRandom(Ref<DrawnObject> object);

private:
    void ShowDisplayMode();

    Ref<FocalObjectView> MainIcon, ConvertIcon;
    Ref<UiLabel> MainObjName, ConvertObjName;
    Ref<Node> Offer;                      // the offer of a film
    Ref<Node> ShowIconOnly, ShowTimeAll;  // marks what panels show now
    Ref<DrawnObject> _drawnObject;
};

/// The panel over an object that shows its time, and opens the popup.
struct DieLootPanel {
    static bool Toggle(Ref<DrawnObject> object);
};

/// On that panel: shows what the object will leave. The player may choose to see only that.
class Component_NGUI_ShowDieLoot : public Component {
public:
    void Start() override;
    void OnDestroy() override;
    void OnChanged(bool onlyIcon);
    void ShowItem(const std::string& prefabName);
    static void Describe(Fields<Component_NGUI_ShowDieLoot>& fields);

private:
    Ref<FocalObjectView> Icon;
    std::vector<Vector2> IconPos;  // its place when alone, and beside the time
    Ref<Node> ProgressBar;
    std::string m_shown;
};
