#include "Folders.h"
#include "engine/core/LeakSearch.h"
#include "engine/platform/Launch.h"

int main(int argc, char** argv) {
    RegisterFolders();
    int code = RunApp(argc, argv, "Scene__AppLoader");
    SearchForLeaks();
    return code;
}
