#include "Folders.h"
#include "engine/platform/Launch.h"

int main(int argc, char** argv) {
    RegisterFolders();
    return RunApp(argc, argv, "Scene__AppLoader");
}
