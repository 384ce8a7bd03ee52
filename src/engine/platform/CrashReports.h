#pragma once
#include <exception>
#include <string>
#include <string_view>

/// Reports for whoever investigates failures: here, they go to the log. Works on any thread.
struct CrashReports {
    /// A line that helps to understand a later report.
    static void Log(std::string_view message);
    static void Exception(const std::exception_ptr& error, std::string_view message);
    static void Custom(std::string_view type, std::string_view message, std::string_view stack);
    /// Included in every later report.
    static void SetKey(std::string_view key, std::string_view value);
    static void SetUserId(std::string_view id);
};

/// The current call stack, one call per line, innermost first.
std::string StackText();
