#pragma once

/// Shows the progress of a save's transfer.
struct IProgressPanel {
    virtual ~IProgressPanel() = default;
    virtual void Report(float share) = 0;  // 0 to 1
    virtual void ProgressComplete() = 0;   // also after a failure
};
