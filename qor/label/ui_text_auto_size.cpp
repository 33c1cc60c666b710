// The automatic font size of a text component.
#include <algorithm>

#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/label/whole_pixels.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

constexpr int MIN_SIZE = 5;
constexpr int STEP = 2;
/// More than any box has use for. A maximum that stands for "no limit" would take gigabytes.
constexpr size_t MAX_STEPS = 1 << 16;

/// A setting of 0 stands for its default.
int Or(int setting, int fallback) {
    return setting != 0 ? setting : fallback;
}

}  // namespace

// The settings. ----------------------------------------------------------------------------------

void UIText::SetAutoFontSize(bool on, bool userSizeFirst) {
    autoFontSize_ = on;
    autoFontSizeUserSizeFirst_ = userSizeFirst;
    if (!on) {
        textLayer_->SetTextSize(textSize_);
    }
    RequestLayout();
}

void UIText::SetAutoFontWrapFirst(bool wrapFirst) {
    if (wrapFirst == autoFontWrapFirst_) {
        return;
    }
    autoFontWrapFirst_ = wrapFirst;
    RequestLayout();
}

void UIText::SetAutoFontSizeConfiguration(int min, int max, int step) {
    if (InternalSetAutoFontSizeConfiguration(min, max, step)) {
        autoFontSizeDefaults_ = 0;
        autoFontSizePresetByUser_ = false;
    }
}

void UIText::SetAutoFontSizeMinSize(int size) {
    if (size < 0) {
        TEXT_ERROR("%s minSize must be positive");
        return;
    }
    autoFontSizeMin_ = size;
    OnAutoFontSizeSetting(DEFAULT_MIN_SIZE);
}

void UIText::SetAutoFontSizeMaxSize(int size) {
    if (size < 0) {
        TEXT_ERROR("%s maxSize must be positive");
        return;
    }
    autoFontSizeMax_ = size;
    OnAutoFontSizeSetting(DEFAULT_MAX_SIZE);
}

void UIText::SetAutoFontSizeStep(int step) {
    if (step < 0) {
        TEXT_ERROR("%s step must be positive");
        return;
    }
    autoFontSizeStep_ = step;
    OnAutoFontSizeSetting(DEFAULT_STEP);
}

void UIText::OnAutoFontSizeSetting(AutoFontSizeDefault setting) {
    // The one that was just set counts as it is, even as 0.
    const auto take = [setting](AutoFontSizeDefault which, int value, int fallback) {
        return which == setting ? value : Or(value, fallback);
    };
    InternalSetAutoFontSizeConfiguration(
        take(DEFAULT_MIN_SIZE, autoFontSizeMin_, MIN_SIZE),
        take(DEFAULT_MAX_SIZE, autoFontSizeMax_, CalculateMaxAutoFontSize()),
        take(DEFAULT_STEP, autoFontSizeStep_, STEP));
    autoFontSizeDefaults_ &= ~setting;
    autoFontSizePresetByUser_ = false;
}

void UIText::SetAutoFontSizePreSet(const std::vector<uint32_t>& sizes) {
    if (sizes.empty()) {
        TEXT_ERROR("%s empty preset list.");
        return;
    }
    autoFontSizeRule_ = sizes;
    std::ranges::sort(autoFontSizeRule_);
    autoFontSizePresetByUser_ = true;
    autoFontSizeDefaults_ = 0;
    RequestLayout();
}

// The candidates. --------------------------------------------------------------------------------

bool UIText::InternalSetAutoFontSizeConfiguration(int min, int max, int step) {
    if (min < 0 || max < min || step < 1) {
        TEXT_TRACE("%s One of AutoFontSize param is illegal");
        return false;
    }
    autoFontSizeMin_ = min;
    autoFontSizeMax_ = max;
    autoFontSizeStep_ = step;
    InternalMakePresetList(min, max, step);
    if (autoFontSize_) {
        RequestLayout();
    }
    return true;
}

void UIText::InternalMakePresetList(int min, int max, int step) {
    autoFontSizeRule_.clear();
    for (int64_t size = min; size < max && autoFontSizeRule_.size() < MAX_STEPS; size += step) {
        autoFontSizeRule_.push_back(static_cast<uint32_t>(size));
    }
    autoFontSizeRule_.push_back(max);
}

int UIText::CalculateMaxAutoFontSize() const {
    return Or(
        std::min(textLayer_->GetWidth(), textLayer_->GetHeight()),
        std::min(RestOf(GetContentWidth(), GetElementStartWidth(), GetElementEndWidth()),
                 RestOf(GetContentHeight(), GetElementTopHeight(), GetElementBottomHeight())));
}

void UIText::ArrangeAutoFontSizeConfiguration(const SizeT<int>& box) {
    if (autoFontSizePresetByUser_) {
        TEXT_TRACE("%s has user configureation: [%d,%d]", autoFontSizeRule_.front(),
                   autoFontSizeRule_.back());
        return;
    }
    const int min = Or(autoFontSizeMin_, MIN_SIZE);
    const int step = Or(autoFontSizeStep_, STEP);
    if (autoFontSizeMax_ == 0 || (autoFontSizeDefaults_ & DEFAULT_MAX_SIZE) != 0) {
        InternalMakePresetList(min, std::max(std::min(box.width, box.height), 0), step);
    } else if (min != autoFontSizeMin_ || step != autoFontSizeStep_ || autoFontSizeRule_.empty()) {
        InternalMakePresetList(min, autoFontSizeMax_, step);
    } else {
        TEXT_TRACE("%s same configue, do not need to set.");
    }
}

// The search. ------------------------------------------------------------------------------------

void UIText::ArrangeAutoFont() {
    if (autoFontSize_) {
        StartAdjustFontSize({textLayer_->GetWidth(), textLayer_->GetHeight()});
    }
}

void UIText::ArrangeAutoFont(uint32_t widthSpec, uint32_t heightSpec) {
    if (!autoFontSize_) {
        return;
    }
    const SizeT<int> box = MeasureAutoFontBox(widthSpec, heightSpec);
    if (box.width < 1 || box.height < 1) {
        return;
    }
    ArrangeAutoFontSizeConfiguration(box);
    StartAdjustFontSize(box);
}

SizeT<int> UIText::MeasureAutoFontBox(uint32_t widthSpec, uint32_t heightSpec) {
    int width = MeasureSpec::GetSize(widthSpec);
    int height = MeasureSpec::GetSize(heightSpec);
    if (!measuredExactly_) {
        textLayer_->SetTextSize(textSize_);
        width = MeasureWidth(MeasureSpec::GetMode(widthSpec), width);
        MakeLayoutFor(RestOf(MeasureSpec::GetSize(widthSpec), GetNonTextWidth()));
        height = MeasureHeight(MeasureSpec::GetMode(heightSpec), height);
    }
    return {RestOf(width, GetNonTextWidth()), RestOf(height, GetNonTextHeight())};
}

void UIText::StartAdjustFontSize(const SizeT<int>& box) {
    if (autoFontSizeUserSizeFirst_ && CheckTargetFontFitState(textSize_, box)) {
        TEXT_TRACE("%s User size fit, use user size: %d", textSize_);
        return;
    }
    if (autoFontSizeRule_.empty()) {
        if (autoFontSizeDefaults_ != (DEFAULT_MIN_SIZE | DEFAULT_MAX_SIZE | DEFAULT_STEP)) {
            TEXT_TRACE("%s autoSize list empty but not default");
        }
        ArrangeAutoFontSizeConfiguration(box);
    }
    textLayer_->SetTextSize(CalculateAutoFontSize(box));
    TEXT_TRACE("%s autoSize width: %d height: %d result: %d", box.width, box.height, GetTextSize());
    MakeLayoutFor(box.width);
}

uint32_t UIText::CalculateAutoFontSize(const SizeT<int>& box) {
    // The candidates before `low` fit, and those from `end` on do not. The smallest is taken even
    // if it does not fit, so it need not be tried.
    size_t low = 1;
    size_t end = autoFontSizeRule_.size();
    const auto probe = [&](size_t index) {
        if (CheckTargetFontFitState(autoFontSizeRule_[index], box)) {
            low = index + 1;
        } else {
            end = index;
        }
    };
    probe(GetPreSetStartIndex());
    while (low < end) {
        const size_t middle = (low + end - 1) / 2;
        TEXT_TRACE("%s Find next low: %d high: %d current: %d next: %d", static_cast<int>(low),
                   static_cast<int>(end - 1), GetTextSize(), autoFontSizeRule_[middle]);
        probe(middle);
    }
    return autoFontSizeRule_[low - 1];
}

size_t UIText::GetPreSetStartIndex() const {
    const auto next = std::ranges::lower_bound(autoFontSizeRule_, textLayer_->GetTextSize());
    return std::min<size_t>(next - autoFontSizeRule_.begin(), autoFontSizeRule_.size() - 1);
}

bool UIText::CheckTargetFontFitState(uint32_t size, const SizeT<int>& box) {
    textLayer_->SetTextSize(size);
    MakeLayoutFor(box.width);

    uint32_t cutFrom = 0;
    uint32_t cutCount = 0;
    layout_->GetTruncationResult(cutFrom, cutCount);
    const bool tooWide =
        singleLine_ && CeilToInt(layout_->GetWidthOfLongestParagraph()) > box.width;
    const bool tooHigh = GetLayoutHeight() > box.height || HasTooManyLines();
    const bool wraps = !autoFontWrapFirst_ && GetLineCount() > 1;
    if (cutCount != 0) {
        TEXT_TRACE("%s has trunction mode. start: %d length: %d", cutFrom, cutCount);
    } else if (wraps) {
        TEXT_TRACE("%s line over than 1, need wrap first: %d", autoFontWrapFirst_);
    }
    return !tooWide && !tooHigh && !wraps && cutCount == 0;
}

}  // namespace KIVO::QOR
