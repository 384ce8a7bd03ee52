#pragma once
#include <vector>

#include "engine/core/Errors.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Shared.h"

/// Converts whole lists to another type. Throws for an item that is missing or can't be converted. Given;
/// nothing in the game uses it.
struct ObjectArrayExtensions {
    template <class T, class U>
    static std::vector<Shared<T>> As(const std::vector<Shared<U>>& objects) {
        std::vector<Shared<T>> all;
        for (const Shared<U>& object : objects) {
            all.push_back(object.template As<T>());
            if (!all.back()) throw InvalidOperation("Can't convert!");
        }
        return all;
    }
    template <class T>
    static std::vector<T> ConvertTo(const std::vector<Json>& values) {
        std::vector<T> all;
        for (const Json& value : values) {
            std::optional<T> item = value.IsNone() ? std::nullopt : FromJsonText<T>(value.Text());
            if (!item) throw InvalidOperation("Can't convert!");
            all.push_back(*std::move(item));
        }
        return all;
    }
};
