#include "assets/BundleOperation.h"

#include "assets/TickMgr.h"
#include "engine/core/Log.h"
#include "engine/text/Format.h"

void BundleOperation::AddCallback(const IAssetBundleLoader::Loaded& callback) {
    if (IsCompleted())
        callback(BundleName, m_bundle);
    else
        m_callbacks.Add(callback);
}

void BundleOperation::Cancel() {
    if (!IsCompleted()) End(State::Canceled, nullptr);
}

Task<> BundleOperation::Run() {
    co_await m_load->Done();
    Shared<Bundle> bundle = m_load->Result();
    if (bundle)
        LogInfo("加载" + BundleName + "成功");
    else
        LogError(Format("加载资源{0}失败{1} : {2}", m_load->Address(), m_load->Error(), m_load->Progress()));
    if (m_state == State::Loading)
        End(State::Complete, bundle);
    else if (bundle)
        bundle->Unload(true);
}

void BundleOperation::End(State state, Shared<Bundle> bundle) {
    m_state = state;
    m_bundle = std::move(bundle);
    if (Ref<TickMgr> ticks = TickMgr::Instance()) ticks->RemoveTick(BundleName);
    m_callbacks.CallEach("BundleOperation", BundleName, m_bundle);
    m_callbacks.Clear();
}
