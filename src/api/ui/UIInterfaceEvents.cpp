// How the scripts listen to their widgets. A hookup takes the place of those before it, except where it says "too".
#include "api/ui/UIFacades.h"
#include "logic/support/Debug.h"
#include "ui/ScriptValues.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/EventTriggerListener.h"
#include "ui/widgets/PlaySoundManager.h"
#include "ui/widgets/ScrollWidgets.h"

namespace LuaInterfaces {
namespace {

using namespace engine;
using ClientLogic::Debug;
using script::LuaFunction;
/// What a script gave behind its function, and gets back with each event. The first one names the sound of a click.
using Params = script::ExtraArguments;
/// Left out: the default one. 0 is silence.
using Sound = std::optional<int>;

// An empty Sound becomes the default sound here, so callers can pass on what the script left out
// without testing it.
void Play(Sound sound) { PlaySoundManager::Instance().PlayClick(sound.value_or(PlaySoundManager::DefaultSound)); }

// Three cases: no list at all plays the default sound, an empty list plays nothing, and otherwise
// the first value is printed as text and parsed as a number. A first value of 12 plays sound 12;
// one that does not parse becomes 0, which is silence.
void PlayClickSound(const Params& params) {
    if (!params) return Play({});
    if (!params->empty()) Play(base::ParseInt32(params->front().Print()).value_or(0));
}

template<class Event, class F>
void Replace(Event& event, F&& listener) {
    // The event is emptied before the new listener goes in; the other order would throw the new
    // one away as well.
    event = {};
    event.Add(std::forward<F>(listener));
}

/// A listener that hands the script the widget instead of the event's value.
template<class W>
auto WithWidget(W* widget, const LuaFunction& func, Sound sound) {
    // The generic parameter pack lets one listener fit events with different values, such as a
    // toggle's or a dropdown's. The script function runs before the sound.
    return [widget = Ref<W>(widget), func, sound](const auto&...) {
        func.Call(widget);
        Play(sound);
    };
}
// Passed where an event should make no noise, since an empty Sound would mean the default one.
constexpr Sound Silence = 0;

// Pointer events.

void AddFunc(Node* go, PointerKind type, const LuaFunction& luafunc, const Params& params) {
    // A missing node or function leaves the handlers that are already there untouched.
    if (!go || !luafunc) return;
    // The node's trigger list is looked up for this kind of event, and the handler in it is set
    // for the same kind; both calls must get the same type.
    EventTriggerListener::AddEventHandle(EventTriggerListener::GetTriggers(*go, type), type,
                                         [go = Ref<Node>(go), type, luafunc, params](PointerEventData& data) {
                                             luafunc.Call(go, &data, params);
                                             // The params go back to the script with every kind of
                                             // event, but they choose a sound only for a click. A
                                             // drag handler can therefore carry a first value that
                                             // is no sound number.
                                             if (type == PointerKind::Click) PlayClickSound(params);
                                         });
}

template<PointerKind Type>
void AddToNode(Node* go, const LuaFunction& luafunc, const Params& params) {
    // The kind is a template argument so that each instance has the plain signature that
    // registration needs, and one body serves Click, Down, Up, Exit, Drag and EndDrag.
    AddFunc(go, Type, luafunc, params);
}

template<PointerKind Type>
void AddToTrigger(EventTrigger* trigger, const LuaFunction& luafunc) {
    if (!trigger || !luafunc) return;
    // Works directly on the trigger's own list. The script gets just the event data: no node, no
    // params and no click sound, unlike AddFunc.
    EventTriggerListener::AddEventHandle(trigger->triggers, Type,
                                         [luafunc](PointerEventData& data) { luafunc.Call(&data); });
}

void AddButtonClick(Button* button, const LuaFunction& luafunc, const Params& params) {
    if (!button || !luafunc) return;
    // The params are kept only to choose the sound; unlike a node's handler, the button's function
    // does not get them back.
    Replace(button->onClick, [button = Ref<Button>(button), luafunc, params] {
        luafunc.Call(button);
        PlayClickSound(params);
    });
}

void AddImageClick(Image* image, const LuaFunction& luafunc, const Params& params) {
    // A missing image is the one missing target among these click hookups that is logged.
    if (!image) return Debug::LogWarning("Click Image is null!");
    // The handler sits on the image's node, so the script function receives that node and not the
    // image, and it shares the node's Click handling with AddFunc.
    AddFunc(image->GetNode(), PointerKind::Click, luafunc, params);
}

/// Others too, and without a sound.
void AddOwnClick(AnyNode go, const LuaFunction& luafunc, const Params& params) {
    if (!go || !luafunc) return;
    // AppendHandle is used in place of AddEventHandle, which keeps the handlers before it. The
    // function gets the node and the params but not the event data.
    EventTriggerListener::AppendHandle(
        EventTriggerListener::GetTriggers(*go, PointerKind::Click), PointerKind::Click,
        [go = Ref<Node>(go.node), luafunc, params](PointerEventData&) { luafunc.Call(go, params); });
}

/// Others too, and once.
void AddDown(AnyNode go, const base::Delegate<void()>& call) {
    // The delegate is handed over as it is, so it gets no node and no event data.
    if (go && call) EventTriggerListener::AddOnce(*go, PointerKind::Down, call);
}

void RemoveFunc(AnyNode go, PointerKind type) {
    // Removal goes by kind, not by function: the script cannot name a single handler to take off.
    if (go) EventTriggerListener::RemoveHandle(EventTriggerListener::GetTriggers(*go, type), type);
}

// Links.

void AddHrefClick(InlineText* text, const decltype(InlineText::OnHrefClick)::Listener& func) {
    // The listener has the event's own signature and goes in unwrapped, so the script gets the
    // event's values instead of the widget, and no sound is played.
    if (text && func) Replace(text->OnHrefClick, func);
}

void AddOtherClick(InlineText* text, const decltype(InlineText::OnOtherClick)::Listener& func) {
    if (text && func) Replace(text->OnOtherClick, func);
}

void AddLinkClick(MeshText* text, const decltype(MeshTextEvents::onLinkSelection)::Listener& func) {
    // The selection events live in a separate component on the text's node, which is added on
    // first use. Links and lines share that component but have their own events, so replacing one
    // leaves the other alone.
    if (text && func) Replace(text->GetNode()->GetOrAdd<MeshTextEvents>()->onLinkSelection, func);
}

void AddLineClick(MeshText* text, const decltype(MeshTextEvents::onLineSelection)::Listener& func) {
    if (text && func) Replace(text->GetNode()->GetOrAdd<MeshTextEvents>()->onLineSelection, func);
}

// Values.

void Toggle_OnValueChanged(Toggle* toggle, const LuaFunction& func, Sound sound) {
    if (toggle && func) Replace(toggle->onValueChanged, WithWidget(toggle, func, sound));
}

void Slider_OnValueChanged(Slider* slider, const LuaFunction& func, Sound sound) {
    if (!slider) return;
    // Written out instead of using WithWidget because the script needs the value as well as the
    // slider.
    Replace(slider->onValueChanged, [slider = Ref<Slider>(slider), func, sound](float value) {
        func.Call(slider, value);
        // An explicit 0 or default number ends in a warning without a sound. An empty Sound equals
        // neither of them, so leaving the argument out passes this test and plays the default
        // sound.
        if (sound == 0 || sound == PlaySoundManager::DefaultSound) return Debug::LogWarning("Sound id is invalid!");
        Play(sound);
    });
}

void SliderNode_OnValueChanged(Node* go, const LuaFunction& func) {
    // The script may name the node instead of the slider; a node without a Slider changes nothing.
    auto* slider = go ? go->Get<Slider>() : nullptr;
    if (!slider || !func) return;
    // This form passes the value alone and plays the default sound on each change; it has no way
    // to choose another.
    Replace(slider->onValueChanged, [func](float value) {
        func.Call(value);
        Play({});
    });
}

/// Others too.
void Dropdown_OnValueChanged(Dropdown* dropdown, const LuaFunction& func, Sound sound) {
    // Add without Replace, so hooking up the same function twice makes it run twice for one
    // change.
    if (dropdown && func) dropdown->onValueChanged.Add(WithWidget(dropdown, func, sound));
}

/// Others too.
void InputField_OnValueChanged(InputField* input, const LuaFunction& func) {
    // The empty Sound means the default click after each change of the text, not silence.
    if (input && func) input->onValueChanged.Add(WithWidget(input, func, {}));
}

void OnEndEdit(InputField* input, const LuaFunction& func) {
    // Silence has to be given here; an empty Sound would play the default click when editing ends.
    if (input && func) Replace(input->onEndEdit, WithWidget(input, func, Silence));
}

/// Others too.
void Scroll_OnValueChanged(ScrollRect* scroll, const base::Delegate<void(Vec2)>& func) {
    if (scroll && func) scroll->onValueChanged.Add(func);
}

void Page_OnValueChanged(UIPageScroll* scroll, const base::Delegate<void(UIPageScroll&)>& func) {
    // OnPageChanged is assigned the delegate itself, so the page scroll holds this one function
    // and a later hookup takes its place.
    if (scroll && func) scroll->OnPageChanged = func;
}

void ScrollVelocity_SetEndFunc(AnyNode scroll, const base::Delegate<void()>& func) {
    if (!scroll || !func) return;
    // The component is added if the node has none, so it may be brand new; Init is called on it
    // before the end function is set.
    auto* velocity = scroll.GetOrAdd<UIVelocityScroll>();
    velocity->Init();
    velocity->OnEndFunc = func;
}

} // namespace

void RegisterUIEvents(script::Module& facade) {
    using enum PointerKind;
    // One script name covers several native forms, told apart by the first argument: AddClick
    // takes a button, a node, an image, an event trigger or an inline text. A new form must differ
    // from the others in its argument types.
    facade.Function("AddClick", &AddButtonClick, &AddToNode<Click>, &AddImageClick, &AddToTrigger<Click>, &AddHrefClick)
        .Function("AddPressDown", &AddToNode<Down>, &AddToTrigger<Down>)
        .Function("AddPressUp", &AddToNode<Up>, &AddToTrigger<Up>)
        .Function("AddPointerExit", &AddToNode<Exit>)
        .Function("AddExit", &AddToNode<Exit>)
        .Function("AddDrag", &AddToNode<Drag>)
        .Function("AddDragEnd", &AddToNode<EndDrag>)
        .Function("AddFunc", &AddFunc)
        .Function("AddOwnClick", &AddOwnClick)
        .Function("AddDown", &AddDown)
        .Function("AddOtherClick", &AddOtherClick)
        .Function("AddLinkClick", &AddLinkClick)
        .Function("AddLineClick", &AddLineClick)
        .Function("RemoveClick", [](AnyNode go) { RemoveFunc(go, PointerKind::Click); })
        .Function("RemoveFunc", &RemoveFunc)
        .Function("ClearTrigger",
                  [](EventTrigger* trigger) {
                      // This empties the trigger's whole list, whatever the kind of event, where
                      // RemoveFunc takes off one kind.
                      if (trigger) trigger->triggers.clear();
                  })
        // Also with the list as a handler gets it back.
        .Function(
            "PlayClickSound", [](const base::VariantList& params) { PlayClickSound(params); }, &PlayClickSound)

        .Function("Toggle_OnValueChanged", &Toggle_OnValueChanged)
        .Function("Slider_OnValueChanged", &Slider_OnValueChanged, &SliderNode_OnValueChanged)
        .Function("Dropdown_OnValueChanged", &Dropdown_OnValueChanged)
        .Function("InputField_OnValueChanged", &InputField_OnValueChanged)
        .Function("OnEndEdit", &OnEndEdit)
        .Function("OnValueChanged", &Scroll_OnValueChanged, &Page_OnValueChanged)
        .Function("ScrollVelocity_SetEndFunc", &ScrollVelocity_SetEndFunc);
}

} // namespace LuaInterfaces
