/*
 * Gives scripts the engine's objects, nodes, components and animators, and then the canvas classes
 * through RegisterCanvasScripts. What a node offers as a place in the tree is described once, in
 * RegisterPlace, and applied to Node and to RectTransform. Those functions take an AnyNode, so a
 * node and a component of it serve equally well.
 */
#include "api/Register.h"
#include "engine/Register.h"
#include "engine/core/Node.h"
#include "engine/playback/Animator.h"
#include "ui/ScriptValues.h"

using namespace engine;

namespace {

// Of a node, which may be given as one of its components.
template<auto Get>
auto Of(AnyNode place) {
    // The result is a copy, even where the node's getter returns a reference. A change to it
    // reaches the node only when it is assigned back through SetOf.
    return ((*place).*Get)();
}
// T has to be the setter's exact parameter type, or the member pointer doesn't match. The value is
// taken without reference or const, so it lives in this call even for a setter that wants a const
// reference.
template<class T, void (Node::*Set)(T)>
void SetOf(AnyNode place, std::decay_t<T> value) {
    ((*place).*Set)(value);
}

/// A place in the tree: a node, and its rectangle alike.
void RegisterPlace(script::Module place) {
    place.Variable("parent", &Of<&Node::Parent>)
        .Variable("childCount", &Of<&Node::ChildCount>)
        .Variable("position", &Of<&Node::Position>, &SetOf<Vec3, &Node::SetPosition>)
        .Variable("localPosition", &Of<&Node::LocalPosition>, &SetOf<Vec3, &Node::SetLocalPosition>)
        .Variable("localScale", &Of<&Node::LocalScale>, &SetOf<Vec3, &Node::SetLocalScale>)
        .Variable("rotation", &Of<&Node::Rotation>, &SetOf<Quat, &Node::SetRotation>)
        .Variable("localRotation", &Of<&Node::LocalRotation>, &SetOf<Quat, &Node::SetLocalRotation>)
        .Variable("eulerAngles", &Of<&Node::EulerAngles>, &SetOf<Vec3, &Node::SetEulerAngles>)
        .Variable("localEulerAngles", &Of<&Node::LocalEulerAngles>, &SetOf<Vec3, &Node::SetLocalEulerAngles>)
        .Function("GetSiblingIndex", &Of<&Node::SiblingIndex>)
        .Function("SetSiblingIndex", &SetOf<int, &Node::SetSiblingIndex>)
        .Function("GetChild", [](AnyNode place, int index) { return place->Child(index); })
        .Function("Find", [](AnyNode place, std::string_view path) { return place->FindChild(path); })
        .Function("SetParent",
                  [](AnyNode place, AnyNode parent, std::optional<bool> keepWorld) {
                      // Only a missing keepWorld becomes true; a false that the script gives is
                      // kept.
                      place->SetParent(parent, keepWorld.value_or(true));
                  })
        .Function("GetComponent", [](AnyNode place, std::string_view className) { return place->Get(className); });
}

} // namespace

/// The engine's objects as scripts handle them. Members that are described for templates are there anyhow; those whose
/// change has to show are replaced here.
void RegisterEngineScripts(script::State& state) {
    // This has to run before the lines below, as they replace some of the members that it
    // describes.
    RegisterEngine();
    state.GetClass<Object>("Object")
        .Variable("name", &Object::Name, &Object::SetName)
        .Function("GetInstanceID", &Object::InstanceId);
    state
        .GetClass<Node>("Node")
        // A node is its own place in the tree.
        .Variable("gameObject", [](Node& node) { return &node; })
        .Variable("transform", [](Node& node) { return &node; })
        .Variable("activeSelf", &Node::ActiveSelf)
        .Variable("activeInHierarchy", &Node::ActiveInHierarchy)
        .Variable("layer", &Node::Layer, &Node::SetLayer)
        .Function("SetActive", &Node::SetActive);
    RegisterPlace(state.GetClass<Node>());
    // A component answers to gameObject and transform with its node, and a node with itself, so a
    // script may ask for either name on either object and ends at the same node.
    state.GetClass<Component>("Component")
        .Variable("gameObject", &Component::GetNode)
        .Variable("transform", &Component::GetNode)
        .Variable("enabled", &Component::IsEnabled, &Component::SetEnabled);
    RegisterPlace(state.GetClass<RectTransform>("RectTransform"));
    // Play fills in what a script leaves out: a name alone plays on layer 0 from progress 0.
    state.GetClass<Animator>("Animator")
        .Function("Play",
                  [](Animator& animator, const std::string& name, std::optional<int> layer,
                     std::optional<float> progress) { animator.Play(name, layer.value_or(0), progress.value_or(0)); })
        .Function("CrossFade",
                  [](Animator& animator, const std::string& name, float blend) { animator.CrossFade(name, blend); })
        .Function("Stop", &Animator::Stop)
        .Function("SetFloat",
                  [](Animator& animator, const std::string& name, float value) { animator.SetFloat(name, value); });
    RegisterCanvasScripts(state);
}
