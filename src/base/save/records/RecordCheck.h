#pragma once
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "save/records/RecordCodec.h"

namespace records {
/// Throws if the list of fields, or that of a part, would lose or misread saved data. Called when the
/// record's file is registered.
template <Record T>
void Check();

/// Walks a list like a reader that finds everything, so that it visits all fields.
template <bool tree>
class FieldCheck {
public:
    static constexpr bool isTree = tree, isReader = true;
    FieldCheck(std::string record, int format) : m_record(std::move(record)), m_format(format) {}

    template <class T>
    void operator()(T& value, Saved at) {
        if (tree)
            CheckKeys(at);
        else if (at.inBinary)
            CheckFormats(at);
        Fill(value);
    }
    template <class F>
    void When(bool& exists, Saved at, F fields) {
        if (!tree) (*this)(exists, at);  // the tree has no such flag
        exists = true;
        fields();
    }
    int Version(int present, Saved at) {
        if (tree) CheckKeys(at);
        return present;
    }
    template <class F, class G>
    void Try(F fields, G) {
        fields();
    }
    /// New fields need new numbers: a field after one from a later format can't be from the first.
    void CheckOrder() const {
        bool isLater = false;
        for (auto [key, since] : m_since) {
            if (isLater && since == 1)
                Fail(std::to_string(key), "it is newer than the first format, and needs a `since`");
            isLater = isLater || since > 1;
        }
    }

private:
    void CheckKeys(Saved at) {
        for (int key : {at.key, at.flag}) {
            std::string name = at.name && key == at.key ? at.name : std::to_string(key);
            if (key != Saved::k_notInTree && !m_keys.insert(name).second)
                Fail(name, "another field has this key");
        }
    }
    void CheckFormats(Saved at) {
        std::string name = std::to_string(at.key);
        if (at.since > m_format) Fail(name, "it begins with a later format than the record's");
        if (at.until >= m_format && at.until != Saved{0}.until)
            Fail(name, "it ends with a format that is not yet over");
        if (at.key == Saved::k_notInTree) return;
        int& since = m_since[at.key];
        since = std::max(since, at.since);  // a flag may be older than the fields that depend on it
    }
    template <class T>
    static void Fill(T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            value = true;
        } else if constexpr (isOptional<T>) {
            typename T::value_type present{};
            Fill(present);
            value = std::move(present);
        } else if constexpr (isVector<T>) {
            typename T::value_type item{};
            Fill(item);
        } else if constexpr (isMap<T>) {
            [&]<class K, class V>(const Map<K, V>&) {
                V item{};
                Fill(item);
            }(value);
        } else if constexpr (Record<T>) {
            Check<T>();
        }
    }
    [[noreturn]] void Fail(const std::string& field, const char* why) const {
        throw InvalidOperation(m_record + ", field " + field + ": " + why);
    }

    std::string m_record;
    int m_format;
    std::set<std::string> m_keys;
    std::map<int, int> m_since;  // by key
};

template <Record T>
void Check() {
    static bool isChecked = false;  // records may contain others of the same kind
    if (std::exchange(isChecked, true)) return;
    std::string name = Demangled(typeid(T).name());
    FieldCheck<true> tree(name, T::Format);
    T().Describe(tree);
    FieldCheck<false> binary(name, std::max(T::Format, 1));
    T().Describe(binary);
    binary.CheckOrder();
}
}  // namespace records
