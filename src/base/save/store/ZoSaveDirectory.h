#pragma once
#include <string>
#include <string_view>

/// The folder of the saves that are separate files, as stored between runs: its name below the player's data.
struct ZoSaveDirectory {
    static constexpr const char *SAVE_CURRENT_FOLDER_KEY = "zo_save_folder_path",
                                *SAVE_PREVIOUS_FOLDER_KEY = "zo_save_previous_folder_path";

    static std::string root();
    static std::string current();   // empty if they are directly in the player's data
    static std::string previous();  // a full path until the next start
    static void Change(const std::string& newFolder);
    static void DeletePrevious();
    static void Clear();
    static std::string GetNewName();  // "save_" and the time
    static std::string GetFullPath(const std::string& folder);
    static std::string ExtractSaveDirectoryNameFromFullPath(std::string_view fullPath);
    /// Older versions stored full paths.
    static void FixPersistedSaveDirectoryFullPaths();
};
