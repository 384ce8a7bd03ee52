#include "engine/platform/Device.h"

#include <SDL.h>
#include <epoxy/gl.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <optional>
#include <sstream>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Places.h"
#include "engine/net/Http.h"
#include "engine/platform/Launch.h"
#include "engine/text/Hashes.h"
#include "engine/text/Utf8.h"

namespace {
const std::string k_version = "1.0.0";
const std::string k_versionWithNumber = k_version + "_1";

struct Facts {
    std::string id;
    std::optional<std::string> locale;
    float notchLeft = 0, notchRight = 0;
};

std::string FirstLine(const std::string& path) {
    std::string text = Files::TryRead(path).value_or("");
    return text.substr(0, text.find('\n'));
}

/// The value in a line like "name   : value" or "NAME=\"value\"" in a system file.
std::string ValueIn(const std::string& path, std::string_view name) {
    std::istringstream lines(Files::TryRead(path).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with(name)) continue;
        size_t from = line.find_first_not_of(" \t:=\"", name.size());
        return from == line.npos ? "" : line.substr(from, line.find_last_not_of('"') + 1 - from);
    }
    return {};
}

/// SDL opens addresses with this program, but doesn't notice if it is missing.
bool CanOpenAddresses() {
    const char* places = std::getenv("PATH");
    std::istringstream folders(places ? places : "");
    for (std::string folder; std::getline(folders, folder, ':');)
        if (access(Files::Join(folder, "xdg-open").c_str(), X_OK) == 0) return true;
    return false;
}

std::string SystemLocale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (!value || !*value) continue;
        std::string locale(value);
        locale = locale.substr(0, locale.find_first_of(".@"));
        if (locale.size() == 5 && locale[2] == '_') return locale;
        break;  // "C" and similar
    }
    return "en_US";
}

std::string GraphicsText(GLenum name) {
    const GLubyte* text = Screen::IsOpen() ? glGetString(name) : nullptr;
    return text ? reinterpret_cast<const char*>(text) : "";
}
}  // namespace

const std::string& Device::Id() {
    std::string& id = Static<Facts>().id;
    if (!id.empty()) return id;
    std::string path = Files::Join(Places::Data(), "device-id");
    id = FirstLine(path);
    constexpr size_t k_size = 36;
    if (id.size() != k_size || id.find_first_not_of("0123456789abcdef-") != id.npos) {  // new, or damaged
        id = NewGuid();
        Files::Replace(path, id, 0600);
    }
    return id;
}

int Device::ProcessorCount() {
    return std::max(int(std::thread::hardware_concurrency()), 1);
}
std::string Device::Brand() {
    return FirstLine("/sys/class/dmi/id/sys_vendor");
}
std::string Device::Model() {
    std::string model = FirstLine("/sys/class/dmi/id/product_name");
    return model.empty() ? "PC" : model;
}
std::string Device::Name() {
    utsname names{};
    uname(&names);
    return names.nodename;
}
std::string Device::OperatingSystem() {
    std::string name = ValueIn("/etc/os-release", "PRETTY_NAME");
    return name.empty() ? "Linux" : name;
}
std::string Device::ProcessorType() {
    return ValueIn("/proc/cpuinfo", "model name");
}
int Device::MemoryMegabytes() {
    return int(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) >> 20);
}
int Device::UsedMegabytes() {
    int64_t whole = 0, present = 0;  // in pages
    std::istringstream(FirstLine("/proc/self/statm")) >> whole >> present;
    return int(present * sysconf(_SC_PAGESIZE) >> 20);
}

std::string Device::GraphicsName() {
    return GraphicsText(GL_RENDERER);
}
std::string Device::GraphicsVendor() {
    return GraphicsText(GL_VENDOR);
}
std::string Device::GraphicsVersion() {
    return GraphicsText(GL_VERSION);
}
bool Device::CanReadAstc() {
    return Screen::IsOpen() && epoxy_has_gl_extension("GL_KHR_texture_compression_astc_ldr");
}

bool Device::IsNetworkReachable() {
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return false;
    bool found = false;
    for (ifaddrs* each = all; each; each = each->ifa_next) {
        bool hasAddress =
            each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        found |= hasAddress && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    }
    freeifaddrs(all);
    return found;
}

std::string Device::Locale() {
    std::optional<std::string>& locale = Static<Facts>().locale;
    if (!locale) locale = SystemLocale();
    return *locale;
}
void Device::SetLocale(std::string locale) {
    Static<Facts>().locale = std::move(locale);
}

SystemLanguage Device::Language() {
    std::string locale = Locale(), language = locale.substr(0, 2);
    if (locale == "zh_TW" || locale == "zh_HK" || locale == "zh_MO")
        return SystemLanguage::ChineseTraditional;
    constexpr std::pair<std::string_view, SystemLanguage> k_languages[] = {
        {"en", SystemLanguage::English},
        {"fr", SystemLanguage::French},
        {"de", SystemLanguage::German},
        {"it", SystemLanguage::Italian},
        {"ja", SystemLanguage::Japanese},
        {"ko", SystemLanguage::Korean},
        {"ru", SystemLanguage::Russian},
        {"es", SystemLanguage::Spanish},
        {"nl", SystemLanguage::Dutch},
        {"pt", SystemLanguage::Portuguese},
        {"sv", SystemLanguage::Swedish},
        {"th", SystemLanguage::Thai},
        {"zh", SystemLanguage::ChineseSimplified}};
    for (const auto& [code, value] : k_languages)
        if (code == language) return value;
    return SystemLanguage::Unknown;
}

Rect Device::SafeArea() {
    const Facts& facts = Static<Facts>();
    return {facts.notchLeft, 0, float(Screen::Width()) - facts.notchLeft - facts.notchRight,
            float(Screen::Height())};
}
void Device::SetNotch(float left, float right) {
    Static<Facts>().notchLeft = left;
    Static<Facts>().notchRight = right;
}
void Device::KeepScreenAwake(bool on) {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

void Device::CopyToClipboard(const std::string& text) {
    if (!SDL_WasInit(SDL_INIT_VIDEO) || SDL_SetClipboardText(text.c_str()) != 0)
        LogWarning("there is no clipboard to copy to");
}
std::string Device::CopiedLine() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return "";
    std::unique_ptr<char, decltype(&SDL_free)> copied(SDL_GetClipboardText(), SDL_free);
    return copied ? AsLine(copied.get()) : "";
}

bool Device::OpenAddress(const std::string& address) {
    bool isSafe =
        std::ranges::any_of(std::initializer_list<const char*>{"https://", "http://", "mailto:", "market://"},
                            [&](const char* kind) { return address.starts_with(kind); });
    if (!isSafe) {
        LogError("not opened, as it is no address of the web, of mail or of a store: " +
                 WithoutQuery(address));
    } else if (LaunchOptions::Get().isHeadless || !SDL_WasInit(SDL_INIT_VIDEO)) {
        LogInfo("would open " + WithoutQuery(address));
    } else if (!CanOpenAddresses() || SDL_OpenURL(address.c_str()) != 0) {
        LogWarning("nothing here can open " + WithoutQuery(address));
        return false;
    }
    return isSafe;
}

const std::string& Build::Version() {
    return k_version;
}
const std::string& Build::VersionWithNumber() {
    return k_versionWithNumber;
}
bool Build::IsDevelopment() {
    return IS_DEVELOPMENT;
}
