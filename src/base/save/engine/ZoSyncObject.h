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

/// A save file, or a part of one: a tree of plain values by key, in order of insertion. Copies are free and
/// never change with the original, so a worker can write a tree while the game continues.
class ZoSyncObject {
public:
    /// A number or a text: 7 and "7" are the same key. Only for passing on, as it doesn't own its text.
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
    /// None, and a line in the log, if the text isn't a tree.
    static std::optional<ZoSyncObject> ReadFromJson(std::string_view json);
    /// The text in which the tree is stored.
    std::string WriteToJson() const;

    bool IsEmpty() const { return GetCount() == 0; }
    int GetCount() const;
    std::vector<std::string> GetKeys() const;
    bool HasKey(const Key& key) const { return Find(key); }

    // A missing key and null give 0, false or an empty text.
    /// Rounds a float, exact halves to the even number, and also reads text. Throws `FormatError` if it isn't
    /// a number or doesn't fit.
    int GetInt(const Key& key) const { return GetValue<int>(key); }
    float GetFloat(const Key& key) const { return GetValue<float>(key); }
    /// From a number or its text; 0 if it isn't a whole number, or doesn't fit.
    int64_t GetLong(const Key& key) const;
    uint64_t GetULong(const Key& key) const;
    uint16_t GetUShort(const Key& key) const;
    /// Throws `FormatError` for anything but a bool; `GetValue<bool>` also reads numbers and texts.
    bool GetBool(const Key& key) const;
    std::string GetString(const Key& key) const { return GetValue<std::string>(key); }
    template <class T>
    T GetValue(const Key& key) const {
        return GetValueOrDefault<T>(key, T());
    }
    /// The default is only used for a missing key.
    template <class T>
    T GetValueOrDefault(const Key& key, T missing) const;
    /// None for a missing key.
    const SyncValue* Find(const Key& key) const;

    /// Empty for a missing part and, with a line in the log, for a value without parts.
    ZoSyncObject GetSyncObject(const Key& key) const;
    /// All parts, in order.
    std::vector<ZoSyncObject> GetUnorderedList() const;
    /// The texts of all values, in order.
    std::vector<std::string> GetStrings() const;

    void SetValue(const Key& key, SyncValue value);
    /// Sets a value in a nested part; missing parts on the way are created.
    void InsertValue(SyncValue value, std::span<const int> pathToValue);
    void Clear() { m_content = nullptr; }
    /// Copies the patch's values, and merges its parts into those here. An empty patch or part clears its
    /// target.
    void ApplyPatch(const ZoSyncObject& patch);

private:
    friend class SyncValue;
    struct Content;
    Content& Own();
    void AppendTo(std::string& json) const;

    std::shared_ptr<Content> m_content;  // none for an empty tree
};

/// What a key in a save tree can hold: nothing, a plain value, a tree or a list.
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
    /// Null if the value isn't a tree.
    const ZoSyncObject* Tree() const { return std::get_if<ZoSyncObject>(&m_value); }
    /// Converts it to another plain type; null becomes zero. Throws `FormatError` if that is impossible.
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

    // Floats keep their width, which decides how many digits are stored.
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
