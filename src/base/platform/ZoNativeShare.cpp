#include "platform/ZoNativeShare.h"

#include "engine/core/Text.h"
#include "engine/platform/Device.h"
#include "engine/text/Codecs.h"

void ZoNativeShare::Share(std::string_view text) {
    Device::OpenAddress("mailto:?body=" + Replaced(EscapeUrl(text), "+", "%20"));
}
