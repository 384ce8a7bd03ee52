#include <benchmark/benchmark.h>

#include "Folders.h"
#include "engine/core/MainThread.h"

int main(int argc, char** argv) {
    mainthread::Claim();
    RegisterFolders();
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}
