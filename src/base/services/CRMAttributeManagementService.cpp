#include "services/CRMAttributeManagementService.h"

#include "core/services/ServiceLocator.h"
#include "engine/core/JsonCodec.h"
#include "save/store/IPersistencyService.h"

namespace {
constexpr const char* k_attributes = "crm_attributes";
IPersistencyService& Store() {
    return ServiceLocator::Instance().GetDependency<IPersistencyService>();
}
}  // namespace

void CRMAttributeManagementService::Awake() {
    m_attributes =
        FromJsonText<Map<std::string, std::string>>(Store().GetString(k_attributes)).value_or(m_attributes);
}

void CRMAttributeManagementService::SetAttribute(const std::string& key, const std::string& value) {
    m_attributes.Set(key, value);
    Store().SetString(k_attributes, ToJson(m_attributes).Text(), true);
}
