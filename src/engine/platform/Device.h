#pragma once
#include <string>
#include <string_view>

#include "engine/core/Enum.h"
#include "engine/core/MathTypes.h"

/// What the game was written for; some of its ways hang on it, such as the question before leaving.
ENUM(DevicePlatform, Android, IOS, MacOS)
ENUM(SystemLanguage, Unknown, English = 10, French = 14, German = 15, Italian = 21, Japanese = 22,
     Korean = 23, Russian = 30, Spanish = 34, ChineseSimplified = 40, ChineseTraditional, Dutch, Portuguese,
     Swedish, Thai)

/// Facts about the machine, and the few things that it does for the game.
struct Device {
    /// Stays the same for as long as the player's data folder exists.
    static const std::string& Id();
    static DevicePlatform Platform() { return DevicePlatform::Android; }
    static int ProcessorCount();
    static std::string Brand();  // who made it
    static std::string Model();
    static std::string Name();
    static std::string OperatingSystem();
    static std::string ProcessorType();
    static int MemoryMegabytes();
    static int UsedMegabytes();  // by the game
    /// What draws: "NVIDIA Corporation" or the like; empty without a screen.
    static std::string GraphicsName();
    static std::string GraphicsVendor();
    static std::string GraphicsVersion();
    static bool CanReadAstc();  // pictures that stay packed in its memory, in blocks of any size
    /// Whether another machine could be reached at all.
    static bool IsNetworkReachable();

    static std::string Locale();  // "de_DE"
    static SystemLanguage Language();
    /// In place of the system's; a headless run is the same on every machine. Empty: the device tells none.
    static void SetLocale(std::string locale);

    static Rect SafeArea();  // pixels, from the lower left
    /// How many pixels a notch takes at the left and the right; none on this device, until a script says so.
    static void SetNotch(float left, float right);
    /// Off: the system decides when the screen sleeps.
    static void KeepScreenAwake(bool on);

    static void CopyToClipboard(const std::string& text);
    /// What was copied, here or elsewhere, as a single line.
    static std::string CopiedLine();
    /// Opens an address of the web, of mail or of a store outside of the game; others are refused. False when
    /// nothing on the device can.
    static bool OpenAddress(const std::string& address);
};

/// The running build.
struct Build {
    static const std::string& Version();            // "1.0.0"
    static const std::string& VersionWithNumber();  // "1.0.0_1"
    /// A debug build, which tells developers what players are spared.
    static bool IsDevelopment();
};
