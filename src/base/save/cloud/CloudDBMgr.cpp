#include "save/cloud/CloudDBMgr.h"

#include "core/app/Deployment.h"
#include "engine/core/Log.h"
#include "engine/text/Localization.h"
#include "save/cloud/AliyunOOS.h"
#include "save/cloud/AwsServerDB.h"

namespace {
struct DefaultDB : ICloudDB {
    DateTime requestNetworkTime() override { return DateTime::UtcNow(); }
    Task<CloudAnswer> SaveAll(std::string) override {
        LogError("默认云数据库不支持云备份");
        co_return {.message = Localization::Get("Cloud/NoUpload")};
    }
    Task<CloudAnswer> ReadSaveFile() override {
        co_return {.message = Localization::Get("Cloud/NoDownload")};
    }
};
}  // namespace

CloudDBMgr::CloudDBMgr() : currentDB(Make<DefaultDB>()) {}
void CloudDBMgr::init() {
    if (Deployment::Get().cloudAtSupport)
        currentDB = Make<AwsServerDB>();
    else
        currentDB = Make<AliyunOOS>();
}
