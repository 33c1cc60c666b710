#include "qor/layer/image_resource.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <utility>

#include "qor/layer/image_cache.h"
#include "qor/layer/ui_image_layer.h"
#include "qorcoreui/image/image_decoder_manager.h"
#include "qorcoreui/task/scale_mode_calculater.h"
#include "qorcoreui_adapter/image/bitmap_data.h"
#include "qorcoreui_adapter/image/image_decoder.h"
#include "qorcoreui_adapter/surface/scale_render_buffer.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

namespace {

/// A picture with at most this many pixels may be used at any smaller size.
constexpr int64_t SMALL_PICTURE = 256 * 256;
/// A larger picture may have at most this many times the pixels that are needed.
constexpr int64_t MAX_PIXEL_RATIO = 16;

int64_t CountPixels(const SizeT<int>& size) {
    return static_cast<int64_t>(size.width) * size.height;
}

/// Returns how many pixels to decode for `length` pixels of a picture that has `pictureLength`, and
/// is drawn with `drawnLength`.
int PixelsFor(int length, int pictureLength, double drawnLength) {
    // Without the 0.01, a rounding error could add a pixel.
    const double needed = std::ceil(length * drawnLength / pictureLength - 0.01);
    return std::max(static_cast<int>(std::min<double>(length, needed)), 1);
}

/// Returns whether `pixels` decoded pixels for a part of `length` are at least as sharp as
/// `wantedPixels` for a part of `wantedLength`.
bool IsAsSharp(int pixels, int length, int wantedPixels, int wantedLength) {
    return static_cast<int64_t>(pixels) * wantedLength >=
           static_cast<int64_t>(wantedPixels) * length;
}

}  // namespace

// What is decoded. --------------------------------------------------------------------------------

ImageDetail ImageDetail::For(const SizeT<int>& picture,
                             const RenderTaskImageLayer::PlacementRules& rules, float zoom,
                             bool clips) {
    // If the window scales the area down, it still gets the pixels for its own size.
    const ScaleRenderBuffer& output = ScaleRenderBuffer::GetInstance();
    const double enlargement = std::max(zoom * std::max(output.scaleX, output.scaleY), 1.0f);
    const Rect content = rules.GetPlace(picture).content;
    RectT<int> part(0, 0, picture.width, picture.height);
    // A picture in its own size may be far larger than the visible part.
    const bool inOwnSize = rules.scaleMode == ScaleModeCalculater::NONE ||
                           rules.scaleMode == ScaleModeCalculater::CENTER;
    if (inOwnSize && clips) {
        part = part.IntersectRect(
            {-TruncToInt(content.x), -TruncToInt(content.y), rules.area.width, rules.area.height});
    }
    return {part,
            {PixelsFor(part.width, picture.width, content.width * enlargement),
             PixelsFor(part.height, picture.height, content.height * enlargement)}};
}

bool ImageDetail::Suits(const ImageDetail& wanted) const {
    const int64_t pixels = CountPixels(size);
    return part.Contains(wanted.part) &&
           IsAsSharp(size.width, part.width, wanted.size.width, wanted.part.width) &&
           IsAsSharp(size.height, part.height, wanted.size.height, wanted.part.height) &&
           (pixels <= SMALL_PICTURE || pixels <= MAX_PIXEL_RATIO * CountPixels(wanted.size));
}

// The resource. -----------------------------------------------------------------------------------

ImageResource::ImageResource(std::string_view encoded)
    : decoder_(ImageDecoder::Create()), encodedSize_(encoded.size()) {
    decoder_->SetBuffer(encoded.data(), encoded.size());
    size_ = decoder_->GetSize();
}

ImageResource::~ImageResource() {
    CancelDecode();
}

ImageResource::PicturePtr ImageResource::FindPicture(const ImageDetail& wanted) const {
    for (const std::weak_ptr<const Picture>& link : pictures_) {
        const PicturePtr picture = link.lock();
        if (picture != nullptr && picture->detail.Suits(wanted)) {
            return picture;
        }
    }
    return nullptr;
}

ImageResource::PicturePtr ImageResource::GetLastPicture() const {
    const auto last = std::find_if(pictures_.rbegin(), pictures_.rend(),
                                   [](const auto& picture) { return !picture.expired(); });
    return last != pictures_.rend() ? last->lock() : nullptr;
}

bool ImageResource::Decode(const ImageDetail& detail) {
    QORUIDirector* director = QORUIDirector::InstanceForThread();
    if (decoder_ == nullptr || director == nullptr) {
        return false;
    }
    auto task = std::make_shared<DecodeTask>(static_cast<int64_t>(id_.Get()));
    task->info = {.sourceSize = size_, .targetSize = detail.size, .part = detail.part};
    task->decoder = std::move(decoder_);
    // The callback has only a weak link: the resource must not be destroyed on the decoding thread.
    task->callback = [director, detail, link = weak_from_this()](auto& decoder) {
        // The task for the UI thread has to be copyable, so it can't hold the decoder itself.
        const auto result = std::make_shared<std::unique_ptr<ImageDecoder>>(std::move(decoder));
        director->PostUIThread([detail, link, result] {
            if (const std::shared_ptr<ImageResource> resource = link.lock()) {
                resource->TakeResult(std::move(*result), detail);
            }
        });
    };
    ImageDecoderManager::GetInstance()->AddDecodeTask(task);
    return true;
}

void ImageResource::TakeResult(std::unique_ptr<ImageDecoder> decoder, const ImageDetail& detail) {
    if (decoder->GetImage() == nullptr) {
        ImageCache::GetInstance()->ForgetUndecoded(*this);
        return;
    }
    const auto picture =
        std::make_shared<Picture>(BitmapData::Create(/*pixelMap=*/nullptr), detail);
    picture->data->SetImageFromDecoder(decoder);
    decoder->SetBuffer(nullptr, /*size=*/0);  // drops the decoded image, but not the encoded bytes
    decoder_ = std::move(decoder);
    std::erase_if(pictures_, [](const auto& old) { return old.expired(); });
    pictures_.push_back(picture);
    ImageCache::GetInstance()->Keep(*this, picture);
    // A layer may cause a frame at once, in which other layers are destroyed.
    const std::vector<SharedDataPointer<UIImageLayer>> layers(layers_.begin(), layers_.end());
    for (const SharedDataPointer<UIImageLayer>& layer : layers) {
        if (layer) {
            layer->OnPictureDecoded();
        }
    }
}

void ImageResource::RemoveLayer(UIImageLayer& layer) {
    std::erase(layers_, &layer);
    if (layers_.empty() && !IsReady()) {
        CancelDecode();
        ImageCache::GetInstance()->ForgetUndecoded(*this);
    }
}

void ImageResource::CancelDecode() {
    if (decoder_ == nullptr) {  // a task may still have it
        ImageDecoderManager::GetInstance()->RemoveTaskByKey(static_cast<int64_t>(id_.Get()));
    }
}

}  // namespace KIVO::QOR
