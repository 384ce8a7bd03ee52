#pragma once
#include <filesystem>
#include <string>

/// Where the project's other programs are: beside the test's own.
inline std::string ProgramPath(const char* name) {
    return (std::filesystem::read_symlink("/proc/self/exe").parent_path() / name).string();
}
