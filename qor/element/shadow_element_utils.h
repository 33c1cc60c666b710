#pragma once

#include <string>
#include <vector>

namespace KIVO::QOR {

/// Reads the two configuration files of the device for shadows: a switch, and a list of presets.
/// Each file is read at the first call that needs it. If that fails, the next call tries again. UI
/// thread only.
class ShadowElementUtils {
public:
    /// One row for each preset. The values are the texts in the file.
    using Table = std::vector<std::vector<std::string>>;

    static constexpr int SWITCH_UNKNOWN = -1;

    /// Returns 1 for on, 0 for off, or SWITCH_UNKNOWN if there is no switch.
    static int GetShadowFeatureEnable();
    /// Returns the size, the mode and the device for which each preset is meant.
    static const Table& GetDeviceInfoList();
    /// Returns elevation, ambient alpha, spot alpha and translation y of each preset, in the same
    /// order as GetDeviceInfoList.
    static const Table& GetEffectInfoList();

    /// Looks for the files below `folder` instead of the root of the file system, and forgets what
    /// was read before. For tests.
    static void SetRootFolder(const std::string& folder);
};

}  // namespace KIVO::QOR
