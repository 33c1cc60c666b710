#include "qor/device/system_parameters.h"

namespace KIVO::system {

std::string GetParameter(const std::string&, const std::string& defaultValue) {
    return defaultValue;
}

bool GetBoolParameter(const std::string&, bool defaultValue) {
    return defaultValue;
}

bool SetParameter(const std::string&, const std::string&) {
    return false;
}

std::string GetDeviceType() {
    return "stubbed_device";
}

}  // namespace KIVO::system
