#include "foundation/Timer.h"

#include "core/app/Faults.h"
#include "core/services/ZoServices.h"
#include "engine/text/Format.h"
#include "engine/text/Localization.h"
#include "foundation/ITimerService.h"
#include "save/records/TimeRecords.h"

namespace {
constexpr int k_clockTolerance = 4;  // a run counts as over this many seconds before its wall-clock end
}  // namespace

bool Timer::Done() {
    if (!(m_timeLeft <= 0)) return false;  // also handles not-a-number
    if (!IsRealTime) return true;
    int64_t left = int64_t(m_endTime) - ZoServices::Now();
    if (left <= k_clockTolerance) return true;
    m_timeLeft = float(left);
    return false;
}

void Timer::SetOriginalTime(float seconds) {
    m_originalTime = seconds;
    if (m_timeLeft > seconds) m_timeLeft = seconds;
}

void Timer::Reset() {
    if (m_timeRange) m_originalTime = m_timeRange->Random();
    m_timeLeft = m_originalTime;
    m_endTime = 0;
}

void Timer::Update(float delta) {
    if (IsRealTime && m_endTime == 0)
        m_endTime =
            uint64_t(ZoServices::GetTimerService().UtcNow().AddSeconds(m_originalTime).ToUnixSeconds());
    m_timeLeft -= delta;
}

void Timer::UpdateClamped(float delta) {
    Update(delta);
    if (delta > 0 && m_timeLeft < 0) m_timeLeft = 0;
    if (delta < 0 && m_timeLeft > m_originalTime) m_timeLeft = m_originalTime;
}

void Timer::CalculateEndTime() {
    m_endTime = uint64_t(ZoServices::Now() + ToInt(m_timeLeft));
}
void Timer::SyncTimeFromEndTime() {
    m_timeLeft = float(int64_t(m_endTime) - ZoServices::Now());
}

void Timer::TimeTravelTo(float seconds) {
    m_timeLeft = seconds;
    CalculateEndTime();
}

void Timer::SetEndTime(uint64_t unixSeconds) {
    m_endTime = unixSeconds;
    IsRealTime = true;
}

SaveData_Timer Timer::GetSaveDataObject() const {
    RangeF range = m_timeRange.value_or(RangeF());
    return {.m_timeLeft = m_timeLeft,
            .m_originalTime = m_originalTime,
            .m_exists_timeRange = m_timeRange.has_value(),
            .m_timeRange = {range.Min, range.Max},
            .m_isRealTime = IsRealTime,
            .m_endTime = m_endTime};
}

void Timer::InitFromSaveData(const SaveData_Timer& record) {
    m_timeLeft = record.m_timeLeft;
    m_originalTime = record.m_originalTime;
    if (record.m_exists_timeRange) m_timeRange = RangeF{record.m_timeRange.m_min, record.m_timeRange.m_max};
    IsRealTime = record.m_isRealTime;
    m_endTime = record.m_endTime;
    if (IsRealTime && m_endTime != 0) SyncTimeFromEndTime();
}

std::string Timer::ToString() const {
    return "Timer: " + ToText(m_timeLeft);
}

std::string Timer::GetDisplayString(float seconds, int sections, bool addLeadingZeros) {
    if (sections < 1 || sections > 3) {
        ReportFault("Timer.GetDisplayString() only handles 1-3 significant sections. You are asking for: " +
                    ToText(sections));
        sections = 3;
    }
    int64_t total = std::abs(int64_t(ToInt(seconds)));
    int64_t hours = total / 3600, minutes = total / 60 % 60;
    std::string text;
    auto add = [&](int64_t number, std::string_view unit) {
        if (!text.empty()) text += ' ';
        if (addLeadingZeros && number < 10) text += '0';
        text += ToText(number) + Localization::Get("Script/Time_Abbreviation_" + std::string(unit));
    };
    // If smaller units are dropped, the last one shown is rounded up.
    if (total >= 3600) {
        add(sections == 1 ? hours + 1 : hours, "Hours");
        if (sections > 1) add(sections == 2 ? minutes + 1 : minutes, "Minutes");
        if (sections > 2) add(total % 60, "Seconds");
    } else {
        if (total >= 60) add(sections == 1 ? minutes + 1 : minutes, "Minutes");
        if (total < 60 || sections > 1) add(total % 60, "Seconds");
    }
    return text;
}
