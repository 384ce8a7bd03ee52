// packer [--unused] CONTENT PACKAGE [BASE]: turns the readable sources of the game's data into the folder
// that the game reads. If something is wrong with them, fails with file, line and column; texts that aren't
// translated yet are only counted. What the content lacks may be in another package, the base. With --unused,
// it also lists what the content doesn't use: columns that no row fills, and behaviours that no row names.
#include <fcntl.h>
#include <sys/file.h>

#include <iostream>

#include "Folders.h"
#include "Packer.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/MainThread.h"
#include "engine/files/Places.h"

int main(int argc, char** argv) {
    bool listsUnused = argc > 1 && argv[1] == std::string_view("--unused");
    std::vector<std::string> folders(argv + 1 + listsUnused, argv + argc);
    if (folders.size() != 2 && folders.size() != 3) {
        std::cerr << "usage: packer [--unused] CONTENT PACKAGE [BASE]\n";
        return 2;
    }
    mainthread::Claim();
    SetLogToConsole(false);  // the engine's log messages are among the problems
    RegisterFolders();
    std::filesystem::create_directories(folders[1]);
    // ./run and ./test may pack at the same time, so one waits until the other has ended.
    flock(open(folders.back().c_str(), O_RDONLY), LOCK_EX);
    Packer packer(folders[0], folders[1]);
    packer.listsUnused = listsUnused;
    Places::SetPackage(folders.back());
    if (folders.size() == 3) Places::AddOverlay(folders[1]);
    Places::SetData(folders[1]);  // a player with default settings
    std::string failure;
    try {
        PackPictures(packer);
        PackMaterials(packer);
        PackTemplates(packer);
        PackTerms(packer);
        PackSettings(packer);
        PackLevels(packer);
        PackSounds(packer);
        if (folders.size() == 2) PackPages(packer);
        PackTables(packer);
        packer.CheckNames();
        if (packer.Problems().empty()) packer.DeleteOthers();
    } catch (const Error& error) {
        failure = error.what();
    }
    for (const auto& [place, what] : packer.Problems())
        std::cerr << place.file << ":" << place.line << ":" << place.column << ": " << what << "\n";
    if (!packer.Problems().empty())
        std::cerr << packer.Problems().size() << (packer.Problems().size() == 1 ? " problem" : " problems")
                  << " in " << packer.Content().string() << "\n";
    if (packer.untranslated)
        std::cerr << "missing translations: " << packer.untranslated << "; see tools/translate\n";
    if (!failure.empty()) std::cerr << failure << "\n";
    return failure.empty() && packer.Problems().empty() ? 0 : 1;
}
