// The automatic font size of a text component: the largest of several candidates at which the text
// fits.
#include <algorithm>

#include "base/numbers.h"
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

constexpr int DEFAULT_MIN_SIZE = 5;
constexpr int DEFAULT_STEP = 2;
/// Limits the number of candidates. For a huge maximum, which callers set to mean "no limit", they
/// would take gigabytes.
constexpr size_t MAX_CANDIDATES = 1 << 16;

int NonZeroOr(int value, int fallback) {
    return value != 0 ? value : fallback;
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
        autoFont_.Edit().madeSettings = ALL_SETTINGS;
        candidatesAreGiven_ = false;
    }
}

void UIText::SetAutoFontSizeMinSize(int size) {
    if (size < 0) {
        TEXT_ERROR("minSize must be positive");
        return;
    }
    autoFont_.Edit().min = size;
    OnAutoFontSizeSetting(MIN_SIZE_SETTING);
}

void UIText::SetAutoFontSizeMaxSize(int size) {
    if (size < 0) {
        TEXT_ERROR("maxSize must be positive");
        return;
    }
    autoFont_.Edit().max = size;
    OnAutoFontSizeSetting(MAX_SIZE_SETTING);
}

void UIText::SetAutoFontSizeStep(int step) {
    if (step < 0) {
        TEXT_ERROR("step must be positive");
        return;
    }
    autoFont_.Edit().step = step;
    OnAutoFontSizeSetting(STEP_SETTING);
}

void UIText::OnAutoFontSizeSetting(AutoFontSetting setting) {
    // The new setting is used as it is. Of the others, 0 stands for the default.
    const auto resolve = [setting](AutoFontSetting which, int value, int fallback) {
        return which == setting ? value : NonZeroOr(value, fallback);
    };
    InternalSetAutoFontSizeConfiguration(
        resolve(MIN_SIZE_SETTING, autoFont_->min, DEFAULT_MIN_SIZE),
        resolve(MAX_SIZE_SETTING, autoFont_->max, CalculateMaxAutoFontSize()),
        resolve(STEP_SETTING, autoFont_->step, DEFAULT_STEP));
    autoFont_.Edit().madeSettings |= setting;
    candidatesAreGiven_ = false;
}

void UIText::SetAutoFontSizePreSet(const std::vector<uint32_t>& sizes) {
    if (sizes.empty()) {
        TEXT_ERROR("empty preset list.");
        return;
    }
    autoFont_.Edit().candidates = sizes;
    std::ranges::sort(autoFont_.Edit().candidates);
    candidatesAreGiven_ = true;
    autoFont_.Edit().madeSettings = ALL_SETTINGS;
    RequestLayout();
}

// The candidates. --------------------------------------------------------------------------------

bool UIText::InternalSetAutoFontSizeConfiguration(int min, int max, int step) {
    if (min < 0 || max < min || step < 1) {
        TEXT_TRACE("One of AutoFontSize param is illegal");
        return false;
    }
    autoFont_.Edit().min = min;
    autoFont_.Edit().max = max;
    autoFont_.Edit().step = step;
    InternalMakePresetList(min, max, step);
    if (autoFontSize_) {
        RequestLayout();
    }
    return true;
}

void UIText::InternalMakePresetList(int min, int max, int step) {
    autoFont_.Edit().candidates.clear();
    for (int64_t size = min; size < max && autoFont_->candidates.size() < MAX_CANDIDATES;
         size += step) {
        autoFont_.Edit().candidates.push_back(static_cast<uint32_t>(size));
    }
    autoFont_.Edit().candidates.push_back(max);
}

int UIText::CalculateMaxAutoFontSize() const {
    // Until the first layout, the text layer has no size yet.
    return NonZeroOr(std::min(textLayer_->GetWidth(), textLayer_->GetHeight()),
                     std::min(SaturatingSubtract(GetContentWidth(), GetElementStartWidth(),
                                                 GetElementEndWidth()),
                              SaturatingSubtract(GetContentHeight(), GetElementTopHeight(),
                                                 GetElementBottomHeight())));
}

void UIText::ArrangeAutoFontSizeConfiguration(const SizeT<int>& box) {
    if (candidatesAreGiven_) {
        TEXT_TRACE("has user configureation: [%d,%d]", autoFont_->candidates.front(),
                   autoFont_->candidates.back());
        return;
    }
    const int min = NonZeroOr(autoFont_->min, DEFAULT_MIN_SIZE);
    const int step = NonZeroOr(autoFont_->step, DEFAULT_STEP);
    const bool isMaxByDefault =
        autoFont_->max == 0 || (autoFont_->madeSettings & MAX_SIZE_SETTING) == 0;
    if (isMaxByDefault) {
        // The default maximum is the smaller side of the box. A stored one may be that of an
        // earlier box.
        InternalMakePresetList(min, std::max(std::min(box.width, box.height), 0), step);
    } else if (min != autoFont_->min || step != autoFont_->step || autoFont_->candidates.empty()) {
        // A minimum or step of 0 stands for the default, and the candidates may have been made with
        // another value. Or there are none yet.
        InternalMakePresetList(min, autoFont_->max, step);
    } else {
        TEXT_TRACE("same configue, do not need to set.");
    }
}

// The search. ------------------------------------------------------------------------------------

// In these functions, `space` is the size of the whole content. The text shares it with the
// elements around it, such as icons, and gets a `box`.

void UIText::ArrangeAutoFont() {
    if (autoFontSize_) {
        StartAdjustFontSize({SaturatingAdd(textLayer_->GetWidth(), GetNonTextWidth()),
                             SaturatingAdd(textLayer_->GetHeight(), GetNonTextHeight())});
    }
}

void UIText::ArrangeAutoFont(uint32_t widthSpec, uint32_t heightSpec) {
    if (!autoFontSize_) {
        return;
    }
    const SizeT<int> space = MeasureAutoFontSpace(widthSpec, heightSpec);
    const SizeT<int> box = GetLargestBoxIn(space);
    if (box.width < 1 || box.height < 1) {
        return;
    }
    ArrangeAutoFontSizeConfiguration(box);
    StartAdjustFontSize(space);
}

SizeT<int> UIText::MeasureAutoFontSpace(uint32_t widthSpec, uint32_t heightSpec) {
    int width = MeasureSpec::GetSize(widthSpec);
    int height = MeasureSpec::GetSize(heightSpec);
    if (!measuredExactly_) {
        // The content is as large as the text with the size of SetTextSize.
        textLayer_->SetTextSize(textSize_);
        width = MeasureWidth(MeasureSpec::GetMode(widthSpec), width);
        // The lines break at the width of the spec, even if `width` is smaller. Callers may rely on
        // the height that results.
        MakeLayoutFor(SaturatingSubtract(MeasureSpec::GetSize(widthSpec), GetNonTextWidth()));
        height = MeasureHeight(MeasureSpec::GetMode(heightSpec), height);
    }
    return {width, height};
}

SizeT<int> UIText::GetBoxIn(const SizeT<int>& space) const {
    return {SaturatingSubtract(space.width, GetNonTextWidth()),
            SaturatingSubtract(space.height, GetNonTextHeight())};
}

SizeT<int> UIText::GetLargestBoxIn(const SizeT<int>& space) {
    // A subclass can draw a box beside the text that grows with the font size. So the text gets the
    // most space at the smallest size.
    const uint32_t presentSize = textLayer_->GetTextSize();
    textLayer_->SetTextSize(NonZeroOr(autoFont_->min, DEFAULT_MIN_SIZE));
    const SizeT<int> box = GetBoxIn(space);
    textLayer_->SetTextSize(presentSize);
    return box;
}

void UIText::StartAdjustFontSize(const SizeT<int>& space) {
    if (autoFontSizeUserSizeFirst_ && TryTextSize(textSize_, space)) {
        TEXT_TRACE("User size fit, use user size: %d", textSize_);
        return;  // TryTextSize has set the size and laid out the text
    }
    if (autoFont_->candidates.empty()) {
        if (autoFont_->madeSettings != 0) {
            TEXT_TRACE("autoSize list empty but not default");
        }
        ArrangeAutoFontSizeConfiguration(GetLargestBoxIn(space));
    }
    textLayer_->SetTextSize(CalculateAutoFontSize(space));
    const SizeT<int> box = GetBoxIn(space);
    TEXT_TRACE("autoSize width: %d height: %d result: %d", box.width, box.height, GetTextSize());
    MakeLayoutFor(box.width);
}

uint32_t UIText::CalculateAutoFontSize(const SizeT<int>& space) {
    // A binary search that begins at the present size. The candidates before `low` fit, and those
    // from `end` on do not. The first candidate is chosen even if it does not fit, so `low` starts
    // behind it.
    size_t low = 1;
    size_t end = autoFont_->candidates.size();
    const auto probe = [&](size_t index) {
        if (TryTextSize(autoFont_->candidates[index], space)) {
            low = index + 1;
        } else {
            end = index;
        }
    };
    probe(GetPreSetStartIndex());
    while (low < end) {
        const size_t middle = (low + end - 1) / 2;
        TEXT_TRACE("Find next low: %d high: %d current: %d next: %d", static_cast<int>(low),
                   static_cast<int>(end - 1), GetTextSize(), autoFont_->candidates[middle]);
        probe(middle);
    }
    return autoFont_->candidates[low - 1];
}

size_t UIText::GetPreSetStartIndex() const {
    const auto next = std::ranges::lower_bound(autoFont_->candidates, textLayer_->GetTextSize());
    return std::min<size_t>(next - autoFont_->candidates.begin(), autoFont_->candidates.size() - 1);
}

bool UIText::TryTextSize(uint32_t size, const SizeT<int>& space) {
    textLayer_->SetTextSize(size);
    const SizeT<int> box = GetBoxIn(space);
    MakeLayoutFor(box.width);

    uint32_t cutFrom = 0;
    uint32_t cutCount = 0;
    layout_->GetTruncationResult(cutFrom, cutCount);
    const bool tooWide =
        singleLine_ && SaturatingAdd(CeilToInt(layout_->GetWidthOfLongestParagraph()),
                                     GetCursorWidth()) > box.width;
    const bool tooHigh = GetLayoutHeight() > box.height || HasTooManyLines();
    const bool wraps = !autoFontWrapFirst_ && GetLineCount() > 1;
    if (cutCount != 0) {
        TEXT_TRACE("has trunction mode. start: %d length: %d", cutFrom, cutCount);
    } else if (wraps) {
        TEXT_TRACE("line over than 1, need wrap first: %d", autoFontWrapFirst_);
    }
    return !tooWide && !tooHigh && !wraps && cutCount == 0;
}

}  // namespace KIVO::QOR
