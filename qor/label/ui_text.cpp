// The text component: construction, colours and paint.
#include "qor/label/ui_text.h"

#include "base/call_if_set.h"
#include "base/util.h"
#include "qor/editing/editing.h"
#include "qor/element/ui_state_color.h"
#include "qor/label/text_log.h"
#include "qor/scroll/scroller.h"
#include "qor/text/rich/rich_style_capabilities.h"
#include "qor/text/rich/rich_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

namespace {

using Colors::RgbColor;

// Builds a list with a single entry that matches any state, so that a plain colour can go through
// the same resolution as a list.
std::unique_ptr<UIStateColor> MakeColorForAllStates(uint32_t color) {
    auto list = std::make_unique<UIStateColor>();
    list->AddState(UIComponentStateMask::ANY_STATE, static_cast<int>(color));
    return list;
}

}  // namespace

// Without a paint, the text gets default colour lists. With one, the text colour list stays null
// and the paint's colour counts, until a setter installs a list. That colour is also the first
// reported one, so a later notification has a correct old value. The editor comes last, when
// layer, alignment and size are in place.
UIText::UIText(QORPaint* paint, UITextFieldHelper* editor) : textLayer_(new UITextLayer(paint)) {
    if constexpr (TextUtils::IS_DEBUG_LOG_ON) {
        Logger("QOR_TEXT").Output(Logger::DEBUG, "::UIText Create");
    }
    SetClassName("UIText");
    if (paint == nullptr) {
        SetDefaultColors();
    } else {
        textColor_ = textLayer_->GetTextColor();
        reportedTextColor_ = textColor_.AsArgbInt();
    }
    AddLayer(*textLayer_);
    textLayer_->SetMultipleLine(!singleLine_);
    // The qualified name makes plain that this version runs, as overrides of derived classes are
    // not reached during construction.
    UIText::SetTextAlignment(ALIGN_DEFAULT);
    textSize_ = GetTextSize();
    if (editor != nullptr) {
        SetEditor(editor);
    }
}

UIText::~UIText() {
    if constexpr (TextUtils::IS_DEBUG_LOG_ON) {
        Logger("QOR_TEXT").Output(Logger::DEBUG, "::~UIText Death");
    }
    editable_ = false;  // while it is set, functions such as GetCursorWidth use `editing_`
    editing_.reset();
    // The scroller asks the text for its scroll ranges, so it has to end before the text does.
    scroller_.reset();
}

int UIText::ConvertVp2Px(int vp) const {
    return TruncToInt(Util::vp2px(static_cast<float>(vp), GetDensity()));
}

void UIText::LayoutAndRedraw() {
    RequestLayout();
    Invalidate();
}

void UIText::NotifyObserverManager(const char16_t* property, int oldValue, int newValue) {
    // Without an observer manager, the change goes unreported. Observers get the old value first,
    // then the new one.
    if (GetObserverManager() != nullptr) {
        CallIfSet(GetObserverManager()->onChange, property, std::vector<int>{oldValue, newValue});
    }
}

// Colours. ---------------------------------------------------------------------------------------

void UIText::SetDefaultColors() {
    TEXT_TRACE("no default text color.");
    // Fills only the lists. The colours in use follow when OnStateColorUpdateInternal next
    // resolves them.
    textStateColor_ = std::make_unique<UIStateColor>();
    textStateColor_->AddState({.required = STATE_DISABLED}, DEFAULT_DISABLED_TEXT_COLOR);
    textStateColor_->AddState(UIComponentStateMask::ANY_STATE,
                              static_cast<int>(DEFAULT_TEXT_COLOR));
    TEXT_TRACE("no default hint color.");
    hintStateColor_ = MakeColorForAllStates(DEFAULT_HINT_COLOR);
    TEXT_TRACE("no default link color.");
    hyperLinkStateColor_ = MakeColorForAllStates(DEFAULT_LINK_COLOR);
}

void UIText::ReplaceStateColor(std::unique_ptr<UIStateColor>& list, const UIStateColor* colors) {
    // Null keeps the present list; it does not reset the colours.
    if (colors == nullptr) {
        return;
    }
    // A copy is made first, since `colors` may be the list itself.
    list = std::make_unique<UIStateColor>(*colors);
    OnStateColorUpdateInternal();
}

void UIText::ReplaceStateColor(std::unique_ptr<UIStateColor>& list, uint32_t color) {
    list = MakeColorForAllStates(color);
    OnStateColorUpdateInternal();
}

void UIText::SetTextColor(const RgbColor& color) {
    if (color != textColor_) {
        ReplaceStateColor(textStateColor_, color.AsArgbInt());
    }
}

void UIText::SetTextColor(UIStateColor* colors) {
    ReplaceStateColor(textStateColor_, colors);
}

void UIText::SetHintTextColor(const RgbColor& color) {
    ReplaceStateColor(hintStateColor_, color.AsArgbInt());
}

void UIText::SetHintTextColor(UIStateColor* colors) {
    ReplaceStateColor(hintStateColor_, colors);
}

UIStateColor* UIText::GetTextStateColor() const {
    // Null is a normal result for a text that was made with a paint and has not been given colours
    // since.
    if (textStateColor_ == nullptr) {
        TEXT_TRACE("state color is null");
    }
    return textStateColor_.get();
}

UIStateColor* UIText::GetHintStateColor() const {
    if (hintStateColor_ == nullptr) {
        TEXT_TRACE("hint state color is null");
    }
    return hintStateColor_.get();
}

// Resolves the three colours for the present component state and applies them if anything differs.
// It has to run after each change of a list, of the state, or between hint and text.
void UIText::OnStateColorUpdateInternal() {
    // A colour without a list of colours for the states stays as it is.
    const auto resolve = [this](const std::unique_ptr<UIStateColor>& list, uint32_t present) {
        return list ? static_cast<uint32_t>(list->GetColorOfState(GetComponentState())) : present;
    };
    const uint32_t textColor = resolve(textStateColor_, textColor_.AsArgbInt());
    const uint32_t hintColor = resolve(hintStateColor_, hintColor_.AsArgbInt());
    const uint32_t linkColor = resolve(hyperLinkStateColor_, hyperLinkColor_);
    // The last condition matters even if no colour has changed: the layer holds one colour for
    // both hint and text, so it needs the other one when they switch.
    if (textColor == textColor_.AsArgbInt() && hintColor == hintColor_.AsArgbInt() &&
        linkColor == hyperLinkColor_ && IsHintShowing() == hintColorApplied_) {
        return;
    }

    textColor_ = RgbColor::FromArgbInt(textColor);
    hintColor_ = RgbColor::FromArgbInt(hintColor);
    hyperLinkColor_ = linkColor;
    hintColorApplied_ = IsHintShowing();
    textLayer_->SetTextColor(hintColorApplied_ ? hintColor_ : textColor_);
    PropagateLinkColor();
    // Colours do not affect the measurements, so no new layout is needed.
    textLayer_->UpdatePaint(/*relayout=*/false);
    // While the hint is shown, nobody can see the text's colour. It is reported with the next text.
    if (!hintColorApplied_) {
        // If black was reported last and the text becomes red and then blue behind the hint,
        // observers get one call, from black to blue, once the text shows. Both values can be
        // equal, for example when only the link colour has changed.
        const uint32_t old = std::exchange(reportedTextColor_, textColor_.AsArgbInt());
        NotifyObserverManager(TEXT_COLOR_OBSERVERS_HANDLER, static_cast<int>(old),
                              static_cast<int>(reportedTextColor_));
    }
}

// Gives the link colour to the clickable styles of the rich text as their default. Returns whether
// there are such styles; plain text has none.
bool UIText::PropagateLinkColor() {
    if (!richText_) {
        return false;
    }
    RichText::RangedStyles links;
    richText_->GetRangedRichStylesByCapability(0, richText_->Length(), RichStyle::ON_CLICK, links);
    for (const auto& link : links) {
        if (OnClickCapability* click = RichStyleUtils::CastToOnClick(link->style.Get())) {
            click->SetDefaultLinkColor(hyperLinkColor_);
        }
    }
    return !links.empty();
}

// The paint. -------------------------------------------------------------------------------------

void UIText::SetTextSize(int size) {
    // Zero is accepted; only negative sizes are dropped, without a change or a notification.
    if (size < 0) {
        TEXT_TRACE("Invalid text size [%d].", size);
        return;
    }
    // `textSize_` is the size asked for, GetTextSize the one in use. If 30 was set and automatic
    // sizing chose 18, setting 30 again does not return early, since 18 differs from 30.
    const int old = std::exchange(textSize_, size);
    // GetTextSize differs from the size that was set if automatic sizing has chosen another one.
    if (size == old && size == GetTextSize()) {
        return;
    }
    // In a box of fixed size, automatic sizing ignores this size, unless SetAutoFontSize has told
    // it to try the user's size first.
    const bool isSizeIgnored = autoFontSize_ && measuredExactly_ && !autoFontSizeUserSizeFirst_;
    if (!isSizeIgnored) {
        textLayer_->SetTextSize(size);
        RequestLayout();
    }
    // Observers are told even if the layer did not take the size, because the size asked for is
    // what they follow.
    CallOnTextSizeChange(old, size);
}

void UIText::CallOnTextSizeChange(int oldSize, int newSize) {
    NotifyObserverManager(TEXT_SIZE_OBSERVERS_HANDLER, oldSize, newSize);
}

int UIText::GetTextSize() const {
    return static_cast<int>(textLayer_->GetTextSize());
}

void UIText::SetLetterSpacing(float spacing) {
    if (spacing == GetLetterSpacing()) {
        return;
    }
    // Changes the layer's paint directly, which the layer does not take up until UpdatePaint runs.
    textLayer_->GetPaintRef().SetLetterSpacing(spacing);
    UpdatePaint();
}

float UIText::GetLetterSpacing() const {
    return GetPaint()->GetLetterSpacing();
}

void UIText::SetTextHorizontalScale(float scale) {
    textLayer_->SetTextHorizontalScale(scale);
    RequestLayout();
}

float UIText::GetTextHorizontalScale() const {
    return textLayer_->GetTextHorizontalScale();
}

const QORPaint* UIText::GetPaint() const {
    return textLayer_->GetPaint();
}

// Brings the component in line with a paint that was changed from outside its setters: reads back
// colour and size, then has the layer measure again.
void UIText::UpdatePaint() {
    // The caller has changed the paint, so the colour and the size may be new.
    if (textStateColor_ == nullptr && !hintColorApplied_) {
        // With a colour list, the list decides, not the paint. While the hint colour is applied,
        // the layer's colour is that of the hint and must not end up as the text colour.
        textColor_ = textLayer_->GetTextColor();
    }
    // With automatic sizing, the layer may hold a size chosen to fit. Copying it would lose the
    // size the user asked for.
    if (!autoFontSize_) {
        textSize_ = GetTextSize();
    }
    // Unlike a change of colour, a new size or spacing moves the glyphs, so the layer has to lay
    // out again.
    textLayer_->UpdatePaint(/*relayout=*/true);
    LayoutAndRedraw();
}

float UIText::GetTextEMSWidth() const {
    // Measured on each call with the present paint, so the result follows changes of size and is
    // not cached.
    return GetPaint()->MeasureText(std::u16string(u"M"), /*rtl=*/false);
}

}  // namespace KIVO::QOR
