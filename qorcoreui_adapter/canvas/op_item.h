#pragma once

#include <atomic>
#include <optional>

#include "base/mem_allocater.h"
#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

/// One recorded canvas call. It owns or shares everything that it needs to draw.
class OpItem : public MemObject {
public:
    /// The kind of call. Callers may rely on the type that each call has.
    enum Type : int {
        DRAW_WITH_PAINT = 0,
        /// Drawing without a paint. Also Translate, Scale and Rotate, although they draw nothing.
        DRAW = 1,
        MATRIX = 2,  // SetMatrix, ResetMatrix and Concat
        SAVE_RESTORE = 3,
        CLIP = 4,
        SAVE_LAYER = 5,
        SKEW = 6,
        INVALID = 8,  // not played
    };

    explicit OpItem(int type) : type_(type) {}
    virtual ~OpItem() = default;
    OpItem(const OpItem&) = delete;
    OpItem& operator=(const OpItem&) = delete;

    /// Makes the recorded call on `canvas`.
    virtual void Processing(PlatformCanvas& canvas) const = 0;
    /// Returns the paint of the call, or null if the call takes none.
    virtual const Brush* GetPaint() const { return nullptr; }
    /// Returns true if the call surely draws nothing outside `area`, provided that the canvas is
    /// not rotated, and surely leaves matrix and clip as they are.
    virtual bool KeepsWithin(const SkRect& /*area*/) const { return false; }
    /// Returns a shape that the call surely fills with opaque pixels, if the layer itself is
    /// opaque. For a clip, returns a shape that it surely lets through. Empty if unknown.
    virtual SkRRect GetSolidShape() const { return SkRRect(); }

    int GetType() const { return type_; }

    /// Fades the drawing: its alpha becomes the recorded alpha times `alpha`. Each call replaces
    /// the `alpha` of the call before. The scene graph calls this for the types DRAW_WITH_PAINT and
    /// DRAW only.
    void ApplyLayerAlpha(float alpha);

    // The lists that hold the item own it together. A new item has one owner. When the last owner
    // is removed, the item is deleted.
    void AddOwner() { owners_.fetch_add(1, std::memory_order_relaxed); }
    void RemoveOwner() {
        // Most items have a single owner. No other thread can change the count then, so a plain
        // read is enough.
        if (owners_.load(std::memory_order_acquire) == 1 ||
            owners_.fetch_sub(1, std::memory_order_acq_rel) == 1) {
            delete this;
        }
    }

protected:
    /// Returns whether the paint, with its recorded alpha, hides everything below the shape that it
    /// fills. Only for calls with a paint.
    bool IsPaintOpaque() const;
    /// Returns the alpha that ApplyLayerAlpha has set. Only for calls without a paint: for others
    /// it is already in the paint.
    float GetLayerAlpha() const { return layerAlpha_; }

private:
    std::atomic<int> owners_{1};
    int type_;
    std::optional<float> recordedAlpha_;  // of the paint; set by the first ApplyLayerAlpha
    float layerAlpha_ = 1;
};

}  // namespace KIVO::QOR
