// packer CONTENT PACKAGE [BASE]: turns the readable sources of the game's data into the folder that the game
// reads. Fails with file, line and column when something is wrong with them. What is not in the content may
// lie in another package, the base.
#include <iostream>

#include "Folders.h"
#include "Packer.h"
#include "engine/core/Errors.h"
#include "engine/core/MainThread.h"
#include "engine/files/Places.h"

int main(int argc, char** argv) {
    if (argc != 3 && argc != 4) {
        std::cerr << "usage: packer CONTENT PACKAGE [BASE]\n";
        return 2;
    }
    mainthread::Claim();
    RegisterFolders();
    Packer packer(argv[1], argv[2]);
    std::filesystem::create_directories(packer.Package());
    Places::SetPackage(argv[argc - 1]);
    if (argc == 4) Places::AddOverlay(argv[2]);
    Places::SetData(argv[2]);  // a player who has changed nothing
    try {
        PackPictures(packer);
        PackMaterials(packer);
        PackTemplates(packer);
        PackTerms(packer);
        PackSettings(packer);
        PackLevels(packer);
        PackSounds(packer);
        PackTables(packer);
        if (packer.ProblemCount() == 0) packer.DeleteOthers();
    } catch (const Error& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    if (packer.ProblemCount() == 0) return 0;
    std::cerr << packer.ProblemCount() << " problems in " << packer.Content().string() << "\n";
    return 1;
}
