#pragma once
#include <exception>
#include <string_view>

/// The developers' error channel: reports a fault in our own code or data, and the game goes on. Active in
/// development builds only; in players' builds exceptions go to the crash reporter.
void ReportFault(std::string_view message);
void ReportFault(const std::exception& error, std::string_view message = {});
