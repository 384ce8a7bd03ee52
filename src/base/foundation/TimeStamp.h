#pragma once
#include <cstdint>
#include <string>

class ByteWriter;
class ZoBinaryReader;
struct SaveData_TimeStamp;

/// A moment in whole seconds since 1970, by the device's clock.
class TimeStamp {
public:
    static constexpr int k_SECONDS_IN_WEEK = 604800, k_SECONDS_IN_DAY = 86400, k_SECONDS_IN_HOUR = 3600;

    explicit TimeStamp(int secondsFromNow = 0) { ResetTo(secondsFromNow); }
    explicit TimeStamp(const SaveData_TimeStamp& record) { InitFromSaveData(record); }
    explicit TimeStamp(ZoBinaryReader& reader);  // reads what `Write` wrote
    static TimeStamp Current() { return TimeStamp(); }

    void SetToNow() { ResetTo(0); }
    void ResetTo(int secondsFromNow);
    uint64_t Seconds() const { return m_timestamp; }

    static int GetElapsedSecondsSince(TimeStamp stamp) { return -stamp.SecondsLeft(); }
    int SecondsLeft() const;  // negative if it has passed
    bool Going() const { return SecondsLeft() > 0; }
    bool Done() const { return SecondsLeft() < 1; }

    /// How many appointments have passed, with one per cycle and the stamp itself as the first; 0 while that
    /// is in the future.
    int Appointment_GetElapsedCycles(int cycleLengthSeconds, bool makeTimerCurrent);
    /// Moves a stamp in the past to the next appointment.
    void Appointment_MakeCurrent(int cycleLengthSeconds);

    std::string GetDisplayStringOfCountdown(int numberOfSignificantSections = 3) const;
    bool HappenedWithin_Hours(int hours) const;
    bool HappenedWithin_Days(int days) const { return HappenedWithin_Hours(days * 24); }

    SaveData_TimeStamp GetSaveDataObject() const;
    void InitFromSaveData(const SaveData_TimeStamp& record);
    void Write(ByteWriter& bytes) const;

private:
    uint64_t m_timestamp = 0;
};
