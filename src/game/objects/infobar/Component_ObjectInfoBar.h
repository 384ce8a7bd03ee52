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

/// One of the info bar's layouts, as wide as its contents.
class Component_FunctionalBar : public Component {
public:
    void ShowFor(const Ref<DrawnObject>& object);
    /// For a kind of which there is none on the board.
    void ShowForDefinition(const MatchObjectDefinition& kind);
    void ObjectDeselected();
    /// Makes it as wide as its contents.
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
    Vector2 m_words;          // the least and most room for the words
    float m_toolsBeside = 0;  // distance from the words to the tools; 0 puts them below
    Ref<DrawnObject> selectedObject;
};

/// Shows what the selected object is, and what can be done with it. At the lower edge of the screen, or above
/// an object that it would cover there. The player chooses how much it says, or hides it.
class Component_ObjectInfoBar : public Singleton<Component_ObjectInfoBar>, public IFollowsLanguage {
public:
    struct Statics {
        ObjectBarStatus Status = ObjectBarStatus::Full;
        float AnimationSpeed = 1;  // of the sign for long presses
        size_t AnimatorCnt = 0;    // signs shown so far
    };
    static Statics& S() { return Static<Statics>(); }

    // Without a bar in the scene, these do nothing.
    static void ShowFor(Ref<DrawnObject> selectedObject);
    static void ClearInfo();
    /// Call it when the object leaves the board.
    static void ClearInfoOf(const Ref<DrawnObject>& object);
    /// Players who sell one thing after another aren't asked about the next one.
    static void ExpectNextSale();
    /// Whether "Sell" has only just moved there, so that the press may have been meant for something else.
    static bool IsSaleInDoubt(const Node& button);
    /// Makes room for a tip, a film's bar, or a thing that is being dragged there.
    static void MakeRoomForOthers();

    void Awake() override;
    void OnDestroy() override;
    void Update() override;
    void LateUpdate() override;
    void ShowLanguage() override { Refresh(); }
    /// Call it when a level begins.
    void ShowAsBefore();
    /// Shown until something is selected or let go.
    void ShowForDefinition(const MatchObjectDefinition& kind);
    /// Call it when what can be done with the object has changed.
    void Refresh();
    /// The object that it is about; none once that has left the board.
    const Ref<DrawnObject>& ShownObject() const { return m_activeInfoObject; }
    /// Offers the choice of layouts.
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

    std::vector<Ref<Component_FunctionalBar>> m_bars;  // `PreferBarId` is the index of the chosen one
    Ref<Node> m_nothing;                               // shown instead while nothing is selected
    Ref<Node> SwitchBarContainer;
    Ref<Node> ShowHideButton_RightArrow;       // shown while the bar is hidden
    std::vector<Ptr<Template>> IndicatorAnim;  // shown in turn over what is pressed for long
    Ref<DrawnObject> m_activeInfoObject;
    Vector3 m_sight;           // where that object was on the screen, in the last frame
    float m_height = 0;        // above the lower edge
    double m_nextSaleBy = 0;   // on the frame's clock
    bool m_isFilled = false;   // shows an object or a kind
    bool m_isCleared = false;  // nothing is selected any more, but the strip doesn't show that yet
    bool m_isChanged = false;  // must show something else
    bool m_hasMoved = false;   // the object has moved since the bar was placed
    bool m_wasPressCancelled = false;
};
