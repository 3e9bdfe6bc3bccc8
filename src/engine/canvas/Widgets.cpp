/*
 * Turns pointer and key events into the state of buttons, toggles, sliders, scrollbars, dropdowns
 * and input fields. Each control passes an event to Selectable first, which selects it on a press,
 * and then acts on the kinds it knows. Values change through setters that return early when
 * nothing is new, and otherwise store the value, update what is shown and tell the listeners last.
 * A listener thus finds the new state in place and may call the setter again.
 */
#include "engine/canvas/Widgets.h"

#include "base/Numbers.h"
#include "base/Text.h"

namespace engine {

using Kind = PointerKind;
using Direction = Slider::Direction;

namespace {

// Rests on the order of the enum, where the vertical directions must come last.
bool IsVertical(Direction direction) { return direction >= Direction::BottomToTop; }
bool IsReversed(Direction direction) {
    return direction == Direction::RightToLeft || direction == Direction::TopToBottom;
}

/// Where the finger is along the control's length, 0 to 1: in the field of its handle, where it has one.
std::optional<float> ShareAt(const Selectable& control, const RectTransform* handle, Direction direction,
                             const PointerEventData& data) {
    const Node* fieldNode = handle ? handle->GetNode()->Parent() : control.GetNode();
    const RectTransform* field = fieldNode ? fieldNode->GetRect() : nullptr;
    if (!field) return std::nullopt;
    const std::optional<Vec2> point = field->ScreenToLocal(data.position, data.pressCamera.Get());
    const base::Rect& rect = field->GetRect();
    const float length = IsVertical(direction) ? rect.height : rect.width;
    // Without a length there is nothing to divide by. Callers leave their value alone when they
    // get no share.
    if (!point || length <= 0) return std::nullopt;
    // In a field from -50 with a width of 200, a point at 0 gives 0.25, or 0.75 when reversed.
    const float share = base::Clamp01((IsVertical(direction) ? point->y - rect.y : point->x - rect.x) / length);
    return IsReversed(direction) ? 1 - share : share;
}

/// Stretches a rectangle over the part of its parent between two shares of the length.
void Stretch(const Ref<RectTransform>& rect, Direction direction, float from, float to) {
    if (!rect) return;
    // Mirrors the part, so that 0 to 0.3 becomes 0.7 to 1. The pair is built before either value
    // is overwritten.
    if (IsReversed(direction)) std::tie(from, to) = std::pair(1 - to, 1 - from);
    if (IsVertical(direction))
        rect->SetAnchors({rect->AnchorMin().x, from}, {rect->AnchorMax().x, to});
    else
        rect->SetAnchors({from, rect->AnchorMin().y}, {to, rect->AnchorMax().y});
}

} // namespace

// ---- controls in general

bool Selectable::IsInteractable() const {
    return interactable && IsActiveAndEnabled() && CanvasGroup::IsInteractable(*GetNode());
}

bool Selectable::Handles(Kind kind) const {
    return IsOneOf(kind, Kind::Down, Kind::Up, Kind::Enter, Kind::Exit, Kind::Select, Kind::Deselect);
}

void Selectable::OnPointer(Kind kind, PointerEventData&) {
    if (kind == Kind::Down && IsInteractable()) Pointers::Get().Select(GetNode());
}

bool Button::Handles(Kind kind) const { return IsOneOf(kind, Kind::Click, Kind::Submit) || Selectable::Handles(kind); }

void Button::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (IsOneOf(kind, Kind::Click, Kind::Submit) && IsInteractable()) onClick.Raise();
}

// ---- toggles

bool Toggle::Handles(Kind kind) const { return IsOneOf(kind, Kind::Click, Kind::Submit) || Selectable::Handles(kind); }

void Toggle::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (IsOneOf(kind, Kind::Click, Kind::Submit) && IsInteractable()) SetOn(!isOn_);
}

void Toggle::SetOn(bool on) {
    if (on == isOn_) return;
    // A toggle that isn't active has left its group's list, so the group's rules don't bind it.
    ToggleGroup* group = IsActiveAndEnabled() ? group_.Get() : nullptr;
    // The last one that is on stays on unless the group allows none.
    if (group && !on && !group->allowSwitchOff && !group->HasOtherOn(*this)) return;
    // Must be set before the others are switched off: each of them asks HasOtherOn and would
    // refuse to go off if this one didn't count yet.
    isOn_ = on;
    if (graphic) graphic->CrossFadeAlpha(on ? 1 : 0, 0.1f, true);
    if (group && on) group->SwitchOffOthers(*this);
    onValueChanged.Raise(on);
}

void Toggle::SetGroup(ToggleGroup* group) {
    // Leave works on group_, so it has to run before the new group is stored. Between OnDisabled
    // and OnEnabled the group is only noted, and OnEnabled joins it.
    Leave();
    group_ = group;
    if (joins_) Join();
}

void Toggle::OnEnabled() {
    joins_ = true;
    if (graphic) graphic->CrossFadeAlpha(isOn_ ? 1 : 0, 0, true);
    Join();
}

void Toggle::OnDisabled() {
    joins_ = false;
    Leave();
}

void Toggle::Join() {
    if (!group_) return;
    group_->toggles_.push_back(this);
    // A newcomer that is on wins over the one that was on before.
    if (isOn_) group_->SwitchOffOthers(*this);
}
void Toggle::Leave() {
    if (group_) std::erase(group_->toggles_, this);
}

Toggle* ToggleGroup::ActiveToggle() const {
    for (Toggle* toggle : toggles_)
        if (toggle->IsOn()) return toggle;
    return nullptr;
}

bool ToggleGroup::HasOtherOn(const Toggle& except) const {
    return std::any_of(toggles_.begin(), toggles_.end(), [&](const Toggle* t) { return t != &except && t->IsOn(); });
}

void ToggleGroup::SwitchOffOthers(const Toggle& except) {
    // listeners may change the group
    const std::vector<Ref<Toggle>> toggles(toggles_.begin(), toggles_.end());
    // except is asked again each time, as a listener may have switched it off meanwhile. The rest
    // then keep their state.
    for (const Ref<Toggle>& toggle : toggles)
        if (toggle && toggle != &except && except.IsOn()) toggle->SetOn(false);
}

void ToggleGroup::SetAllOff() {
    // Lifts the rule for the moment, or the last toggle would refuse to go off. The group's own
    // setting comes back at the end.
    const bool before = std::exchange(allowSwitchOff, true);
    const std::vector<Ref<Toggle>> toggles(toggles_.begin(), toggles_.end());
    for (const Ref<Toggle>& toggle : toggles)
        if (toggle) toggle->SetOn(false);
    allowSwitchOff = before;
}

// ---- sliders

bool Slider::Handles(Kind kind) const {
    return IsOneOf(kind, Kind::Drag, Kind::InitializeDrag) || Selectable::Handles(kind);
}

void Slider::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (!IsOneOf(kind, Kind::Down, Kind::Drag) || !IsInteractable()) return;
    // A press moves the value at once, without a drag: a share of 0.25 between 10 and 30 gives 15.
    if (const auto share = ShareAt(*this, handleRect.Get(), direction, data))
        SetValue(minValue_ + (maxValue_ - minValue_) * *share);
}

void Slider::SetValue(float value) {
    // The inner max keeps the bounds in order when the maximum is below the minimum, as std::clamp
    // requires.
    value = std::clamp(value, minValue_, std::max(minValue_, maxValue_));
    if (wholeNumbers) value = std::round(value);
    // NaN comes through the clamp and equals nothing, so it needs a test of its own.
    if (value == value_ || std::isnan(value)) return;
    value_ = value;
    Show();
    onValueChanged.Raise(value);
}

void Slider::SetRange(float min, float max) {
    minValue_ = min;
    maxValue_ = max;
    SetValue(value_);
    // SetValue shows nothing when the value stays, yet its place has changed: 5 is the middle of 0
    // to 10 but a quarter of 0 to 20.
    Show();
}

float Slider::NormalizedValue() const {
    return maxValue_ > minValue_ ? base::Clamp01((value_ - minValue_) / (maxValue_ - minValue_)) : 0;
}

void Slider::Show() {
    Stretch(fillRect, direction, 0, NormalizedValue());
    // Both anchors at one share: the handle is moved along the field, not stretched.
    Stretch(handleRect, direction, NormalizedValue(), NormalizedValue());
}

bool Scrollbar::Handles(Kind kind) const {
    return IsOneOf(kind, Kind::Drag, Kind::InitializeDrag) || Selectable::Handles(kind);
}

void Scrollbar::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (kind == Kind::Down && !finger_) finger_ = data.pointerId;
    // The finger that pressed first holds the bar until it goes up, and others are ignored
    // meanwhile. While none holds it, events of any finger pass.
    if (finger_.value_or(data.pointerId) != data.pointerId) return;
    if (kind == Kind::Up) finger_.reset();
    // A handle as long as the field has no way to go, and the division below would be by 0.
    if (!IsOneOf(kind, Kind::Down, Kind::Drag) || !IsInteractable() || size_ >= 1) return;
    // The reverse of Show: at size 0.2 a share of 0.3 gives 0.25, for which Show puts the handle
    // from 0.2 to 0.4, its middle under the finger.
    if (const auto share = ShareAt(*this, handleRect.Get(), direction, data))
        SetValue((*share - size_ / 2) / (1 - size_)); // the finger holds the handle in its middle
}

void Scrollbar::SetValue(float value) {
    // Counts only changes that come through SetValue. ShowPlace moves the bar without counting,
    // which keeps the two apart. The count is already up when the listeners hear of the change.
    if (base::Clamp01(value) != value_ && !std::isnan(value)) ++moves_;
    ShowPlace(value);
}

void Scrollbar::ShowPlace(float value) {
    value = base::Clamp01(value);
    if (value == value_ || std::isnan(value)) return;
    value_ = value;
    Show();
    onValueChanged.Raise(value);
}

void Scrollbar::SetSize(float size) {
    size_ = base::Clamp01(size);
    Show();
}

void Scrollbar::Show() {
    const float start = value_ * (1 - size_);
    Stretch(handleRect, direction, start, start + size_);
}

// ---- dropdowns

bool Dropdown::Handles(Kind kind) const {
    return IsOneOf(kind, Kind::Click, Kind::Submit, Kind::Cancel) || Selectable::Handles(kind);
}

void Dropdown::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (IsOneOf(kind, Kind::Click, Kind::Submit)) Show();
    if (kind == Kind::Cancel) Hide();
}

void Dropdown::SetOptions(std::vector<Option> options) {
    options_ = std::move(options);
    // Stays within the new list without telling the listeners: with value 4 and three options left
    // it becomes 2. An empty list gives 0.
    value_ = std::clamp(value_, 0, std::max(static_cast<int>(options_.size()) - 1, 0));
    ShowCaption();
}

void Dropdown::SetValue(int value) {
    // Comes before the comparison, so choosing the present option again hides the list too.
    Hide();
    value = std::clamp(value, 0, std::max(static_cast<int>(options_.size()) - 1, 0));
    if (value == value_) return;
    value_ = value;
    ShowCaption();
    onValueChanged.Raise(value);
}

void Dropdown::ShowCaption() {
    if (!captionText) return;
    const auto index = static_cast<std::size_t>(value_);
    // With no options the index 0 lies behind the end, and the caption becomes empty.
    captionText->SetText(index < options_.size() ? options_[index].text : std::string());
}

// ---- input fields

bool InputField::Handles(Kind kind) const {
    return IsOneOf(kind, Kind::Click, Kind::Submit, Kind::UpdateSelected) || Selectable::Handles(kind);
}

void InputField::OnPointer(Kind kind, PointerEventData& data) {
    Selectable::OnPointer(kind, data);
    if (IsOneOf(kind, Kind::Click, Kind::Submit) && IsInteractable()) Activate();
    if (kind == Kind::Deselect) Deactivate();
}

void InputField::Activate() {
    Pointers::Get().Select(GetNode());
    isFocused_ = true;
}

void InputField::Deactivate() {
    // The exchange makes sure that the end of an edit is told once, even when a newline ended it
    // and the deselection follows.
    if (std::exchange(isFocused_, false)) onEndEdit.Raise(text_);
}

bool InputField::Accepts(std::string_view character) const {
    // Counted in UTF-16 units, as in SetText.
    if (readOnly || (characterLimit > 0 && base::Utf16Length(text_) >= static_cast<std::size_t>(characterLimit)))
        return false;
    // The first byte is enough, since the kinds that restrict take only ASCII. The character must
    // not be empty. Typing adds at the end, so a minus fits only while the text is empty.
    const char first = character[0];
    const bool isDigit = first >= '0' && first <= '9';
    switch (contentType) {
    case Content::IntegerNumber:
        return isDigit || (first == '-' && text_.empty());
    case Content::DecimalNumber:
        return isDigit || (first == '-' && text_.empty()) || (first == '.' && text_.find('.') == std::string::npos);
    case Content::Alphanumeric:
        return isDigit || (first >= 'a' && first <= 'z') || (first >= 'A' && first <= 'Z');
    default:
        return true;
    }
}

// Feeds the selected field one character at a time, since a listener may change the text or end
// the editing after each.
void InputField::Type(std::string_view text) {
    const Node* selected = Pointers::Get().Selected();
    const Ref<InputField> field = selected ? selected->Get<InputField>() : nullptr;
    const std::string typed = base::ValidUtf8(text);
    const auto nextStart = [](std::string_view bytes, std::size_t i) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so a letter of three bytes is
        // taken as one.
        while (++i < bytes.size() && (bytes[i] & 0xC0) == 0x80) {
        }
        return i;
    };
    for (std::size_t i = 0; i < typed.size();) {
        if (!field || !field->isFocused_) return; // a listener may have ended it
        const std::size_t next = nextStart(typed, i);
        const std::string_view character = std::string_view(typed).substr(i, next - i);
        i = next;
        if (character == "\n") {
            field->Deactivate();
        } else if (character == "\b") {
            std::size_t last = 0;
            // Finds where the last character begins, so that a backspace removes all its bytes. An
            // empty text stays as it is.
            for (std::size_t k = 0; k < field->text_.size(); k = nextStart(field->text_, k)) last = k;
            if (!field->readOnly) field->SetText(field->text_.substr(0, last));
        } else if (field->Accepts(character)) {
            field->SetText(field->text_ + std::string(character));
        }
    }
}

void InputField::SetText(std::string text) {
    if (characterLimit > 0) {
        // The cut may fall between the two halves of a pair. With a limit of 3, two letters and an
        // emoji leave the first half as third unit, which is dropped, and the two letters remain.
        std::u16string units = base::ToUtf16(text).substr(0, static_cast<std::size_t>(characterLimit));
        const bool endsInHalf = !units.empty() && (units.back() & 0xFC00) == 0xD800; // an emoji has two units
        if (endsInHalf) units.pop_back();
        text = base::FromUtf16(units);
    }
    if (text == text_) return;
    text_ = std::move(text);
    ShowText();
    const std::string told = text_; // a listener may set another one
    onValueChanged.Raise(told);
}

void InputField::ShowText() {
    if (textComponent)
        textComponent->SetText(contentType == Content::Password ? std::string(base::Utf16Length(text_), '*') : text_);
    if (placeholder) placeholder->SetEnabled(text_.empty());
}

} // namespace engine
