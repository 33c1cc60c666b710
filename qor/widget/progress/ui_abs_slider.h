#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <utility>

#include "qor/widget/progress/ui_progress_bar.h"

namespace KIVO::QOR {

/// A progress bar that the user changes by touching it. A thumb marks the end of the progress, but
/// touches count anywhere in the content.
///
/// At first, a touch may be both a tap and a drag. The subclass calls BeginGesture for each of
/// these gestures that begins, and EndTouch or CancelGesture when it ends. So the listeners get one
/// start and one end for each touch.
class UIAbsSlider : public UIProgressBar {
    QOR_TYPE(UIAbsSlider, UIProgressBar)

public:
    using Formatter = std::function<std::u16string(int progress)>;

    UIAbsSlider();

    std::string GetClassName() const override { return "UIAbsSlider"; }
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    /// Sets the element of the thumb, which the caller owns. The thumb has the size of its bounds,
    /// or 60 by 60 without any. At each end of the content, the bar leaves half the length of the
    /// thumb free, so that the thumb does not stick out. For the default thumb, it leaves 35 and
    /// not 30: callers may rely on that. Null removes the thumb, but not the text on it.
    virtual void SetThumbElement(Element* element);
    Element* GetThumbElement() const { return thumbSlot_.GetElement(); }
    /// Sets a function that makes the text on the thumb. It is called each time the slider is
    /// redrawn.
    void SetProgressTextFormatter(Formatter formatter);
    /// Returns the text on the thumb. Empty without a formatter.
    std::u16string GetProgressFormattedText() const;
    /// Returns the progress for a touch at `position`, rounded up to the next step. The position is
    /// the local x or, in a vertical slider, the local y.
    int GetProgressForPosition(float position) const;

    /// The listeners are called when a touch begins, and when it has ended or was cancelled.
    void SetTouchStartListener(Callback listener) { touchStart_ = std::move(listener); }
    void SetTouchEndListener(Callback listener) { touchEnd_ = std::move(listener); }

    void SetOrientation(int orientation) override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    /// Does nothing, so that Enter and Space click the slider without changing its value.
    void HandleKeyTapUp() override {}
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;
    /// SCROLL_FORWARD and SCROLL_BACKWARD change the progress by GetLargeStep.
    bool PerformBarrierfreeActionImpl(BarrierfreeAction& action) override;

protected:
    /// A range of positions along the bar, in local coordinates.
    struct Span {
        int64_t start = 0;
        int64_t end = 0;
    };

    void UpdateLayerAttribute() override;
    /// Returns where the bar begins and ends in the last frame, which the screen still shows. A
    /// touch there gives the lowest or the highest progress.
    virtual Span GetTouchSpan() const;

    /// Returns whether the point is in `rect`, which does not include its right and bottom edge.
    static bool IsInside(const RectT<int>& rect, const Vector2<double>& point);
    /// Sets the progress for a touch at this point, in local coordinates.
    void SetProgressAt(const Vector2<double>& point);
    enum Gesture : unsigned { TAP = 1, DRAG = 2 };
    /// Call it when a gesture begins. Calls the start listener for the first gesture of a touch.
    void BeginGesture(Gesture gesture);
    /// Call it when a gesture was cancelled. Calls the end listener for the last gesture of a
    /// touch.
    void CancelGesture(Gesture gesture);
    /// Call it when the finger was lifted. Calls the end listener, unless there was no start.
    void EndTouch();

    ElementSlot thumbSlot_;
    CaptionLayer thumbTextLayer_;
    Callback touchStart_;
    Callback touchEnd_;
    unsigned gestures_ = 0;  // gestures of the present touch; 0 until the start listener is called

private:
    /// Updates the slider when the size of the thumb's element changes.
    class ThumbLayer : public UIElementLayer {
    public:
        explicit ThumbLayer(UIAbsSlider& slider) : slider_(slider) {}
        void OnAttributeChanged() override;

    private:
        UIAbsSlider& slider_;
    };

    SizeT<int> GetThumbSize(int maxWidth, int maxHeight) const;
    /// Returns the size for which the slider leaves space if it is sized by its content.
    SizeT<int> GetPreferredThumbSize() const {
        return GetThumbSize(std::max(GetMaxWidth(), 0), std::max(GetMaxHeight(), 0));
    }
    Vector2<int64_t> GetThumbCenter();

    Formatter formatter_;
};

}  // namespace KIVO::QOR
