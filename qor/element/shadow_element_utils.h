#pragma once

#include <string>
#include <vector>

namespace KIVO::QOR {

/// Reads the device's two shadow files when they are first asked for, and again at each call until
/// that has succeeded. For the UI thread.
class ShadowElementUtils {
public:
    /// One row a preset, with the texts as they stand in the file.
    using Table = std::vector<std::vector<std::string>>;

    static constexpr int SWITCH_UNKNOWN = -1;

    /// 1 on, 0 off, or SWITCH_UNKNOWN.
    static int GetShadowFeatureEnable();
    /// What each preset is meant for: size, mode and device.
    static const Table& GetDeviceInfoList();
    /// In the same order: elevation, ambient alpha, spot alpha and translation y.
    static const Table& GetEffectInfoList();

    /// Looks for the files below this folder in place of the file system's root, and forgets what
    /// was read.
    static void SetRootFolder(const std::string& folder);
};

}  // namespace KIVO::QOR
