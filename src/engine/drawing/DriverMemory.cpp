// Graphics drivers keep some memory until the process ends. Once a driver is unloaded, the leak checker can't see who
// holds it and reports it; so a checked build never unloads anything.
#if __has_feature(address_sanitizer)
#include <dlfcn.h>

extern "C" int dlclose(void*) noexcept {
    return 0;
}
#endif
