#pragma once

#include "qor/widget/image/ui_image.h"

namespace KIVO::QOR {

/// An image under a type of its own.
class UIImageButton : public UIImage {
    QOR_TYPE(UIImageButton, UIImage)

public:
    UIImageButton() { SetClassName("UIImageButton"); }
};

}  // namespace KIVO::QOR
