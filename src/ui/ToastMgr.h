#pragma once
#include <string>

#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "engine/motion/Animator.h"
#include "engine/templates/Template.h"
#include "engine/ui/UiLabel.h"
#include "engine/ui/UiSprite.h"

/// One short message that floats up and goes by itself.
class PoolItem : public Component {
public:
    void Toast(std::string_view text);
    float Height() const { return m_back->Size().y; }
    /// Called at the end of the item's animation.
    void onAnimationComplete();
    Event<Ref<PoolItem>> CompleteEvent;

    static void Describe(Fields<PoolItem>& fields);

private:
    Ref<UiLabel> text;
    Ref<UiSprite> m_back;  // as wide as the text needs
    float textMaxWidth = 800;
    Ref<Animator> m_animator;
};

/// Shows toasts over every scene: the first one lives as long as the game. It also knows whether the
/// interface keeps clear of the screen's notch.
class ToastMgr : public Component {
public:
    static constexpr const char* NotchedStr = "USER_SETTINGS_NOTCH";

    /// None, with a line in the log, when no scene has brought one.
    static Ref<ToastMgr> Instance();
    static void Toast(std::string_view text);
    static void ToastDebug(std::string_view text);  // developers only
    /// A dialog opens: what hangs where its title comes moves to the pile that leaves titles alone.
    static void KeepClearOfDialog();

    void SetNotchUI(bool enabled);
    bool IsNotchUIEnabled() const { return m_notched; }
    Event<> DimensionsChanged;  // also when the screen was turned, or the window changed
    /// The next scene has another camera.
    void ResetCamera() { OnResetCamera(); }
    Event<> OnResetCamera;

    void Awake() override;
    static void Describe(Fields<ToastMgr>& fields);

private:
    Routine WatchScreen();
    Ref<PoolItem> MakeItem();  // none, logged, when the template is missing
    void Hang(const Ref<PoolItem>& item, bool isRising);
    /// Behind those of a pile that are still seen.
    static float FreePlace(const Ref<Node>& pile, bool isRising);
    void Release(Ref<PoolItem> item);

    Ptr<Template> m_itemTemplate;
    Ref<Node> Container, m_overDialogs;  // the pile at the upper edge, and the one that leaves titles alone
    int m_initSize = 5;                  // made in advance
    bool m_notched = false;
    List<Ref<PoolItem>> m_idle;
};
