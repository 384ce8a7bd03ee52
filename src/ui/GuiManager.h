#pragma once
#include <exception>
#include <string_view>

/// The interface's toolbox. Its best-known member is the developers' error channel: faults of code and data
/// are reported there and the game goes on. It speaks in development builds only; exceptions go to the crash
/// reporter.
class GuiManager {
public:
    static void ErrorMessage(std::string_view message);
    static void ErrorMessage(const std::exception& error, std::string_view message = {});
    static void Message(std::string_view message);
    /// True in a development build.
    static bool IsErrorPopupEnabled();
};
