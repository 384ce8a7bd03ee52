#include "foundation/TimeStamp.h"

#include "engine/text/DateTime.h"
#include "foundation/Timer.h"
#include "save/records/RecordCodec.h"
#include "save/records/TimeRecords.h"

namespace {
int64_t Now() {
    return (DateTime::UtcNow().Ticks() - DateTime(1970, 1, 1).Ticks()) / DateTime::k_ticksPerSecond;
}
}  // namespace

TimeStamp::TimeStamp(ZoBinaryReader& reader) {
    SaveData_TimeStamp record;
    records::Read(record, reader);
    InitFromSaveData(record);
}
void TimeStamp::Write(ByteWriter& bytes) const {
    records::Write(GetSaveDataObject(), bytes);
}

void TimeStamp::ResetTo(int secondsFromNow) {
    m_timestamp = uint64_t(Now() + secondsFromNow);
}

int TimeStamp::SecondsLeft() const {
    return int(int64_t(m_timestamp) - Now());
}

int TimeStamp::Appointment_GetElapsedCycles(int cycleLengthSeconds, bool makeTimerCurrent) {
    int elapsed = -SecondsLeft();
    if (elapsed < 0) return 0;
    int count = cycleLengthSeconds > 0 ? elapsed / cycleLengthSeconds + 1 : 1;
    if (makeTimerCurrent) Appointment_MakeCurrent(cycleLengthSeconds);
    return count;
}

void TimeStamp::Appointment_MakeCurrent(int cycleLengthSeconds) {
    int elapsed = -SecondsLeft();
    if (elapsed >= 0 && cycleLengthSeconds > 0) ResetTo(cycleLengthSeconds - elapsed % cycleLengthSeconds);
}

std::string TimeStamp::GetDisplayStringOfCountdown(int numberOfSignificantSections) const {
    return Timer::GetDisplayString(float(SecondsLeft()), numberOfSignificantSections);
}

bool TimeStamp::HappenedWithin_Hours(int hours) const {
    int elapsed = -SecondsLeft();
    return elapsed >= 0 && elapsed <= int64_t(hours) * k_SECONDS_IN_HOUR;
}

SaveData_TimeStamp TimeStamp::GetSaveDataObject() const {
    return {m_timestamp};
}

void TimeStamp::InitFromSaveData(const SaveData_TimeStamp& record) {
    m_timestamp = record.m_timestamp;
}
