#pragma once
#include <concepts>
#include <cstdint>
#include <limits>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

class SyncValue;

/// One save file, or a part of one: a tree of plain values by key, in the order in which the keys came. A
/// copy costs nothing and never changes with its original, so that a worker can write a tree down while the
/// game plays on.
class ZoSyncObject {
public:
    /// A number or a text: 7 and "7" are the same key. Only for passing on; it keeps no text.
    class Key {
    public:
        template <class T>
            requires(std::integral<T> || std::is_enum_v<T>)
        Key(T number) : Key(Number{(long long)number}) {}
        Key(std::string_view text) : m_text(text) {}
        Key(const std::string& text) : m_text(text) {}
        Key(const char* text) : m_text(text) {}
        Key(const Key&) = delete;
        std::string_view Text() const { return m_text; }

    private:
        struct Number {
            long long value;
        };
        explicit Key(Number number);
        char m_digits[20];
        std::string_view m_text;
    };

    ZoSyncObject() = default;
    /// None, and a line in the log, for a text that is no tree.
    static std::optional<ZoSyncObject> ReadFromJson(std::string_view json);
    /// The text in which the tree is stored.
    std::string WriteToJson() const;

    bool IsEmpty() const { return GetCount() == 0; }
    int GetCount() const;
    std::vector<std::string> GetKeys() const;
    bool HasKey(const Key& key) const { return Find(key); }

    // A missing key and null give 0, false or an empty text.
    /// Rounds a float, an exact half to the even number, and reads a text. Throws `FormatError` for what is
    /// no number or doesn't fit.
    int GetInt(const Key& key) const { return GetValue<int>(key); }
    float GetFloat(const Key& key) const { return GetValue<float>(key); }
    /// From a number or its text; what is no whole number, or doesn't fit, is 0.
    int64_t GetLong(const Key& key) const;
    uint64_t GetULong(const Key& key) const;
    uint16_t GetUShort(const Key& key) const;
    /// Throws `FormatError` for anything but a bool; `GetValue<bool>` reads numbers and texts too.
    bool GetBool(const Key& key) const;
    std::string GetString(const Key& key) const { return GetValue<std::string>(key); }
    template <class T>
    T GetValue(const Key& key) const {
        return GetValueOrDefault<T>(key, T());
    }
    /// The default stands for a missing key only.
    template <class T>
    T GetValueOrDefault(const Key& key, T missing) const;
    /// None for a missing key.
    const SyncValue* Find(const Key& key) const;

    /// An empty one for a missing part and, with a line in the log, for a value without parts.
    ZoSyncObject GetSyncObject(const Key& key) const;
    /// All parts in their order.
    std::vector<ZoSyncObject> GetUnorderedList() const;
    /// The texts of all values in their order.
    std::vector<std::string> GetStrings() const;

    void SetValue(const Key& key, SyncValue value);
    /// Sets a value in a part of a part; those that are missing on the way are made.
    void InsertValue(SyncValue value, std::span<const int> pathToValue);
    void Clear() { m_content = nullptr; }
    /// Takes over the patch's values and merges its parts into those here. An empty patch or part empties.
    void ApplyPatch(const ZoSyncObject& patch);

private:
    friend class SyncValue;
    struct Content;
    Content& Own();
    void AppendTo(std::string& json) const;

    std::shared_ptr<Content> m_content;  // none for an empty tree
};

/// What a key of a save tree can hold: nothing, a plain value, a tree or a list.
class SyncValue {
public:
    using List = std::vector<SyncValue>;

    SyncValue() = default;
    SyncValue(bool value) : m_value(value) {}
    template <std::integral T>
        requires(!std::same_as<T, bool>)
    SyncValue(T value) {
        if (std::in_range<int64_t>(value))
            m_value = int64_t(value);
        else
            m_value = uint64_t(value);
    }
    SyncValue(float value) : m_value(value) {}
    SyncValue(double value) : m_value(value) {}
    SyncValue(std::string text) : m_value(std::move(text)) {}
    SyncValue(std::string_view text) : m_value(std::string(text)) {}
    SyncValue(const char* text) : m_value(std::string(text)) {}
    SyncValue(ZoSyncObject tree) : m_value(std::move(tree)) {}
    SyncValue(List list) : m_value(std::move(list)) {}

    bool IsNull() const { return m_value.index() == 0; }
    /// None for a value that is no tree.
    const ZoSyncObject* Tree() const { return std::get_if<ZoSyncObject>(&m_value); }
    /// Another plain type's form of it; null is zero. Throws `FormatError` when there is none.
    template <class T>
    T To() const;

private:
    friend class ZoSyncObject;
    bool ToBool() const;
    int64_t ToWhole(int64_t least, int64_t most) const;
    uint64_t ToUnsigned() const;
    double ToReal() const;
    std::string Text() const;
    [[noreturn]] void ThrowUnfit(const char* wanted) const;
    void AppendTo(std::string& json) const;

    // Floats keep their width: it decides how many digits are stored.
    std::variant<std::monostate, bool, int64_t, uint64_t, float, double, std::string, ZoSyncObject, List>
        m_value;
};

template <class T>
T SyncValue::To() const {
    if constexpr (std::same_as<T, bool>)
        return ToBool();
    else if constexpr (std::floating_point<T>)
        return T(ToReal());
    else if constexpr (std::same_as<T, uint64_t>)
        return ToUnsigned();
    else if constexpr (std::integral<T>)
        return T(ToWhole(std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    else
        return Text();
}

template <class T>
T ZoSyncObject::GetValueOrDefault(const Key& key, T missing) const {
    const SyncValue* value = Find(key);
    return value ? value->To<T>() : missing;
}
