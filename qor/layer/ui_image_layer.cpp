#include "qor/layer/ui_image_layer.h"

#include <sstream>
#include <utility>

#include "base/logger.h"
#include "qorcoreui/image/image_decoder_manager.h"

namespace KIVO::QOR {

UIImageLayer::~UIImageLayer() {
    DropImage();
}

// The picture. ------------------------------------------------------------------------------------

void UIImageLayer::SetImage(PlatformBitmap* image) {
    if (image == image_) {
        return;
    }
    DropImage();
    image_ = image;
    if (image == nullptr) {
        LogDebug("Clear Image Layer");
    } else {
        image->GetDestroyNotificator().AddDestroyListener(this);
        image->SetCallBack([layer = SharedDataPointer<UIImageLayer>(this), image] {
            if (layer && layer->image_ == image) {
                layer->SetDirty();
                layer->SetRenderDirty();
            }
        });
    }
    UpdateTask();
}

void UIImageLayer::SetStream(const std::stringstream* stream) {
    if (stream == nullptr) {
        return;
    }
    DropImage();
    pendingDecoder_ = ImageDecoder::Create();
    pendingDecoder_->SetBuffer(stream->view().data(), stream->view().size());
    MakeOwnImage(pendingDecoder_->GetSize());
    decodeWanted_ = true;
    UpdateTask();
}

void UIImageLayer::SetResourceCache(const ImageCache::CacheHandle* handle) {
    if (handle == nullptr || handle->data == nullptr) {
        return;
    }
    // To leave a resource and come back to it would cancel its decode.
    if (resId_ != handle->resId) {
        DropImage();
        MakeOwnImage({});
        resId_ = handle->resId;
    }
    ImageCache* cache = ImageCache::GetInstance();
    image_->SetBitmapData(handle->data);
    if (int width = 0, height = 0; cache->FindImageRawSize(handle->resId, width, height)) {
        image_->SetFakeSize(width, height);
    }
    cache->AddObserverIfNeed(handle->resId, this);
    decodeWanted_ = true;
    UpdateTask();
}

void UIImageLayer::OnDestroy(const PlatformBitmap* /*image*/) {
    image_ = nullptr;
    if (RenderTaskImageLayer* task = GetTask()) {
        task->SetImage(nullptr);
    }
}

void UIImageLayer::DropImage() {
    CancelImageDecode();
    if (resId_.has_value()) {
        ImageCache::GetInstance()->RemoveObserverIfNeed(*resId_, this);
        resId_.reset();
    }
    if (image_ != nullptr) {
        image_->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    image_ = nullptr;
    ownImage_.reset();
}

void UIImageLayer::MakeOwnImage(const SizeT<int>& rawSize) {
    ownImage_ = std::make_unique<PlatformBitmap>();
    ownImage_->SetFakeSize(rawSize.width, rawSize.height);
    image_ = ownImage_.get();
}

// Its place. --------------------------------------------------------------------------------------

void UIImageLayer::SetCornerRadius(float radius) {
    if (radius < 0) {
        return;
    }
    const BorderRadius corner{radius, radius};
    Change(border_, Border{corner, corner, corner, corner});
}

void UIImageLayer::SetCornerRadii(const float* radii, int count) {
    if (radii == nullptr || count != 8) {
        return;
    }
    Change(border_, Border{{radii[0], radii[1]},
                           {radii[2], radii[3]},
                           {radii[4], radii[5]},
                           {radii[6], radii[7]}});
}

void UIImageLayer::FillTask(RenderTaskImageLayer& task) {
    task.SetClipDirection(clipDirection_);
    task.SetClipGravity(clipGravity_);
    task.SetScaleMode(scaleMode_);
    task.SetLayoutRtlFlag(layoutRtl_);
    task.SetBorder(border_);
    task.SetImage(image_);
}

// Decoding. ---------------------------------------------------------------------------------------

bool UIImageLayer::Update(bool force, const RectT<int>* clip) {
    const bool moved = UILayer::Update(force, clip);
    StartImageDecode();
    return moved;
}

void UIImageLayer::StartImageDecode() {
    const ImageCache::Placement placement{
        {GetWidth(), GetHeight()}, scaleMode_, clipGravity_, clipDirection_};
    if (!decodeWanted_ || !placement.HasArea()) {
        return;
    }
    decodeWanted_ = false;
    if (resId_.has_value()) {
        ImageCache::GetInstance()->StartDecodeIfNeed(*resId_, placement);
        return;
    }
    auto task = std::make_shared<DecodeTask>(static_cast<int64_t>(GetId()));
    task->info = placement.ToDecodeInfo(image_->GetSize());
    task->callback = [this](auto& decoder) { DecodeFinish(decoder); };
    task->decoder = std::move(pendingDecoder_);
    decoding_ = true;
    ImageDecoderManager::GetInstance()->AddDecodeTask(task);
}

void UIImageLayer::CancelImageDecode() {
    decodeWanted_ = false;
    pendingDecoder_.reset();
    if (!std::exchange(decoding_, false)) {
        return;
    }
    // In this order: once the queue has let go of the layer, no further message is posted.
    ImageDecoderManager::GetInstance()->RemoveTaskByKey(static_cast<int64_t>(GetId()));
    if (const std::shared_ptr<ThreadLooperMessage> message = ResetMessageHandler()) {
        director_->RemoveFromUIThread(message);
    }
}

void UIImageLayer::DecodeFinish(std::unique_ptr<ImageDecoder>& decoder) {
    if (director_ == nullptr) {
        return;
    }
    auto result = std::make_shared<std::unique_ptr<ImageDecoder>>(std::move(decoder));
    std::lock_guard lock(mutex_);
    postedMessage_ = director_->PostUIThread([this, result] { SetDecodeResult(*result); });
}

void UIImageLayer::SetDecodeResult(const std::unique_ptr<ImageDecoder>& decoder) {
    ResetMessageHandler();
    decoding_ = false;
    image_->SetImageFromDecoder(decoder);
    UpdateTask();
}

std::shared_ptr<ThreadLooperMessage> UIImageLayer::ResetMessageHandler() {
    std::lock_guard lock(mutex_);
    return std::exchange(postedMessage_, nullptr);
}

}  // namespace KIVO::QOR
