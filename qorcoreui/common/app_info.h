#pragma once

#include <string>

namespace KIVO::QOR {

/// What the engine knows of the application that it serves.
class AppInfo {
public:
    void SetAppName(const std::string& name) { appName_ = name; }
    std::string GetAppName() const { return appName_; }

private:
    std::string appName_;
};

}  // namespace KIVO::QOR
