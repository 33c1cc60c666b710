#pragma once

#include <tuple>
#include <type_traits>
#include <utility>

#include "qorcoreui_adapter/canvas/kept_arguments.h"
#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

/// Records a call of one operation of the canvas, and is made from the arguments of that call:
///     using SaveOpItem = RecordedCall<&PlatformCanvas::Save, OpItem::SAVE_RESTORE>;
template <auto OPERATION, int TYPE = OpItem::DRAW_WITH_PAINT>
class RecordedCall;

template <typename Result, typename... Parameters,
          Result (PlatformCanvas::*OPERATION)(Parameters...), int TYPE>
class RecordedCall<OPERATION, TYPE> : public OpItem {
public:
    explicit RecordedCall(Parameters... arguments)
        : OpItem(TYPE), kept_(Kept::ToStored(arguments)...) {}

    /// Makes the call at once, without a record.
    static Result Call(PlatformCanvas& canvas, Parameters... arguments) {
        return (canvas.*OPERATION)(arguments...);
    }

    void Processing(PlatformCanvas& canvas) const override {
        std::apply([&](const auto&... kept) { (canvas.*OPERATION)(Kept::ToArgument(kept)...); },
                   kept_);
    }

    const Brush* GetPaint() const override {
        if constexpr ((std::is_same_v<Parameters, const Brush&> || ...)) {
            return &std::get<Brush>(kept_);
        } else if constexpr ((std::is_same_v<Parameters, const QORPaint&> || ...)) {
            return &std::get<QORPaint>(kept_);
        } else {
            return nullptr;
        }
    }

protected:
    std::tuple<std::decay_t<decltype(Kept::ToStored(std::declval<Parameters>()))>...> kept_;
};

/// A RecordedCall of an operation that fills a rectangle, which tells where it draws. Not for
/// curves: Skia smooths them with a pixel or two beyond their bounds.
template <auto OPERATION>
class RecordedRectangle : public RecordedCall<OPERATION> {
public:
    using RecordedCall<OPERATION>::RecordedCall;

    bool KeepsWithin(const SkRect& area) const override {
        const auto bounds = [](const auto&... kept) { return GetBounds(kept...); };
        return std::get<Brush>(this->kept_).KeepsToShape() &&
               area.contains(std::apply(bounds, this->kept_));
    }

private:
    // By the arguments that the operations keep.
    static SkRect GetBounds(const Rect& rect, const Brush&) { return rect.ToSkRect(); }
    static SkRect GetBounds(const Kept::Bitmap& bitmap, float x, float y, const Brush&) {
        return bitmap.image != nullptr
                   ? SkRect::Make(bitmap.image->GetSkImage()->bounds()).makeOffset(x, y)
                   : SkRect::MakeEmpty();
    }
    static SkRect GetBounds(const Kept::Bitmap&, const Rect& destination, const Brush&) {
        return destination.ToSkRect();
    }
};

/// A recorded call that draws without a paint, and so has no alpha to fade. `FADED` makes the call
/// with an alpha.
template <typename Call, auto FADED>
class RecordedFading final : public Call {
public:
    using Call::Call;

    void Processing(PlatformCanvas& canvas) const override {
        const float alpha = this->GetLayerAlpha();
        if (alpha >= 1) {
            Call::Processing(canvas);
        } else if (alpha > 0) {
            std::apply(
                [&](const auto&... kept) { FADED(canvas, alpha, Kept::ToArgument(kept)...); },
                this->kept_);
        }
    }
};

/// A recorded call that fills a rectangle, rounded or not, or clips to one. `SHAPE` makes that
/// rectangle from the kept arguments.
template <typename Call, auto SHAPE>
class RecordedSolid final : public Call {
public:
    using Call::Call;

    SkRRect GetSolidShape() const override {
        return this->GetPaint() == nullptr || this->IsPaintOpaque() ? std::apply(SHAPE, this->kept_)
                                                                    : SkRRect();
    }
};

}  // namespace KIVO::QOR
