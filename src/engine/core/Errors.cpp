#include "engine/core/Errors.h"

#include <cxxabi.h>

#include <cstdlib>

std::string Demangled(const char* typeName) {
    int status = 0;
    char* text = abi::__cxa_demangle(typeName, nullptr, nullptr, &status);
    std::string name = status == 0 && text ? text : typeName;
    std::free(text);
    constexpr std::string_view unnamed = "(anonymous namespace)::";
    for (size_t at; (at = name.find(unnamed)) != name.npos;) name.erase(at, unnamed.size());
    return name;
}

void ThrowNone(const char* typeName) {
    throw NoneError("a none reference to " + Demangled(typeName) + " was used");
}

void ThrowIndex(long long index, long long count) {
    throw RangeError("index " + std::to_string(index) + " is outside a list of " + std::to_string(count));
}

void ThrowChanged() {
    throw ChangedError("a collection was changed during an iteration");
}

void ThrowMissingKey(std::string key) {
    throw RangeError("no entry with the key " + key);
}

std::string CurrentErrorText() {
    try {
        throw;
    } catch (const std::exception& error) {
        return Demangled(typeid(error).name()) + ": " + error.what();
    } catch (...) {
        return "an unknown exception";
    }
}
