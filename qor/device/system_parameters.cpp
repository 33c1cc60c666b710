#include "qor/device/system_parameters.h"

namespace KIVO::system {

std::string GetParameter(const std::string&, const std::string& def) {
    return def;
}

bool GetBoolParameter(const std::string&, bool def) {
    return def;
}

bool SetParameter(const std::string&, const std::string&) {
    return false;
}

std::string GetDeviceType() {
    return "stubbed_device";
}

}  // namespace KIVO::system
