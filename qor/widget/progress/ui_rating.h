#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "qor/widget/progress/ui_abs_slider.h"

namespace KIVO::QOR {

/// A score as a row of stars, which is touched or dragged along unless it is an indicator. The
/// progress counts whole stars, or half ones. At first five of five are filled, 96 by 96 each, and
/// there is no thumb.
class UIRating : public UIAbsSlider {
    QOR_TYPE(UIRating, UIAbsSlider)

public:
    using RatingCallback = std::function<void(UIRating*, int progress, bool fromUser)>;

    UIRating();

    std::string GetClassName() const override { return "UIRating"; }
    /// Without the properties of progress bar and slider.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The score. ----------------------------------------------------------------------------------

    /// In stars, rounded to the step size. What lies outside the row is logged and refused.
    void SetRating(float rating);
    float GetRating() const { return static_cast<float>(GetProgress()) / GetProgressPerStar(); }
    float GetProgressPerStar() const;
    /// Keeps the score, as far as there are stars. The steps are halves if there is a half-filled
    /// element.
    void SetStarsNum(uint8_t number);
    uint8_t GetStarsNum() const { return starsNum_; }
    /// Whole stars from 1 on, halves below. Logged and refused at a progress of 0, and for a size
    /// that does not lie between 0 and the number of stars.
    void SetStepSize(float size);
    float GetStepSize() const;
    /// An indicator takes no touches, and loses its thumb.
    void SetIsIndicator(bool indicator);
    bool IsIndicator() const { return !interactive_; }

    // Elements. They stay with the caller, and may end first. -------------------------------------

    /// Null brings back the default. Bounds that ValidateRect accepts become the size of a star and
    /// the offset of the row. With a filled and an unfilled element the rating measures itself.
    void SetFilledElement(Element* element) { SetStarElement(filled_, element); }
    void SetUnfilledElement(Element* element) { SetStarElement(unfilled_, element); }
    void SetHalfFilledElement(Element* element) { SetStarElement(halfFilled_, element); }
    Element* GetFilledElement() const { return filled_.Get(); }
    Element* GetUnfilledElement() const { return unfilled_.Get(); }
    /// Whether bounds are set, and have no side of 0.
    static bool ValidateRect(const RectT<int>& rect);
    /// Null hides the thumb, and zeroes the bounds of its element.
    void SetThumbElement(Element* element) override;

    // Listeners. ----------------------------------------------------------------------------------

    void SetRatingChangedListener(RatingCallback listener) { ratingChanged_ = std::move(listener); }

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void HandleTapDown(const TapUpDownInfo& info) override;
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleTapCancel() override;
    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& info) override;

protected:
    void UpdateLayerAttribute() override;
    void OnProgressRefresh(float scale, bool fromUser, int progress) override;
    /// The row of stars.
    Span GetTouchSpan() const override;

private:
    static constexpr int DEFAULT_STAR_SIZE = 96;

    bool TakesTouches() const { return interactive_ && IsEnabled(); }
    void SetStarElement(SharedDataPointer<Element>& slot, Element* element);
    /// Null for a thumb that was taken away, whose element stays in the hidden layer.
    Element* GetShownThumb() const;
    /// Creates or deletes layers until there is one for each star.
    void MatchLayersToStars();
    /// The element of the star at `index` from the start of the row.
    Element& ChooseStarElement(size_t index);
    void PlaceStars();
    void PlaceThumb();
    /// The whole row, in a component of another width.
    void MoveToRight();

    RectT<int> starRect_{0, 0, DEFAULT_STAR_SIZE, DEFAULT_STAR_SIZE};
    int starGap_ = 0;  // before each star, to make room for a thumb that is wider
    uint8_t starsNum_ = 5;
    bool interactive_ = true;
    ShapeElement defaultFilled_;
    ShapeElement defaultUnfilled_;
    SharedDataPointer<Element> filled_;
    SharedDataPointer<Element> unfilled_;
    SharedDataPointer<Element> halfFilled_;
    std::vector<std::unique_ptr<UIElementLayer>> starLayers_;  // from left to right
    RatingCallback ratingChanged_;
};

}  // namespace KIVO::QOR
