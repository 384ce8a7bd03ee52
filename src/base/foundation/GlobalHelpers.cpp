#include "foundation/GlobalHelpers.h"

#include <algorithm>

#include "core/app/DEBUG.h"
#include "core/app/Deployment.h"
#include "core/app/Faults.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/Time.h"
#include "engine/platform/Device.h"
#include "engine/platform/Launch.h"
#include "engine/text/Codecs.h"
#include "engine/text/Localization.h"

GlobalHelpers::RandomState::RandomState()
    : state(LaunchOptions::Get().seed.value_or(uint32_t(Time::UtcTicks()))) {}

void GlobalHelpers::SeedRandom(uint32_t seed) {
    Generator().state = seed;
}

float GlobalHelpers::RandomFloat() {
    // Steps by an odd constant and mixes: short, evenly distributed, and works with any seed.
    uint64_t z = Generator().state += 0x9e3779b97f4a7c15u;
    z = (z ^ z >> 30) * 0xbf58476d1ce4e5b9u;
    z = (z ^ z >> 27) * 0x94d049bb133111ebu;
    z ^= z >> 31;
    return float(double(z >> 11) * 0x1p-53);  // may round up to 1
}

int GlobalHelpers::RandomInt(int min, int max) {
    int number = ToInt(Random(float(min), float(max) + 0.9999f));
    if (number > max) ReportFault("Error in RandomInt()");
    return std::min(number, max);
}

float GlobalHelpers::IntegerNoise(int seed) {
    int n = seed ^ seed >> 13;
    int mixed = n * (n * n * 60493 + 19990303) + 1376312589;
    return 1 - float(mixed & 0x7fffffff) / 1073741824;
}

float GlobalHelpers::CoherentNoise(float seed) {
    int whole = ToInt(std::floor(seed));
    return Lerp(IntegerNoise(whole), IntegerNoise(whole + 1), SCurve_Quintic(seed - std::floor(seed)));
}

void ReportEnumError(std::string_view text, const std::string& enumName) {
    ReportFault(FormatError("no such name"),
                "转换枚举值错误 From [" + std::string(text) + "] To [" + enumName + "]");
}
void ReportNothingPicked() {
    ReportFault(
        "Didn't randomly pick any items in Dictionary in Globals::RandomElementWeighted(). This should be "
        "impossible.");
}

std::string GlobalHelpers::FormatWithCommas(int64_t number) {
    std::string text = std::to_string(number), separator = Localization::Get("Misc/Thousands");
    if (separator.empty()) separator = ",";  // before terms are loaded
    for (int at = int(text.size()) - 3; at > (number < 0 ? 1 : 0); at -= 3)
        text.insert(size_t(at), separator);
    return text;
}

void GlobalHelpers::AddToNames(std::string& names, const std::string& name, int count) {
    names += (names.empty() ? "" : " + ") + name;
    if (count > 1) names += "\u00a0x" + std::to_string(count);
}

std::string GlobalHelpers::StripPathToFilename(std::string_view filepath) {
    if (filepath.ends_with('/')) {
        ReportFault(
            "Trying to use StripPathToFilename() on a string where the last character is a '/', which is "
            "awkward. I choose not to make this string a part of my reality: " +
            std::string(filepath));
        return std::string(filepath);
    }
    return std::string(filepath.substr(filepath.rfind('/') + 1));
}

std::string GlobalHelpers::StripExtensionFromFilename(std::string_view filename) {
    return std::string(filename.substr(0, filename.rfind('.')));
}

std::string GlobalHelpers::StripPathAndFileExtension(std::string_view filepath) {
    return StripExtensionFromFilename(StripPathToFilename(filepath));
}

std::string GlobalHelpers::TruncateFloatString(std::string f, int truncateToNumDecimals) {
    if (f.find('.') == f.npos) f += ".0";
    f.resize(f.rfind('.') + 1 + size_t(std::max(truncateToNumDecimals, 0)), '0');
    return f;
}

std::string GlobalHelpers::GetRepeatedCharacterString(char c, int timesToRepeat) {
    return std::string(size_t(std::max(timesToRepeat, 0)), c);
}

std::string GlobalHelpers::BetterEscapeURL(std::string_view url) {
    return Replaced(EscapeUrl(url), "+", "%20");
}

void GlobalHelpers::LogMessage(std::string_view message) {
    if (Build::IsDevelopment() && DEBUG::S().PrintDebugLogMessages) LogInfo(message);
}

bool GlobalHelpers::IsToday(DateTime date) {
    return date.Date() == DateTime::UtcNow().Date();
}
int GlobalHelpers::DaysAgo(DateTime dateInPast) {
    return int(DateTime::UtcNow().SecondsSince(dateInPast) / 86400);
}
DateTime GlobalHelpers::DaysInTheFuture(int days) {
    return DateTime::Now().Date().AddDays(days).WithKind(DateTime::Kind::Unspecified);
}

DateTime GlobalHelpers::DaysInTheFutureNetwork(int days) {
    return DateTime::UtcNow().Date().AddDays(days).WithKind(DateTime::Kind::Local).ToUtc();
}
double GlobalHelpers::NextDayCoolDown() {
    DateTime now = DateTime::Now();
    return now.Date().AddDays(1).SecondsSince(now);
}

bool GlobalHelpers::SendFeedbackEmail_General(std::string_view emailSubject) {
    return Device::OpenAddress("mailto:" + Deployment::Get().feedbackAddress +
                               "?subject=" + BetterEscapeURL(emailSubject) +
                               "&body=" + BetterEscapeURL("Hi! I have some feedback about Fablecrest:     "));
}
