#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "engine/motion/Animator.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"

/// One short message that floats up and goes by itself.
class PoolItem : public Component {
public:
    /// In lines no wider than the room.
    void Toast(std::string_view text, float room);
    /// Before its time is over.
    void Leave();
    float Height() const { return m_back->Size().y; }
    bool Says(std::string_view message) const { return text->Text() == message; }
    /// There was time enough to read it.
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

/// Shows toasts over every scene: the first one lives as long as the game. It also knows whether the
/// interface keeps clear of the screen's notch.
class ToastMgr : public Component {
public:
    static constexpr const char* NotchedStr = "USER_SETTINGS_NOTCH";

    /// None, with a line in the log, when no scene has brought one.
    static Ref<ToastMgr> Instance();
    static void Toast(std::string_view text);
    /// What they speak of is no longer on the screen.
    static void Dismiss();
    static void ToastDebug(std::string_view text);  // developers only
    /// Of a panel that wide at the right edge.
    static void StayLeftOf(float panel);
    /// Of what the scene shows that far down from the first toast's place. The game's banner counts by
    /// itself.
    static void StayBelow(float header);

    void SetNotchUI(bool enabled);
    bool IsNotchUIEnabled() const { return m_notched; }
    Event<> DimensionsChanged;  // also when the screen was turned, or the window changed
    /// The next scene has another camera.
    void ResetCamera() { OnResetCamera(); }
    Event<> OnResetCamera;

    void Awake() override;
    static void Describe(Fields<ToastMgr>& fields);

private:
    Task<> WatchScreen();
    Ref<PoolItem> MakeItem();  // none, logged, when the template is missing
    /// For a new one, which takes the place of those that were read, or say the same.
    void MakeRoomFor(std::string_view text);
    /// Below those that are still seen.
    float FreePlace() const;
    void Release(Ref<PoolItem> item);

    Ptr<Template> m_itemTemplate;
    Ref<Node> Container;  // between the tags and the titles of dialogs
    int m_initSize = 5;   // made in advance
    bool m_notched = false;
    float m_panel = 0;  // the width of the one at the right edge
    List<Ref<PoolItem>> m_idle;
};
