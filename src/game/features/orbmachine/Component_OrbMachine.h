#pragma once
#include "engine/core/List.h"
#include "popups/Component_NGUI_ModalDialog_ThreeButton.h"

class Component_LootDetailItem;
class UiButton;
class UiGrid;
class UiLabel;
class UiToggle;

/// The machine's screen: how it works, making bubbles, and those in it. Until it is unlocked, its price.
class Component_OrbMachine : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    static void Describe(Fields<Component_OrbMachine>& fields);

private:
    void ShowPage(int page);
    void OnUnlocked(bool isUnlocked);
    void Unlock();
    Task<> AskToUnlock();
    void StartMaking();
    void StopMaking();
    void OpenMagicPool();
    void Sort() { SortBundles().Forget(); }
    Task<> SortBundles();

    List<Ref<Node>> m_pages;
    List<Ref<UiToggle>> m_tabs;  // of all pages but the first
    Ref<Node> m_whenUnlocked;
    Ref<UiButton> m_start, m_stop;
    Ref<UiLabel> m_price;
};

/// The bubbles in the machine. Tapping one takes it out.
class Component_NGUI_OrbMachineMergePanel : public Component {
public:
    void Start() override;
    void Update() override;
    static void Describe(Fields<Component_NGUI_OrbMachineMergePanel>& fields);

private:
    void MergeAll();
    Task<> Merge();

    Ref<UiGrid> Grid;
    Ref<UiButton> MergeBtn;
    Ref<Node> Nothing;  // shown instead of bubbles
    bool m_isDue = true;
};

/// One of a kind, or its whole family: asks before many things become bubbles, or many
/// bubbles go into the machine.
class Component_MakeOrbWithChain : public Component_NGUI_ModalDialog_ThreeButton {
public:
    void Start() override;
    static void Describe(Fields<Component_MakeOrbWithChain>& fields);

private:
    int CountOf(bool onlySame) const;
    void Refresh();

    Ref<UiLabel> Body;
    Ref<UiToggle> SameMode, ChainMode;
    bool IsAdd2MachineMode = false;
};

/// On a part of the HUD that is only there while taps make bubbles, and ends that.
class Component_NGUI_StopMakeOrbBtn : public Component {
public:
    void Awake() override;
    static void Describe(Fields<Component_NGUI_StopMakeOrbBtn>& fields);

private:
    void Stop();
};

/// On the HUD's button for the machine: shown in the camp, once the player has its boat.
class Component_HUD_OrbMachineBtn : public Component {
public:
    void Awake() override;
};
