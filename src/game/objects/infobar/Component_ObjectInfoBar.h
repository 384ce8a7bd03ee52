#pragma once
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Ptr.h"
#include "foundation/Singleton.h"
#include "objects/merge/RarityName.h"
#include "text/IFollowsLanguage.h"

class Component_NGUI_UITransition;
class DrawnObject;
class FocalObjectView;
class InfoBarButton;
class MatchObjectDefinition;
class ObjectInfoBar_SellBtn;
class Template;
class UiButton;
class UiLabel;
class UiLine;
class UiWidget;

ENUM(ObjectBarStatus, Hidden, Full, Function, Third)

/// One of the looks of the info bar: as wide as what it shows.
class Component_FunctionalBar : public Component {
public:
    void ShowFor(const Ref<DrawnObject>& object);
    /// A kind of which none stands on the board.
    void ShowForDefinition(const MatchObjectDefinition& kind);
    void ObjectDeselected();
    /// Makes it as wide as what it shows.
    void Fit();
    void Update() override;
    static void Describe(Fields<Component_FunctionalBar>& fields);

private:
    void ShowTexts(const MatchObjectDefinition& kind, const std::string& words);
    void ShowAction(const Ref<DrawnObject>& object);
    void FitWords();
    void TryTriggerObjectAction();

    Ref<FocalObjectView> m_picture;
    Ref<UiLabel> Label_Info, Label_Info_short, Label_Level;
    RarityName m_name;
    Ref<UiButton> m_action;
    Ref<UiLabel> m_actionLabel;
    Ref<UiLine> BarGrid;    // the tools
    Ref<UiWidget> m_strip;  // follows their width
    Ref<Node> m_tab;        // at its end
    float m_narrowest = 0, m_narrowestNow = 0, m_margin = 40;
    Vector2 m_words;          // the least and the most room that they get
    float m_toolsBeside = 0;  // how far behind the words the tools stand; 0 is below them
    Ref<DrawnObject> selectedObject;
};

/// Tells what the selected object is, and what can be done with it. It lies at the lower edge, or above an
/// object that it would cover there. The player chooses how much it says, or hides it.
class Component_ObjectInfoBar : public Singleton<Component_ObjectInfoBar>, public IFollowsLanguage {
public:
    struct Statics {
        ObjectBarStatus Status = ObjectBarStatus::Full;
        float AnimationSpeed = 1;  // of the sign over what is pressed for long
        size_t AnimatorCnt = 0;    // signs shown
    };
    static Statics& S() { return Static<Statics>(); }

    // Without a bar in the scene these do nothing.
    static void ShowFor(Ref<DrawnObject> selectedObject);
    static void ClearInfo();
    /// The object leaves the board.
    static void ClearInfoOf(const Ref<DrawnObject>& object);
    /// Who sells one thing after another isn't asked about the next one.
    static void ExpectNextSale();
    /// "Sell" has just come to where it is: the press may have been meant for what lies below.
    static bool IsSaleInDoubt(const Node& button);
    /// A tip, or a film's bar, may lie where it lies, and what is dragged can be put there.
    static void MakeRoomForOthers();

    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    void LateUpdate() override;
    void ShowLanguage() override { Refresh(); }
    /// A level begins.
    void ShowAsBefore();
    /// Until something is selected or let go.
    void ShowForDefinition(const MatchObjectDefinition& kind);
    /// What can be done with the object has changed.
    void Refresh();
    /// What it tells about; none when that isn't on the board any more.
    const Ref<DrawnObject>& ShownObject() const { return m_activeInfoObject; }
    /// Offers the looks.
    void SwitchBetweenShortOrLongBar();
    static void Describe(Fields<Component_ObjectInfoBar>& fields);

private:
    void KeepClearOfObject();
    void LieAt(float height);
    void ShowStrip(const Ref<Node>& strip, bool on) const;
    void UpdateVisibility(ObjectBarStatus status, bool playOpenCloseSound);
    void ShowHideButtonPressed();
    void Choose(uint16_t barId, ObjectBarStatus status);
    void SwitchToShortBar() { Choose(1, ObjectBarStatus::Function); }
    void SwitchToLongBar() { Choose(0, ObjectBarStatus::Full); }
    void SwitchToThirdBar() { Choose(2, ObjectBarStatus::Third); }
    void ShowLongPress();

    std::vector<Ref<Component_FunctionalBar>> m_bars;  // by the player's preference
    Ref<Node> m_nothing;                               // in their place while nothing is selected
    Ref<Node> SwitchBarContainer;
    Ref<Node> ShowHideButton_RightArrow;       // there while the bar is hidden
    std::vector<Ptr<Template>> IndicatorAnim;  // over what is pressed for long, by turns
    Ref<DrawnObject> m_activeInfoObject;
    Vector3 m_sight;           // of that object, in the last frame
    float m_height = 0;        // over the lower edge
    double m_nextSaleBy = 0;   // on the frame's clock
    bool m_isFilled = false;   // with an object, or a kind
    bool m_isCleared = false;  // nothing is selected, and the strip doesn't show it yet
    bool m_isChanged = false;  // shows something else
    bool m_hasMoved = false;   // lies where the object needed it before it moved
    bool m_wasPressCancelled = false;
};
