#pragma once
#include <exception>
#include <string>

/// What the engine throws: misuse that the nearest guard catches and reports.
class Error : public std::exception {
public:
    explicit Error(std::string text) : m_text(std::move(text)) {}
    const char* what() const noexcept override { return m_text.c_str(); }

private:
    std::string m_text;
};

/// A reference that is none, or whose object is destroyed, was used.
struct NoneError : Error {
    using Error::Error;
};
/// An index or a key that doesn't exist.
struct RangeError : Error {
    using Error::Error;
};
/// A list was changed during a walk over it.
struct ChangedError : Error {
    using Error::Error;
};
/// An operation that the state of its object does not allow.
struct InvalidOperation : Error {
    using Error::Error;
};
/// Ends a task whose wait was cancelled; nobody reports it.
struct CancelledError : Error {
    CancelledError() : Error("cancelled") {}
};
/// Text or data that isn't in the expected format.
struct FormatError : Error {
    using Error::Error;
};

[[noreturn]] void ThrowNone(const char* typeName);
[[noreturn]] void ThrowIndex(long long index, long long count);
[[noreturn]] void ThrowChanged();
[[noreturn]] void ThrowMissingKey(std::string key);

/// The text of the exception that is being handled; call it inside a catch block only.
std::string CurrentErrorText();
/// A readable name for a type id's name.
std::string Demangled(const char* typeName);
