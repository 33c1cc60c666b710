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
        : OpItem(TYPE), kept_(Kept::Keep(arguments)...) {}

    /// Makes the call at once, without a record.
    static Result Call(PlatformCanvas& canvas, Parameters... arguments) {
        return (canvas.*OPERATION)(arguments...);
    }

    void Processing(PlatformCanvas& canvas) const override {
        std::apply([&](const auto&... kept) { (canvas.*OPERATION)(Kept::Give(kept)...); }, kept_);
    }

    const QORPaint* GetPaint() const override {
        if constexpr ((std::is_same_v<Parameters, const QORPaint&> || ...)) {
            return &std::get<QORPaint>(kept_);
        } else {
            return nullptr;
        }
    }

private:
    std::tuple<std::decay_t<decltype(Kept::Keep(std::declval<Parameters>()))>...> kept_;
};

}  // namespace KIVO::QOR
