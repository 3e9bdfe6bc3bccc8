#pragma once

#include "base/Numbers.h"
#include "engine/canvas/WidgetEvent.h"
#include "engine/core/Node.h"
#include "script/binding/State.h"
#include "ui/panels/PanelRequest.h"

// How scripts hand over, and get, what the screens are made of.

/// A node, given as itself or as any of its components. Null for nil, and for one that is gone.
struct AnyNode {
    engine::Node* node = nullptr;

    operator engine::Node*() const { return node; }
    engine::Node* operator->() const { return &base::Deref(node); }
    engine::Node& operator*() const { return base::Deref(node); }
    engine::RectTransform* Rect() const { return node ? node->GetRect() : nullptr; }
    template<class T>
    T* Get() const {
        return node ? node->Get<T>() : nullptr;
    }
    template<class T>
    T* GetOrAdd() const {
        return node ? node->GetOrAdd<T>() : nullptr;
    }
};

namespace script {

template<>
struct Value<AnyNode> {
    static constexpr Parameter parameter{Kind::Object, false, &base::ClassOf<engine::Object>};
    static AnyNode Read(const Stack& stack, int index) {
        const base::ObjectRef& object = stack.ToObject(index);
        const auto* component = object.As<engine::Component>();
        return {component ? component->GetNode() : object.As<engine::Node>()};
    }
};

/// A panel is named by a text or a number.
template<>
struct Value<PanelKey> {
    static constexpr Parameter parameter{Kind::Any};
    static PanelKey Read(const Stack& stack, int index) {
        if (stack.Fits(index, {Kind::Number})) return base::ToInt32(stack.ToNumber(index));
        stack.Require(index, {Kind::Text}, "panel");
        return std::string(stack.ToText(index));
    }
};

} // namespace script

/// A member of an engine object, which scripts may use as long as that lives.
template<class T>
base::ObjectRef PartOf(const engine::Object& whole, const T& part) {
    return {const_cast<T*>(&part), base::ClassOf<T>(), whole.Life(), nullptr};
}

/// The getter of a widget's event: `.Variable("onClick", &EventOf<Button, &Button::onClick>)`.
template<class W, auto Member>
base::ObjectRef EventOf(W& widget) {
    return PartOf(widget, widget.*Member);
}

/// What scripts do with the events that tell such values.
template<class... A>
void RegisterWidgetEvent(script::State& state, const char* name) {
    using Event = engine::WidgetEvent<A...>;
    base::ClassRegistry::Register<Event>(name);
    state.GetClass<Event>()
        .Function("AddListener", &Event::Add)
        .Function("RemoveAllListeners", &Event::Clear)
        .Function("Invoke", &Event::Invoke);
}
