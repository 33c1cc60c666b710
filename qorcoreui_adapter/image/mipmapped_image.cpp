#include "qorcoreui_adapter/image/mipmapped_image.h"

namespace KIVO::QOR {

sk_sp<SkImage> MipmappedImage::GetWithMipmaps() const {
    std::lock_guard<std::mutex> lock(mutex_);
    const uint64_t version = source_ != nullptr ? source_->GetVersion() : 0;
    if (mipmapped_ == nullptr || version != version_) {
        version_ = version;
        mipmapped_ = image_->withDefaultMipmaps();
    }
    return mipmapped_;
}

}  // namespace KIVO::QOR
