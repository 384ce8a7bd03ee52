#pragma once
#include <filesystem>
#include <string>

/// The path of the project's other programs: next to the test's own.
inline std::string ProgramPath(const char* name) {
    return (std::filesystem::read_symlink("/proc/self/exe").parent_path() / name).string();
}
