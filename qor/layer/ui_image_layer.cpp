#include "qor/layer/ui_image_layer.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "base/clock.h"
#include "base/logger.h"
#include "base/numbers.h"

namespace KIVO::QOR {

namespace {

/// A layer that needs another picture within this time is probably growing. The picture is then
/// decoded for twice the width and height, so that not every frame needs a new one.
constexpr int64_t GROWING_NS = 500'000'000;

}  // namespace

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
        // Called when the bitmap gets new pixels. A bitmap has a single callback, so this one
        // serves all layers that show the bitmap. Only they are destroy listeners of a bitmap.
        image->SetCallBack([image] {
            for (auto* listener : image->GetDestroyNotificator().GetListeners()) {
                auto* layer = static_cast<UIImageLayer*>(listener);
                layer->SetDirty();
                layer->SetRenderDirty();
            }
        });
    }
    UpdateTask();
}

void UIImageLayer::SetStream(const std::stringstream* stream) {
    if (stream != nullptr) {
        ShowResource(std::make_shared<ImageResource>(stream->view()));
    }
}

void UIImageLayer::SetResourceCache(const ImageCache::CacheHandle* handle) {
    // Setting the same resource again must not remove it first: that could cancel its decode.
    if (handle != nullptr && handle->data != nullptr && handle->data != resource_) {
        ShowResource(handle->data);
    }
}

void UIImageLayer::ShowResource(std::shared_ptr<ImageResource> resource) {
    DropImage();
    resource_ = std::move(resource);
    resource_->AddLayer(*this);
    // The bitmap has no pixels yet. Until it gets some, GetSize returns the fake size.
    ownImage_ = std::make_unique<PlatformBitmap>();
    ownImage_->SetFakeSize(resource_->GetSize().width, resource_->GetSize().height);
    image_ = ownImage_.get();
    UpdateTask();
}

SizeT<int> UIImageLayer::GetPictureSize() const {
    if (resource_ != nullptr) {
        return resource_->GetSize();
    }
    return image_ != nullptr ? image_->GetSize() : SizeT<int>();
}

void UIImageLayer::OnDestroy(const PlatformBitmap* /*image*/) {
    image_ = nullptr;
    if (RenderTaskImageLayer* task = GetTask()) {
        task->SetImage(nullptr);
    }
}

void UIImageLayer::DropImage() {
    picture_.reset();
    lastDecodeNs_.reset();
    if (const std::shared_ptr<ImageResource> resource = std::exchange(resource_, nullptr)) {
        resource->RemoveLayer(*this);
    }
    if (image_ != nullptr) {
        image_->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    image_ = nullptr;
    ownImage_.reset();
}

// The place of the picture. -----------------------------------------------------------------------

void UIImageLayer::SetCornerRadius(float radius) {
    if (radius < 0) {
        return;
    }
    const BorderRadius corner{radius, radius};
    Change(border_, Border{corner, corner, corner, corner});
}

void UIImageLayer::SetCornerRadii(const float* radii, int count) {
    if (radii == nullptr || count != 8) {  // two radii for each corner
        return;
    }
    Change(border_, Border{{radii[0], radii[1]},
                           {radii[2], radii[3]},
                           {radii[4], radii[5]},
                           {radii[6], radii[7]}});
}

void UIImageLayer::FillTask(RenderTaskImageLayer& task) {
    if (picture_ == nullptr && resource_ != nullptr) {
        picture_ = resource_->GetLastPicture();  // without a window, Update does not choose one
    }
    if (picture_ != nullptr) {
        ownImage_->SetBitmapData(picture_->data);
    }
    task.SetClipDirection(placementRules_.clipDirection);
    task.SetClipGravity(placementRules_.clipGravity);
    task.SetScaleMode(placementRules_.scaleMode);
    task.SetLayoutRtlFlag(placementRules_.layoutRtl);
    task.SetCornerRadii(border_);
    task.SetClipFlag(NeedClip());
    task.SetImage(image_);
    task.SetPart(GetPictureSize(), picture_ != nullptr ? picture_->detail.part : RectT<int>());
}

ImageCache::PlacementRules UIImageLayer::GetPlacementRules() const {
    ImageCache::PlacementRules rules = placementRules_;
    rules.area = {GetWidth(), GetHeight()};
    return rules;
}

// Decoding. ---------------------------------------------------------------------------------------

bool UIImageLayer::Update(bool force, const RectT<int>* clip) {
    const bool isPositionComputed = UILayer::Update(force, clip);
    RenderTaskImageLayer* task = GetTask();
    if (task != nullptr && (ChoosePicture() || task->IsClipped() != NeedClip())) {
        FillTask(*task);
        SetDirty();  // to be drawn in this frame
    }
    return isPositionComputed;
}

void UIImageLayer::OnPictureDecoded() {
    if (GetTask() != nullptr && ChoosePicture()) {
        UpdateTask();
    }
}

bool UIImageLayer::ChoosePicture() {
    const ImageCache::PlacementRules rules = GetPlacementRules();
    if (resource_ == nullptr || resource_->GetSize() == SizeT<int>() || !rules.HasArea()) {
        return false;
    }

    // 1. Keep the present picture, or use another that is decoded already.
    const float zoom = GetGeometory().absMatrix.getMaxScale();
    const auto getDetailFor = [&](const ImageCache::PlacementRules& shownRules) {
        return ImageDetail::For(resource_->GetSize(), shownRules, zoom, NeedClip());
    };
    const ImageDetail wanted = getDetailFor(rules);
    if (picture_ != nullptr && picture_->detail.Suits(wanted)) {
        return false;
    }
    if (ImageResource::PicturePtr suitable = resource_->FindPicture(wanted)) {
        picture_ = std::move(suitable);
        return true;
    }

    // 2. Decode a new one.
    const int64_t now = SteadyClock::NowNs();
    ImageCache::PlacementRules decodedRules = rules;
    if (lastDecodeNs_.has_value() && now - *lastDecodeNs_ < GROWING_NS) {
        decodedRules.area = {SaturatedInt(int64_t{2} * rules.area.width),
                             SaturatedInt(int64_t{2} * rules.area.height)};
    }
    if (resource_->Decode(getDetailFor(decodedRules))) {
        lastDecodeNs_ = now;
    }

    // 3. Until that is decoded, keep the present picture, or else show the last decoded one.
    if (picture_ != nullptr) {
        return false;
    }
    picture_ = resource_->GetLastPicture();
    return picture_ != nullptr;
}

}  // namespace KIVO::QOR
