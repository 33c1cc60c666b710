/*
 * Passes calls on to a BitmapData, which may be absent, and remembers a size for the time without
 * an image. Pixel maps and decoded images go into that data, and GetSize asks it for the image
 * first. Replacing the content of the data affects all bitmaps that share it, while the remembered
 * size and the callback belong to one bitmap.
 */
#include "qorcoreui_adapter/image/platform_bitmap.h"

#include "base/call_if_set.h"
#include "qorcoreui_adapter/image/qor_bitmap_skia.h"

namespace KIVO::QOR {

PlatformBitmap::PlatformBitmap(Media::PixelMap* pixelMap) {
    CreateBitmapData(pixelMap);
}

PlatformBitmap::PlatformBitmap(const RenderEngine* engine, unsigned textureId)
    : data_(std::make_shared<QORBitmapSkia>(engine, textureId)) {}

// `data_` is still null here, so Copy gives this bitmap a BitmapData of its own, or none if
// `other` has none.
PlatformBitmap::PlatformBitmap(const PlatformBitmap& other) {
    Copy(other);
}

PlatformBitmap& PlatformBitmap::operator=(const PlatformBitmap& other) {
    if (this != &other) {
        data_.reset();  // Copy would change the image of all bitmaps that share the data
        Copy(other);
    }
    return *this;
}

void PlatformBitmap::CreateBitmapData(Media::PixelMap* pixelMap) {
    if (pixelMap == nullptr) {
        return;
    }
    data_ = BitmapData::Create(pixelMap);
    // GetSize returns this size if the engine can't draw the pixel map, and so has no image of it.
    SetFakeSize(pixelMap->GetWidth(), pixelMap->GetHeight());
}

void PlatformBitmap::SetPixelMap(Media::PixelMap* pixelMap) {
    if (data_ == nullptr) {
        // If `pixelMap` is null too, this changes nothing, and the bitmap keeps its fake size. The
        // callback is called all the same.
        CreateBitmapData(pixelMap);
    } else {
        data_->ResetPixelMap(pixelMap);
        SetFakeSize(pixelMap == nullptr ? 0 : pixelMap->GetWidth(),
                    pixelMap == nullptr ? 0 : pixelMap->GetHeight());
    }
    CallIfSet(callback_);
}

void PlatformBitmap::SetImageFromDecoder(const std::unique_ptr<ImageDecoder>& decoder) {
    if (decoder == nullptr) {
        return;
    }
    if (data_ == nullptr) {
        data_ = BitmapData::Create(/*pixelMap=*/nullptr);
    }
    data_->SetImageFromDecoder(decoder);
    // Without a decoded image the fake size becomes 0 x 0, so that the size of an earlier picture
    // doesn't linger.
    const sk_sp<SkImage> image = GetSkImage();
    SetFakeSize(image == nullptr ? 0 : image->width(), image == nullptr ? 0 : image->height());
}

SizeT<int> PlatformBitmap::GetSize() const {
    // Fetches the image once, so that width and height belong to the same image even if another
    // thread replaces it meanwhile.
    const sk_sp<SkImage> image = GetSkImage();
    if (image == nullptr) {
        return {fakeWidth_, fakeHeight_};
    }
    return {image->width(), image->height()};
}

Media::PixelMap* PlatformBitmap::GetPixelMap() const {
    return data_ == nullptr ? nullptr : data_->GetPixelMap();
}

std::shared_ptr<const MipmappedImage> PlatformBitmap::GetImage() const {
    return data_ == nullptr ? nullptr : data_->GetImage();
}

sk_sp<SkImage> PlatformBitmap::GetSkImage() const {
    return data_ == nullptr ? nullptr : data_->GetSkImage();
}

void PlatformBitmap::Copy(const PlatformBitmap& other) {
    SetFakeSize(other.fakeWidth_, other.fakeHeight_);
    if (other.data_ == nullptr) {
        // The present image stays, and hides the fake size that was just taken over.
        return;
    }
    if (data_ == nullptr) {
        data_ = BitmapData::Create(/*pixelMap=*/nullptr);
    }
    data_->Copy(*other.data_);
}

void PlatformBitmap::SetFakeSize(int width, int height) {
    fakeWidth_ = width;
    fakeHeight_ = height;
}

void PlatformBitmap::UploadTexture() {
    if (data_ != nullptr) {
        data_->UploadTexture();
    }
}

}  // namespace KIVO::QOR
