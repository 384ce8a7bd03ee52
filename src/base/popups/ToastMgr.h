#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/motion/Animator.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"

/// One short message that floats up and disappears by itself.
class PoolItem : public Component {
public:
    /// Breaks lines to fit the given width.
    void Toast(std::string_view text, float room);
    /// Leaves before its time is over.
    void Leave();
    float Height() const { return m_back->Size().y; }
    bool Says(std::string_view message) const { return text->Text() == message; }
    /// Whether there was enough time to read it.
    bool IsOld() const;
    /// Called at the end of the item's animation.
    void onAnimationComplete();
    Event<Ref<PoolItem>> CompleteEvent;

    static void Describe(Fields<PoolItem>& fields);

private:
    Ref<UiLabel> text;
    Ref<UiSprite> m_back;  // as wide as the text needs
    float textMaxWidth = 800;
    Ref<Animator> m_animator;
    double m_shownAt = 0;  // on the frame's clock
};

/// Shows toasts over every scene; the first one lives as long as the game. It also knows whether the
/// interface avoids the screen's notch.
class ToastMgr : public Component {
public:
    static constexpr const char* NotchedStr = "USER_SETTINGS_NOTCH";

    /// None, with a line in the log, if no scene has created one.
    static Ref<ToastMgr> Instance();
    static void Toast(std::string_view text);
    /// For toasts about things that are no longer on the screen.
    static void Dismiss();
    static void ToastDebug(std::string_view text);  // developers only
    /// Keeps toasts left of a panel at the right edge, given its width.
    static void StayLeftOf(float panel);
    /// Keeps toasts below a header of the scene, measured down from the first toast's place. The game's
    /// banner is included automatically.
    static void StayBelow(float header);

    void SetNotchUI(bool enabled);
    bool IsNotchUIEnabled() const { return m_notched; }
    Event<> DimensionsChanged;  // also raised when the screen is turned or the window changes
    /// The next scene has another camera.
    void ResetCamera() { OnResetCamera(); }
    Event<> OnResetCamera;

    void Awake() override;
    static void Describe(Fields<ToastMgr>& fields);

private:
    Task<> WatchScreen();
    Ref<PoolItem> MakeItem();  // none, with a line in the log, if the template is missing
    /// Makes room for a new toast, which replaces those that were read or say the same.
    void MakeRoomFor(std::string_view text);
    /// Returns how far down a new toast goes, below those that are still shown.
    float FreePlace() const;
    void Release(Ref<PoolItem> item);

    Ptr<Template> m_itemTemplate;
    Ref<Node> Container;  // between the tags and the titles of dialogs
    int m_initSize = 5;   // created in advance
    bool m_notched = false;
    float m_panel = 0;  // width of the panel at the right edge
    List<Ref<PoolItem>> m_idle;
};
