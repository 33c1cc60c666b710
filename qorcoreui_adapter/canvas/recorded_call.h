#pragma once

#include <tuple>
#include <type_traits>
#include <utility>

#include "qorcoreui_adapter/canvas/op_item.h"
#include "qorcoreui_adapter/canvas/stored_arguments.h"

namespace KIVO::QOR {

/// An item that records a call of the canvas function `OPERATION`. Its constructor takes the
/// arguments of the call:
///     using SaveOpItem = RecordedCall<&PlatformCanvas::Save, OpItem::SAVE_RESTORE>;
template <auto OPERATION, int TYPE = OpItem::DRAW_WITH_PAINT>
class RecordedCall;

template <typename Result, typename... Parameters,
          Result (PlatformCanvas::*OPERATION)(Parameters...), int TYPE>
class RecordedCall<OPERATION, TYPE> : public OpItem {
public:
    explicit RecordedCall(Parameters... arguments)
        : OpItem(TYPE), arguments_(StoredArguments::ToStored(arguments)...) {}

    /// Makes the call now, without recording it.
    static Result Call(PlatformCanvas& canvas, Parameters... arguments) {
        return (canvas.*OPERATION)(arguments...);
    }

    void Processing(PlatformCanvas& canvas) const override {
        std::apply(
            [&](const auto&... stored) {
                (canvas.*OPERATION)(StoredArguments::ToArgument(stored)...);
            },
            arguments_);
    }

    const Brush* GetPaint() const override {
        if constexpr ((std::is_same_v<Parameters, const Brush&> || ...)) {
            return &std::get<Brush>(arguments_);
        } else if constexpr ((std::is_same_v<Parameters, const QORPaint&> || ...)) {
            return &std::get<QORPaint>(arguments_);
        } else {
            return nullptr;
        }
    }

protected:
    std::tuple<std::decay_t<decltype(StoredArguments::ToStored(std::declval<Parameters>()))>...>
        arguments_;
};

/// A RecordedCall that fills a rectangle, and so knows in which area it draws. Not for curves:
/// their smooth edges reach a pixel or two beyond their bounds.
template <auto OPERATION>
class RecordedRectangle : public RecordedCall<OPERATION> {
public:
    using RecordedCall<OPERATION>::RecordedCall;

    bool KeepsWithin(const SkRect& area) const override {
        const auto bounds = [](const auto&... stored) { return GetBounds(stored...); };
        // A paint with a shadow, for example, does not keep to the shape.
        return std::get<Brush>(this->arguments_).KeepsToShape() &&
               area.contains(std::apply(bounds, this->arguments_));
    }

private:
    // One function for each list of stored arguments.
    static SkRect GetBounds(const Rect& rect, const Brush&) { return rect.ToSkRect(); }
    static SkRect GetBounds(const StoredArguments::Bitmap& bitmap, float x, float y, const Brush&) {
        return bitmap.image != nullptr
                   ? SkRect::Make(bitmap.image->GetSkImage()->bounds()).makeOffset(x, y)
                   : SkRect::MakeEmpty();
    }
    static SkRect GetBounds(const StoredArguments::Bitmap&, const Rect& destination, const Brush&) {
        return destination.ToSkRect();
    }
};

/// A recorded call that takes no paint, and so has no alpha that could be changed. While the layer
/// is translucent, `FADED`, a function of the namespace Faded, draws in place of the call.
template <typename Recorded, auto FADED>
class RecordedFading final : public Recorded {
public:
    using Recorded::Recorded;

    void Processing(PlatformCanvas& canvas) const override {
        const float alpha = this->GetLayerAlpha();
        if (alpha >= 1) {
            Recorded::Processing(canvas);
        } else if (alpha > 0) {
            std::apply(
                [&](const auto&... stored) {
                    FADED(canvas, alpha, StoredArguments::ToArgument(stored)...);
                },
                this->arguments_);
        }
    }
};

/// A recorded call that fills a rectangle, rounded or not, or clips to one. `SHAPE`, a
/// function of the namespace SolidShape, returns that rectangle for the stored arguments.
template <typename Recorded, auto SHAPE>
class RecordedSolid final : public Recorded {
public:
    using Recorded::Recorded;

    SkRRect GetSolidShape() const override {
        const bool isClip = this->GetPaint() == nullptr;
        return isClip || this->IsPaintOpaque() ? std::apply(SHAPE, this->arguments_) : SkRRect();
    }
};

}  // namespace KIVO::QOR
