#include "qor/element/pixel_map_element.h"

#include <string_view>

#include "base/logger.h"
#include "base/ref_base.h"
#include "platform/image/image_source.h"
#include "qor/element/ui_outline.h"
#include "qorcoreui/image/image_decoder_manager.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {
namespace {

std::unique_ptr<Media::PixelMap> DecodeAtOnce(std::unique_ptr<std::stringstream> stream) {
    uint32_t error = Media::SUCCESS;
    const auto source = Media::ImageSource::CreateImageSource(std::move(stream), {}, error);
    if (source == nullptr) {
        LogError("CreateImageSource error %d", static_cast<int>(error));
        LogError("CreateImageSource return nullptr");
        return nullptr;
    }
    std::unique_ptr<Media::PixelMap> pixelMap = source->CreatePixelMap(0, {}, error);
    if (pixelMap == nullptr) {
        LogError("CreatePixelMap error %d", static_cast<int>(error));
        LogError("CreatePixelMap return nullptr");
    }
    return pixelMap;
}

/// Runs `task` on the UI thread, if the element still exists then.
template <typename Task>
void PostTo(QORUIDirector& director, const SharedDataPointer<Element>& element, Task task) {
    director.PostUIThread([element, task] {
        if (element) {
            task(static_cast<PixelMapElement&>(*element));
        }
    });
}

}  // namespace

void PixelMapElement::PixelMapElementSharedProps::CopyFrom(const PixelMapElementSharedProps& from) {
    SetAutoMirror(from.GetAutoMirror());
    filterBitmap = from.filterBitmap;
    antiAlias = from.antiAlias;
    alignment = from.alignment;
    horizontalTileMode = from.horizontalTileMode;
    verticalTileMode = from.verticalTileMode;
    scaledWidth = from.scaledWidth;
    scaledHeight = from.scaledHeight;
    bitmap.Copy(from.bitmap);
}

PixelMapElement::PixelMapElement(Media::PixelMap* pixelMap) {
    GetBitmap().CreateBitmapData(pixelMap);
}

PixelMapElement::PixelMapElement(std::unique_ptr<std::stringstream> stream, bool decodeNow) {
    if (decodeNow) {
        GetBitmap().CreateBitmapData(DecodeAtOnce(std::move(stream)).release());
        return;
    }
    stream_ = std::move(stream);
    director_ = QORUIDirector::InstanceForThread();
}

PixelMapElement::~PixelMapElement() {
    if (decoding_) {
        ImageDecoderManager::GetInstance()->RemoveTaskByKey(static_cast<int64_t>(GetId()));
    }
}

PixelMapElement::PixelMapElementSharedProps* PixelMapElement::SetSharedProps(
    PixelMapElementSharedProps* props, bool copy) {
    // New defaults that replace the element's own properties keep the pixel map.
    const StrongPtr<Media::PixelMap> keptPixelMap(
        props == nullptr && props_.UsesOwn() ? GetPixelMap() : nullptr);
    if (!props_.ReplaceProps(props, copy)) {
        return props;  // they are in use already
    }
    PixelMapElementSharedProps* inUse = props_.Get();
    inUse->bitmap.CreateBitmapData(keptPixelMap.Get());  // does nothing for null
    Invalidate();
    return inUse;
}

bool PixelMapElement::HasPixels() const {
    return GetPixelMap() != nullptr || GetBitmap().GetSkImage() != nullptr;
}

void PixelMapElement::RequestDecode() const {
    if (!NeedsDecode()) {
        return;
    }
    auto* self = const_cast<PixelMapElement*>(this);  // decoding does not change the picture
    if (director_ == nullptr || director_->IsUIThread()) {
        self->DecodeIfNeeded();
        return;
    }
    PostTo(*director_, self, [](PixelMapElement& element) { element.DecodeIfNeeded(); });
}

void PixelMapElement::DecodeIfNeeded() {
    if (!NeedsDecode()) {
        return;
    }
    auto task = std::make_shared<DecodeTask>(static_cast<int64_t>(GetId()));
    const std::string_view bytes = stream_->view();
    task->decoder = ImageDecoder::Create();
    task->decoder->SetBuffer(bytes.data(), bytes.size());
    const SizeT<int> size = task->decoder->GetSize();
    GetBitmap().SetFakeSize(size.width, size.height);  // known before there are pixels
    decoding_ = true;
    if (director_ == nullptr) {
        return;  // never decoded: there is no UI thread to which the result could be posted
    }
    task->info = {.gravity = ImageGravity::CENTER, .sourceSize = size, .targetSize = size};
    // The decoding thread only passes `element` on. It must not use it: the UI thread may destroy
    // the element at any time.
    task->callback = [director = director_, element = SharedDataPointer<Element>(this)](
                         std::unique_ptr<ImageDecoder>& decoder) {
        const auto result = std::make_shared<std::unique_ptr<ImageDecoder>>(std::move(decoder));
        PostTo(*director, element,
               [result](PixelMapElement& element) { element.SetDecodeResult(*result); });
    };
    ImageDecoderManager::GetInstance()->AddDecodeTask(task);
}

void PixelMapElement::SetDecodeResult(const std::unique_ptr<ImageDecoder>& decoder) {
    decoding_ = false;
    if (decoder->GetImage() == nullptr) {
        stream_.reset();  // the bytes can't be decoded, and are not tried again
    }
    if (!HasPixels()) {  // the element may have got another picture meanwhile
        GetBitmap().SetImageFromDecoder(decoder);
    }
    Invalidate();
}

void PixelMapElement::DisposeBitmap() {
    // Pixels from the decoding thread are not in a pixel map, and can be decoded again.
    if (stream_ != nullptr && GetPixelMap() == nullptr) {
        GetBitmap().ClearBitmapData();
    }
}

void PixelMapElement::SetTileMode(int horizontal, int vertical) {
    SetHorizontalTileMode(horizontal);
    SetVerticalTileMode(vertical);
}

int PixelMapElement::GetOptimalWidth() const {
    RequestDecode();
    return GetScaledWidth() != 0 ? GetScaledWidth() : GetBitmap().GetWidth();
}

int PixelMapElement::GetOptimalHeight() const {
    RequestDecode();
    return GetScaledHeight() != 0 ? GetScaledHeight() : GetBitmap().GetHeight();
}

RectT<int> PixelMapElement::GetBounds() const {
    const Media::PixelMap* pixelMap = GetPixelMap();
    if (pixelMap == nullptr || bounds_ != DEFAULT_BOUNDS_RECT) {
        return bounds_;
    }
    return {0, 0, pixelMap->GetWidth(), pixelMap->GetHeight()};
}

void PixelMapElement::GetOutLine(UIOutLine& outline) const {
    const RectT<int> bounds = GetBounds();
    const Media::PixelMap* pixelMap = GetPixelMap();
    const bool opaque = pixelMap != nullptr && pixelMap->GetAlphaType() == Media::AlphaType::OPAQUE;
    outline.SetRect(bounds.x, bounds.y, bounds.Right(), bounds.Bottom());
    outline.SetAlpha(opaque ? GetAlpha() : 0);
}

}  // namespace KIVO::QOR
