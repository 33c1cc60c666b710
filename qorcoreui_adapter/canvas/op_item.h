#pragma once

#include <atomic>
#include <optional>

#include "base/mem_allocater.h"
#include "include/core/SkRRect.h"
#include "qorcoreui_adapter/canvas/platform_canvas.h"

namespace KIVO::QOR {

/// One recorded call of a canvas. It owns, or shares in owning, all that it draws from.
class OpItem : public MemObject {
public:
    /// How the playback treats an item.
    enum Type : int {
        DRAW_WITH_PAINT = 0,
        DRAW = 1,  // also rotate, scale and translate
        MATRIX = 2,
        SAVE_RESTORE = 3,
        CLIP = 4,
        SAVE_LAYER = 5,
        SKEW = 6,
        INVALID = 8,  // holds nothing to play
    };

    explicit OpItem(int type) : type_(type) {}
    virtual ~OpItem() = default;
    OpItem(const OpItem&) = delete;
    OpItem& operator=(const OpItem&) = delete;

    /// Makes the recorded call on `canvas`.
    virtual void Processing(PlatformCanvas& canvas) const = 0;
    /// The paint of the call; null when it takes none.
    virtual const Brush* GetPaint() const { return nullptr; }
    /// Whether the call is known to draw nothing outside `area` on a canvas that is not turned,
    /// and to leave the canvas's matrix and clip alone.
    virtual bool KeepsWithin(const SkRect& /*area*/) const { return false; }
    /// The area surely covered with opaque pixels, layer alpha aside; for a clip, the area surely
    /// let through. Empty if unknown.
    virtual SkRRect GetSolidShape() const { return SkRRect(); }

    int GetType() const { return type_; }

    /// Fades what the call draws, on top of the alpha that was recorded. Playing an item again does
    /// not fade it further.
    void ApplyLayerAlpha(float alpha);

    /// For the lists that hold the item. A new item has one owner; the last one deletes it.
    void AddOwner() { owners_.fetch_add(1, std::memory_order_relaxed); }
    void RemoveOwner() {
        // An only owner, as most are, has nobody to race with.
        if (owners_.load(std::memory_order_acquire) == 1 ||
            owners_.fetch_sub(1, std::memory_order_acq_rel) == 1) {
            delete this;
        }
    }

protected:
    /// Whether the paint hides what it fills, with the alpha that was recorded.
    bool IsPaintOpaque() const;
    /// For a call that draws without a paint: another has it in the paint.
    float GetLayerAlpha() const { return layerAlpha_; }

private:
    std::atomic<int> owners_{1};
    int type_;
    std::optional<float> recordedAlpha_;  // of the paint; known from the first change on
    float layerAlpha_ = 1;
};

}  // namespace KIVO::QOR
