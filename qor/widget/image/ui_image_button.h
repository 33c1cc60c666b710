#pragma once

#include "qor/widget/image/ui_image.h"

namespace KIVO::QOR {

/// A UIImage with a type and a class name of its own. It behaves like any other.
class UIImageButton : public UIImage {
    QOR_TYPE(UIImageButton, UIImage)

public:
    UIImageButton() { SetClassName("UIImageButton"); }
};

}  // namespace KIVO::QOR
