#pragma once

#include "engine/canvas/CanvasText.h"

#include <optional>
#include <string>
#include <vector>

namespace engine {

/// A control that players can use while it is interactable. A value that code sets is told like one that the player
/// sets, but only when it is another one.
class Selectable : public Component, public PointerHandler {
public:
    bool interactable = true;
    Ref<Graphic> targetGraphic; // shows the state

    /// Enabled, and no group above forbids it.
    bool IsInteractable() const;

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("interactable", interactable);
        v("targetGraphic", targetGraphic);
    }
};

class Button : public Selectable {
public:
    WidgetEvent<> onClick;

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;
};

class ToggleGroup;

class Toggle : public Selectable {
public:
    WidgetEvent<bool> onValueChanged;
    Ref<Graphic> graphic; // shows that it is on

    bool IsOn() const { return isOn_; }
    void SetOn(bool on);
    ToggleGroup* GetGroup() const { return group_.Get(); }
    void SetGroup(ToggleGroup* group);

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Selectable::Fields(v);
        v("isOn", isOn_);
        v("group", group_);
        v("graphic", graphic);
    }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void Join();
    void Leave();

    Ref<ToggleGroup> group_;
    bool isOn_ = false;
    bool joins_ = false; // between its enable and disable hooks, which lag behind the flags of the tree
};

/// At most one of its toggles is on.
class ToggleGroup : public Component {
public:
    bool allowSwitchOff = false;

    Toggle* ActiveToggle() const;
    void SetAllOff();

    template<class V>
    void Fields(V& v) {
        Component::Fields(v);
        v("allowSwitchOff", allowSwitchOff);
    }

private:
    friend class Toggle;
    bool HasOtherOn(const Toggle& except) const;
    void SwitchOffOthers(const Toggle& except);
    std::vector<Toggle*> toggles_; // the active ones
};

/// A value between two others that a finger drags along a rectangle.
class Slider : public Selectable {
public:
    enum class Direction { LeftToRight = 0, RightToLeft = 1, BottomToTop = 2, TopToBottom = 3 };

    WidgetEvent<float> onValueChanged;
    Direction direction = Direction::LeftToRight;
    bool wholeNumbers = false;
    Ref<RectTransform> fillRect, handleRect;

    float Value() const { return value_; }
    void SetValue(float value);
    float MinValue() const { return minValue_; }
    float MaxValue() const { return maxValue_; }
    void SetRange(float min, float max);
    /// 0 to 1.
    float NormalizedValue() const;

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Selectable::Fields(v);
        v("direction", direction);
        v("minValue", minValue_);
        v("maxValue", maxValue_);
        v("wholeNumbers", wholeNumbers);
        v("value", value_);
        v("fillRect", fillRect);
        v("handleRect", handleRect);
    }

protected:
    void OnEnabled() override { Show(); }

private:
    void Show();
    float minValue_ = 0, maxValue_ = 1, value_ = 0;
};

/// Shows, and moves, the part of something that is seen. A view follows the bar's moves, not what views show in it.
class Scrollbar : public Selectable {
public:
    WidgetEvent<float> onValueChanged;
    Slider::Direction direction = Slider::Direction::LeftToRight;
    Ref<RectTransform> handleRect;

    float Value() const { return value_; }
    void SetValue(float value);
    void ShowPlace(float value);
    /// How often SetValue or a finger has given it another value.
    int Moves() const { return moves_; }
    /// Of the handle, 0 to 1.
    float Size() const { return size_; }
    void SetSize(float size);

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Selectable::Fields(v);
        v("direction", direction);
        v("handleRect", handleRect);
        v("value", value_);
        v("size", size_);
    }

protected:
    void OnEnabled() override {
        finger_.reset();
        Show();
    }

private:
    void Show();
    float value_ = 0, size_ = 0.2f;
    int moves_ = 0;
    std::optional<int> finger_; // that holds it
};

class Dropdown : public Selectable {
public:
    struct Option {
        std::string text;
        Ref<Sprite> image;
        template<class V>
        void Fields(V& v) {
            v("text", text);
            v("image", image);
        }
    };
    WidgetEvent<int> onValueChanged;
    Ref<Text> captionText;

    const std::vector<Option>& Options() const { return options_; }
    void SetOptions(std::vector<Option> options);
    int Value() const { return value_; }
    void SetValue(int value);
    /// The list of options is open. Choosing one is SetValue.
    bool IsExpanded() const { return isExpanded_; }
    void Show() { isExpanded_ = IsInteractable(); }
    void Hide() { isExpanded_ = false; }

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Selectable::Fields(v);
        v("options", options_);
        v("value", value_);
        v("captionText", captionText);
    }

protected:
    void OnEnabled() override { ShowCaption(); }

private:
    void ShowCaption();
    std::vector<Option> options_;
    int value_ = 0;
    bool isExpanded_ = false;
};

/// A text that the player edits. It gets what is typed while it is selected.
class InputField : public Selectable {
public:
    enum class Content { Standard = 0, IntegerNumber = 2, DecimalNumber = 3, Alphanumeric = 4, Password = 7 };

    WidgetEvent<const std::string&> onValueChanged;
    WidgetEvent<const std::string&> onEndEdit;
    Content contentType = Content::Standard;
    int characterLimit = 0; // 0 for any number
    bool readOnly = false;
    Ref<TextGraphic> textComponent;
    Ref<Graphic> placeholder; // seen while the field is empty

    const std::string& GetText() const { return text_; }
    void SetText(std::string text);
    bool IsFocused() const { return isFocused_; }
    void Activate();
    /// Ends the editing.
    void Deactivate();

    /// What the player types into the focused field, one character after the other; '\b' takes one back, '\n' ends the
    /// editing.
    static void Type(std::string_view text);

    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerKind kind, PointerEventData& data) override;

    template<class V>
    void Fields(V& v) {
        Selectable::Fields(v);
        v("text", text_);
        v("contentType", contentType);
        v("characterLimit", characterLimit);
        v("readOnly", readOnly);
        v("textComponent", textComponent);
        v("placeholder", placeholder);
    }

protected:
    void OnEnabled() override { ShowText(); }
    void OnDisabled() override { Deactivate(); }

private:
    bool Accepts(std::string_view character) const;
    void ShowText();
    std::string text_;
    bool isFocused_ = false;
};
/// An input field over a mesh text.
class MeshInputField : public InputField {};

} // namespace engine
