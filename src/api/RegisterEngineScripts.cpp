#include "api/Register.h"
#include "engine/Register.h"
#include "engine/core/Node.h"
#include "engine/playback/Animator.h"
#include "script/binding/State.h"

using namespace engine;

/// The engine's objects as scripts handle them. Members that are described for templates are there anyhow; those whose
/// change has to show are replaced here.
void RegisterEngineScripts(script::State& state) {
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
        .Variable("parent", &Node::Parent)
        .Variable("childCount", &Node::ChildCount)
        .Variable("position", &Node::Position, &Node::SetPosition)
        .Variable("localPosition", &Node::LocalPosition, &Node::SetLocalPosition)
        .Variable("localScale", &Node::LocalScale, &Node::SetLocalScale)
        .Variable("rotation", &Node::Rotation, &Node::SetRotation)
        .Variable("localRotation", &Node::LocalRotation, &Node::SetLocalRotation)
        .Variable("eulerAngles", &Node::EulerAngles, &Node::SetEulerAngles)
        .Variable("localEulerAngles", &Node::LocalEulerAngles, &Node::SetLocalEulerAngles)
        .Variable("layer", &Node::Layer, &Node::SetLayer)
        .Function("GetSiblingIndex", &Node::SiblingIndex)
        .Function("SetSiblingIndex", &Node::SetSiblingIndex)
        .Function("SetActive", &Node::SetActive)
        .Function("GetChild", &Node::Child)
        .Function("Find", &Node::FindChild)
        .Function("SetParent", [](Node& node, Node* parent,
                                  std::optional<bool> keepWorld) { node.SetParent(parent, keepWorld.value_or(true)); })
        .Function("GetComponent", [](Node& node, std::string_view className) { return node.Get(className); });
    state.GetClass<Component>("Component")
        .Variable("gameObject", &Component::GetNode)
        .Variable("transform", &Component::GetNode)
        .Variable("enabled", &Component::IsEnabled, &Component::SetEnabled);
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
