#pragma once

#include <string>

namespace KIVO::QOR {

/// Stores the name of the application. The engine itself does not use it.
class AppInfo {
public:
    void SetAppName(const std::string& name) { appName_ = name; }
    std::string GetAppName() const { return appName_; }

private:
    std::string appName_;
};

}  // namespace KIVO::QOR
