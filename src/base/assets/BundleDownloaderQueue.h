#pragma once
#include <string>

#include "assets/IBundleMgr.h"
#include "engine/core/Fields.h"
#include "engine/core/List.h"

/// Downloads bundles one at a time. A failed one keeps its place until somebody asks for it again. Downloads
/// that the end of the game interrupted continue at the next start.
class BundleDownloaderQueue : public Object {
public:
    ENUM_IN_CLASS(State, DOWNLOADING, SUCCESS, FAILED)
    struct DownloadStatus {
        std::string BundleName;
        State state = State::DOWNLOADING;
        static void Describe(Fields<DownloadStatus>& fields) {
            fields.Add<&DownloadStatus::BundleName>().Add("State", &DownloadStatus::state);
        }
    };

    static BundleDownloaderQueue& GetInstance();
    void Init(IBundleMgr& manager);

    void StartDownload(const std::string& name);
    bool IsFull() const { return !m_downloading.empty(); }
    /// Downloads that are running or failed, the oldest first.
    const std::vector<DownloadStatus>& GetDownloadingList() const { return m_downloading; }
    /// Continues with what the last run left. Nothing is saved before this call.
    void LoadStatus();

private:
    using Entry = std::vector<DownloadStatus>::iterator;
    Entry Find(const std::string& name);
    void DownloadBundle(const std::string& name);
    void OnBundleStateChange(std::string name, BundleLoadState state);
    void SaveStatus();

    IBundleMgr* m_manager = nullptr;
    std::vector<DownloadStatus> m_downloading;
    List<std::string> m_waiting;
    bool m_isLoaded = false;
};
