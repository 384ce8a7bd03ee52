#pragma once
#include "core/app/Faults.h"
#include "foundation/GlobalHelpers.h"

/// Items drawn with a chance proportional to their weight.
template <class T>
class ChanceBag {
public:
    struct Pair {
        T Item;
        float Weight;
        int id;  // distinguishes equal pairs
    };

    ChanceBag() = default;
    ChanceBag(std::initializer_list<std::pair<T, float>> pairs) {
        for (auto& [item, weight] : pairs) Add(item, weight);
    }

    int Count() const { return m_items.Count(); }
    bool HasElements() const { return Count() > 0; }
    void Add(T item, float weight) {
        m_items.Add({std::move(item), weight, ++m_lastId});
        m_totalWeight += weight;
    }
    /// Removes a pair returned by `RandomPair`.
    void Remove(const Pair& pair) {
        int index = m_items.FindIndex([&](const Pair& each) { return each.id == pair.id; });
        if (index < 0) return;
        m_totalWeight -= m_items[index].Weight;
        m_items.RemoveAt(index);
    }
    std::optional<Pair> RandomPair() const {
        float draw = GlobalHelpers::Random(m_totalWeight), running = 0;
        for (const Pair& pair : m_items.Items()) {
            running += pair.Weight;
            if (draw <= running) return pair;
        }
        return {};
    }
    T Random() const {
        auto pair = RandomPair();
        return pair ? pair->Item : T();
    }

private:
    List<Pair> m_items;
    float m_totalWeight = 0;
    int m_lastId = 0;
};

/// The same without removal; a draw past the last weight gives the last element.
template <class T>
class WeightedList {
public:
    struct Pair {
        float Weight;
        T Element;
    };
    List<Pair> Elements;
    float SumOfWeights = 0;

    void Add(T element, float weight) {
        Elements.Add({weight, std::move(element)});
        SumOfWeights += weight;
    }
    /// None (reported) beyond the end.
    const Pair* operator[](int index) const {
        if (index >= 0 && index < Elements.Count()) return &Elements[index];
        ReportFault("Trying to access element in WeightedList that is out of bounds.");
        return nullptr;
    }
    T GetRandomElementWeighted() const {
        float draw = GlobalHelpers::Random(SumOfWeights), running = 0;
        for (const Pair& pair : Elements.Items()) {
            running += pair.Weight;
            if (draw <= running) return pair.Element;
        }
        return Elements.IsEmpty() ? T() : Elements.Last().Element;
    }
};
