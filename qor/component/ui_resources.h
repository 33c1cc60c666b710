#pragma once

namespace KIVO::QOR {

/// The resources of one component. The desktop has none.
class UIResources {
public:
    virtual ~UIResources() = default;
};

}  // namespace KIVO::QOR
