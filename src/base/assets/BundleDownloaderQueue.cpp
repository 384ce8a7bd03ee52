#include "assets/BundleDownloaderQueue.h"

#include <algorithm>

#include "core/services/ZoServices.h"
#include "engine/core/JsonCodec.h"
#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_key = "_downloadingStatus";
struct Instance {
    Shared<BundleDownloaderQueue> queue = Make<BundleDownloaderQueue>();
};
void Note(const std::string& text) {
    LogInfo("[队列下载]" + text);
}
}  // namespace

BundleDownloaderQueue& BundleDownloaderQueue::GetInstance() {
    return *Static<Instance>().queue;
}

void BundleDownloaderQueue::Init(IBundleMgr& manager) {
    m_manager = &manager;
    manager.AddBundleLoadedListener({this, &BundleDownloaderQueue::OnBundleStateChange});
}

BundleDownloaderQueue::Entry BundleDownloaderQueue::Find(const std::string& name) {
    return std::ranges::find(m_downloading, name, &DownloadStatus::BundleName);
}

void BundleDownloaderQueue::StartDownload(const std::string& name) {
    if (m_waiting.Contains(name)) return;
    if (Entry entry = Find(name); entry != m_downloading.end()) {
        if (entry->state == State::DOWNLOADING) return;
        m_downloading.erase(entry);
    }
    if (!IsFull()) return DownloadBundle(name);
    Note("超过同时下载上限 [" + name + "] 加入到等待下载队列");
    m_waiting.Add(name);
}

void BundleDownloaderQueue::DownloadBundle(const std::string& name) {
    if (m_manager->IsBundleLoaded(name)) return;
    Note("开始下载[" + name + "]");
    m_downloading.push_back({name});
    SaveStatus();
    m_manager->LoadBundle(name);
}

void BundleDownloaderQueue::OnBundleStateChange(std::string name, BundleLoadState state) {
    if (state != BundleLoadState::Success && state != BundleLoadState::Failed) return;
    Note("下载完成[" + name + "]" + (state == BundleLoadState::Success ? "True" : "False"));
    if (Entry entry = Find(name); entry != m_downloading.end()) {
        entry->state = State::FAILED;
        if (state == BundleLoadState::Success) m_downloading.erase(entry);
    }
    while (!m_waiting.IsEmpty() && !IsFull()) {
        std::string next = m_waiting.First();
        Note("从队列中获取下个加载的存档[" + next + "]");
        m_waiting.RemoveAt(0);
        DownloadBundle(next);
    }
    SaveStatus();
}

void BundleDownloaderQueue::SaveStatus() {
    if (!m_isLoaded) return;
    Note("存档");
    ZoServices::GetDB().SetString(k_key, ToJson(m_downloading).Text());
    ZoServices::GetDB().PersistData();
}

void BundleDownloaderQueue::LoadStatus() {
    m_isLoaded = true;
    std::string text = ZoServices::GetDB().GetString(k_key);
    Note("加载存档数据" + text);
    if (text.empty()) return;
    auto saved = FromJsonText<std::vector<DownloadStatus>>(text);
    if (!saved) LogError("[队列下载]the saved downloads can't be read");
    for (const DownloadStatus& entry : saved.value_or(std::vector<DownloadStatus>())) {
        // Another version of the game may not have it, or may include it.
        if (!m_manager->HasBundle(entry.BundleName) || m_manager->IsBundleLoaded(entry.BundleName)) continue;
        if (entry.state == State::FAILED) {
            Note("从存档添加失败的[" + entry.BundleName + "] 不会自动加载");
            m_downloading.push_back(entry);
            m_manager->SetBundleFailed(entry.BundleName);
        } else {
            Note("从存档下载[" + entry.BundleName + "] 自动下载");
            StartDownload(entry.BundleName);
        }
    }
}
