#pragma once
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/core/MathTypes.h"

/// The platforms that the game knows; this affects, for example, the question before leaving.
ENUM(DevicePlatform, Android, IOS, MacOS)
ENUM(SystemLanguage, Unknown, English = 10, French = 14, German = 15, Italian = 21, Japanese = 22,
     Korean = 23, Russian = 30, Spanish = 34, ChineseSimplified = 40, ChineseTraditional, Dutch, Portuguese,
     Swedish, Thai)

/// Facts about the device, and the few things that it does for the game.
struct Device {
    /// Stays the same as long as the player's data folder exists.
    static const std::string& Id();
    static DevicePlatform Platform() { return DevicePlatform::Android; }
    static int ProcessorCount();
    static std::string Brand();  // its manufacturer
    static std::string Model();
    static std::string Name();
    static std::string OperatingSystem();
    static std::string ProcessorType();
    static int MemoryMegabytes();
    static int UsedMegabytes();  // used by the game
    static std::string GraphicsName();
    /// Such as "NVIDIA Corporation"; empty without a screen.
    static std::string GraphicsVendor();
    static std::string GraphicsVersion();
    static bool CanReadAstc();  // whether it supports compressed textures with blocks of any size
    /// Whether any other machine could be reached.
    static bool IsNetworkReachable();

    static std::string Locale();  // "de_DE"
    static SystemLanguage Language();
    /// Replaces the system's; headless runs are the same on every machine. Empty: the device gives none.
    static void SetLocale(std::string locale);

    static Rect SafeArea();  // pixels, from the lower left
    /// How many pixels a notch covers at the left and right; none on this device, unless a script sets it.
    static void SetNotch(float left, float right);
    /// Off: the system decides when the screen sleeps.
    static void KeepScreenAwake(bool on);

    static void CopyToClipboard(const std::string& text);
    /// The text on the clipboard, as a single line.
    static std::string CopiedLine();
    /// Opens a web, mail or store address outside the game; others are refused. False if the device has
    /// nothing to open it with.
    static bool OpenAddress(const std::string& address);
};

/// The running build.
struct Build {
    static const std::string& Version();            // "1.0.0"
    static const std::string& VersionWithNumber();  // "1.0.0_1"
    /// Whether it is a debug build, which shows developers things that are hidden from players.
    static bool IsDevelopment();
};
