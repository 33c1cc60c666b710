#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "qor/widget/progress/ui_abs_slider.h"

namespace KIVO::QOR {

/// Shows a score as a row of stars. The user sets it by a tap or a drag along the row, unless the
/// rating is an indicator. The progress counts whole stars, or half stars. A new rating has five
/// stars of 96 by 96, all of them filled, and no thumb. Its stars are dots until the application
/// sets other elements.
class UIRating : public UIAbsSlider {
    QOR_TYPE(UIRating, UIAbsSlider)

public:
    using RatingCallback = std::function<void(UIRating*, int progress, bool fromUser)>;

    UIRating();

    std::string GetClassName() const override { return "UIRating"; }
    /// Applies the properties of a rating and of a component, but not those of a progress bar and a
    /// slider.
    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The score. ----------------------------------------------------------------------------------

    /// Sets the score in stars, rounded to the step size. Logs an error and does nothing if it is
    /// not between 0 and the number of stars.
    void SetRating(float rating);
    float GetRating() const { return static_cast<float>(GetProgress()) / GetProgressPerStar(); }
    float GetProgressPerStar() const;
    /// Sets the number of stars. The score stays the same if there are enough stars for it. The
    /// step becomes half a star if there is a half-filled element, and otherwise a whole one.
    void SetStarsNum(uint8_t number);
    uint8_t GetStarsNum() const { return starsNum_; }
    /// Makes the step a whole star if `size` is at least 1, and otherwise half a star. Logs an
    /// error and does nothing if `size` is not between 0 and the number of stars, or while the
    /// score is 0: callers may rely on that.
    void SetStepSize(float size);
    float GetStepSize() const;
    /// An indicator ignores touches. Becoming one removes the thumb.
    void SetIsIndicator(bool indicator);
    bool IsIndicator() const { return isIndicator_; }

    // Elements. -----------------------------------------------------------------------------------
    //
    // The caller owns them, and may delete them while the rating shows them.

    /// Sets the element of a filled star; null restores the default. If ValidateRect accepts the
    /// element's bounds, their size becomes that of a star, and their position the offset of the
    /// row. The rating is measured by its stars only if it has a filled and an unfilled element.
    void SetFilledElement(Element* element) { SetStarElement(filled_, element); }
    /// Like SetFilledElement, for an unfilled star.
    void SetUnfilledElement(Element* element) { SetStarElement(unfilled_, element); }
    /// Like SetFilledElement, for a half-filled star.
    void SetHalfFilledElement(Element* element) { SetStarElement(halfFilled_, element); }
    Element* GetFilledElement() const { return filled_.Get(); }
    Element* GetUnfilledElement() const { return unfilled_.Get(); }
    /// Returns whether the bounds are set, and neither side is 0.
    static bool ValidateRect(const RectT<int>& rect);
    /// Null hides the thumb, and sets the bounds of its element to 0.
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
    /// Returns where the row of stars begins and ends.
    Span GetTouchSpan() const override;

private:
    static constexpr int DEFAULT_STAR_SIZE = 96;

    bool TakesTouches() const { return !isIndicator_ && IsEnabled(); }
    void SetStarElement(SharedDataPointer<Element>& slot, Element* element);
    /// Returns the element of the thumb. Null if the thumb is hidden, although its layer keeps the
    /// element.
    Element* GetShownThumb() const;
    /// Creates or deletes layers until there is one for each star.
    void MatchLayersToStars();
    /// Returns the element for the star at `index`, counted from the start of the row.
    Element& ChooseStarElement(size_t index);
    void PlaceStars();
    void PlaceThumb();
    /// Moves the stars and the thumb to the right end of the content, for a layout from right to
    /// left.
    void MoveToRight();

    RectT<int> starRect_{0, 0, DEFAULT_STAR_SIZE, DEFAULT_STAR_SIZE};
    int starGap_ = 0;  // the space on all sides of each star, for a thumb that is wider than a star
    uint8_t starsNum_ = 5;
    bool isIndicator_ = false;
    ShapeElement defaultFilled_;
    ShapeElement defaultUnfilled_;
    SharedDataPointer<Element> filled_;
    SharedDataPointer<Element> unfilled_;
    SharedDataPointer<Element> halfFilled_;
    std::vector<std::unique_ptr<UIElementLayer>> starLayers_;  // from left to right
    RatingCallback ratingChanged_;
};

}  // namespace KIVO::QOR
