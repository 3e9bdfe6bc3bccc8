#pragma once

#include "engine/core/Node.h"
#include "engine/render/Renderer.h"

#include <string>

namespace Utility {

/// Searches and changes in the scene tree.
/// A node comes before those below it. Where the text doesn't say otherwise, nothing happens for a node that is null or
/// destroyed.
class NodeTools {
    using Node = engine::Node;
    template<class T>
    using Ref = base::Ref<T>;

public:
    /// The node has to be there. When it is so already, nothing runs.
    static void SetActiveSelf(Ref<Node> go, bool active) { go->SetActive(active); }
    static void SetActive(Ref<Node> go, bool active) {
        if (go) go->SetActive(active);
    }
    /// The node and all below it, each by itself.
    static void SetActiveChildren(Ref<Node> tf, bool active);

    /// A direct child by name or path, else one further down. Null, with a warning for an absent node, when there is
    /// none.
    static Node* DeepSearch(Ref<Node> t, const std::string& s);
    /// By name only. A deep search goes through all below one child before it looks at the next.
    static Node* FindChild(Ref<Node> root, const std::string& name, bool deepSearch);

    /// World position and rotation, also of children that have the same name in both.
    static void CopyTransforms(Ref<Node> src, Ref<Node> dst);
    /// Puts the new node in the place of the old one, which is destroyed. Both have to be there.
    static void ReplaceGameObject(Ref<Node> oldGo, Ref<Node> newGo);

    /// The node and all below it. The layer is a number, no mask.
    static void SetLayerChildren(Ref<Node> tf, int layer);
    /// The node and all below it, as far as they have the name.
    static void SetLayerChildrenByName(Ref<Node> tf, const std::string& tfName, int layer);
    /// All below the node, but not itself. ArgumentError for a layer that doesn't exist.
    static void ChangeLayerRecursively(Ref<Node> trans, std::string_view name);

    /// At the end of the frame; it is inactive at once.
    static void DestroyTransform(Ref<Node> tf);
    static void DestroyChildren(Ref<Node> tf);
    static void RemoveAllChild(Ref<Node> parentTrans, bool immediate);

    /// The node's component, added when it has none. The node has to be there.
    template<class T>
    static T* AddMissingComponent(Ref<Node> go) {
        return go->GetOrAdd<T>();
    }
    /// Adds the component to the node and all below it, where it is missing.
    template<class T>
    static void AddChildComponent(Ref<Node> go) {
        EachNode(go, [](Node& node) { node.GetOrAdd<T>(); });
    }
    /// From the node and all below it.
    template<class T>
    static void RemoveChildComponent(Ref<Node> go) {
        EachNode(go, [](Node& node) { engine::Destroy(node.Get<T>()); });
    }

    // Renderers that show nothing yet stay as they are.
    static void AddMaterial(Ref<engine::Renderer> render, Ref<engine::Material> m);
    static void RemoveMateria(Ref<engine::Renderer> render, Ref<engine::Material> m);

private:
    template<class F>
    static void EachNode(Ref<Node> root, const F& visit) {
        if (!root) return;
        visit(*root);
        for (int i = 0; root && i < root->ChildCount(); ++i) EachNode(root->Child(i), visit);
    }
};

} // namespace Utility
