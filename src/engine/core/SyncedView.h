#pragma once
#include "engine/core/Observable.h"
#include "engine/core/Shared.h"

/// Is told what happens to the views of a list. Moves aren't reported.
template <class T, class V>
struct IViewFilter {
    virtual ~IViewFilter() = default;
    virtual void OnAdd(const T& /*item*/, const V& /*view*/) {}
    virtual void OnRemove(const T& /*item*/, const V& /*view*/) {}
    /// The view is kept, for the new item.
    virtual void OnReplace(const T& /*item*/, const V& /*view*/) {}
    /// All views were removed; the filter must take them back.
    virtual void OnReset(const List<V>& /*views*/) {}
};

/// Keeps a view for each item of an observable list, in the same order, for as long as it is held itself:
///
///     Callback<Ref<Node>()> makeCell{this, &Storage::TakeCell};
///     m_cells = Make<SyncedView<Egg, Ref<Node>>>(eggs, makeCell, this);
template <class T, class V>
class SyncedView : public Object {
public:
    using Filter = IViewFilter<T, V>;

    /// The filter is also told about the items that are already there.
    SyncedView(ObservableList<T>& list, Callback<V()> makeView, Ref<Filter> filter)
        : m_makeView(std::move(makeView)), m_filter(filter) {
        list.Subscribe({this, &SyncedView::Follow});
        Add(0, list.Items().Items());
    }
    const List<V>& Views() const { return m_views; }

private:
    using Change = ListChange<T>;

    /// A range is added item by item.
    void Add(int index, const std::vector<T>& items) {
        for (const T& item : items) {
            V view = m_makeView();
            m_views.Insert(index++, view);
            if (m_filter) m_filter->OnAdd(item, view);
        }
    }
    void Follow(const Change& change) {
        switch (change.kind) {
            case Change::Add: return Add(change.index, change.items);
            case Change::Remove:
                for (const T& item : change.items) {
                    V view = m_views[change.index];
                    m_views.RemoveAt(change.index);
                    if (m_filter) m_filter->OnRemove(item, view);
                }
                return;
            case Change::Replace:
                if (m_filter) m_filter->OnReplace(change.items[0], m_views[change.index]);
                return;
            case Change::Move: {
                V view = m_views[change.from];
                m_views.RemoveAt(change.from);
                m_views.Insert(change.index, view);
                return;
            }
            case Change::Reset: {
                List<V> views = std::exchange(m_views, {});
                if (m_filter) m_filter->OnReset(views);
            }
        }
    }

    Callback<V()> m_makeView;
    Ref<Filter> m_filter;
    List<V> m_views;
};
