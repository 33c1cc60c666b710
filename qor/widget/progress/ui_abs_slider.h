#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "qor/widget/progress/ui_progress_bar.h"

namespace KIVO::QOR {

/// A progress bar that follows the finger, with a thumb at the end of the progress. The thumb only
/// shows the value: a touch counts anywhere in the content.
class UIAbsSlider : public UIProgressBar {
    QOR_TYPE(UIAbsSlider, UIProgressBar)

public:
    using Formatter = std::function<std::u16string(int progress)>;

    UIAbsSlider();

    std::string GetClassName() const override { return "UIAbsSlider"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// It stays with the caller, and has the size of its bounds, or 60 by 60. The bar keeps half of
    /// that free at each end. Null takes the thumb away, not its text.
    virtual void SetThumbElement(Element* element);
    Element* GetThumbElement() const { return thumbSlot_.GetElement(); }
    /// Makes the text on the thumb, whenever the slider is drawn anew.
    void SetProgressTextFormatter(Formatter formatter);
    /// Empty without a formatter.
    std::u16string GetProgressFormattedText() const;
    /// For a local x, or the y of a vertical slider; rounded up to the next step.
    int GetProgressForPosition(float position) const;

    /// When a finger goes down, and when its touch has ended, also by a cancel.
    void SetTouchStartListener(Callback listener) { touchStart_ = std::move(listener); }
    void SetTouchEndListener(Callback listener) { touchEnd_ = std::move(listener); }

    void SetOrientation(int orientation) override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    /// A key leaves the value where it is.
    void HandleKeyTapUp() override {}
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    /// Forward and backward move by a twentieth of the range, and at least by a step.
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

protected:
    /// A stretch along the bar, from the component's corner.
    struct Span {
        int64_t start = 0;
        int64_t end = 0;
    };

    void UpdateLayerAttribute() override;
    /// What touches are mapped over: the bar as it is drawn.
    virtual Span GetTouchSpan() const;

    /// Whether the point lies inside, the right and bottom edge left out.
    static bool IsInside(const RectT<int>& rect, const Vector2<double>& point);
    /// Sets the progress for a local point, as the user's doing.
    void MoveTo(const Vector2<double>& point);
    enum Gesture : unsigned { TAP = 1, DRAG = 2 };
    /// Tells of the touch with the first of its gestures.
    void StartTouch(Gesture gesture);
    /// The touch ends with the last of its gestures.
    void CancelGesture(Gesture gesture);
    /// Tells of it, unless that was done.
    void EndTouch();

    ElementSlot thumbSlot_;
    CaptionLayer thumbTextLayer_;
    Callback touchStart_;
    Callback touchEnd_;
    unsigned gestures_ = 0;  // under way, of a touch whose start was told

private:
    /// Lets the slider follow the size of the thumb's element.
    class ThumbLayer : public UIElementLayer {
    public:
        explicit ThumbLayer(UIAbsSlider& slider) : slider_(slider) {}
        void OnAttributeChanged() override;

    private:
        UIAbsSlider& slider_;
    };

    /// No side exceeds its limit.
    SizeT<int> GetThumbSize(int widthLimit, int heightLimit) const;
    /// The size for which a slider makes room if it has the size of its content.
    SizeT<int> GetWantedThumbSize() const {
        return GetThumbSize(std::max(GetMaxWidth(), 0), std::max(GetMaxHeight(), 0));
    }
    Vector2<int64_t> GetThumbCenter();

    Formatter formatter_;
};

}  // namespace KIVO::QOR
