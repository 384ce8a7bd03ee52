#pragma once
#include "engine/core/Enum.h"
#include "engine/core/List.h"
#include "engine/core/Ptr.h"
#include "engine/core/Static.h"
#include "foundation/Singleton.h"

class Component_NGUI_UITransition;
class DrawnObject;
class MatchObjectDefinition;
class ScrollItem_ItemDiscovered;
class UiGrid;
class UiLabel;
class UiScrollView;

/// Something new was discovered, or the player wants to know what a thing merges into.
ENUM(DiscoveryMenuTypeID, Discovery, ChainInfo)

/// A row of cards showing what merges into what. New things are face down until the player taps them.
class Menu_ItemsDiscovered : public Singleton<Menu_ItemsDiscovered> {
public:
    struct Statics {
        List<Ptr<MatchObjectDefinition>> NewDiscoveryList;  // discovered, but not looked at yet
    };
    static Statics& S() { return Static<Statics>(); }

    /// For an object made on the board. The first of its kind is a discovery.
    static void TryItemDiscovered(Ref<DrawnObject> object);
    /// The same for a reward that isn't on the board yet. Returns whether it was new.
    static bool TryItemDiscovered(Ptr<MatchObjectDefinition> kind);
    static void AddToNewDiscoveryList(Ptr<MatchObjectDefinition> kind);
    /// Call it when the player has looked at it.
    static void MarkDiscovered(Ptr<MatchObjectDefinition> kind);
    static void Register();

    /// Opens this kind's chain, with its card as close to the middle as possible.
    void ShowFor(Ptr<MatchObjectDefinition> kind, DiscoveryMenuTypeID type);
    void CloseAndClear();

    void Update() override;
    static void Describe(Fields<Menu_ItemsDiscovered>& fields);

private:
    void AddAllItems(const MatchObjectDefinition& kind);

    Ref<Component_NGUI_UITransition> m_transitioner;
    Ref<UiLabel> m_header, m_labelChain;
    Ref<UiGrid> m_grid;
    Ref<UiScrollView> m_scrollView;
    List<Ref<ScrollItem_ItemDiscovered>> GridChildren;
    bool m_needsLayoutRefresh = false;
    int m_itemToFocusOnDuringRefresh = -1;  // once the cards are in place
};
