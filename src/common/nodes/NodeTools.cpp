/*
 * Walks scene trees by recursion. Changes to a whole subtree go through EachNode, which visits a
 * node before its children, while removal of children uses EachChildFromLast, which copes with a
 * list that shrinks on the way.
 */
#include "common/nodes/NodeTools.h"

#include "engine/core/Layers.h"
#include "logic/support/Debug.h"

namespace Utility {

using base::Ref;
using engine::Node;

namespace {

/// From the last on, so that a child may go when it is visited. Its hooks may take others along.
template<class F>
void EachChildFromLast(Ref<Node> parent, F&& visit) {
    if (!parent) return;
    // Counting down keeps the remaining indices valid when a child goes at once. The parent is
    // tested each time, as a hook may destroy it too.
    for (int i = parent->ChildCount() - 1; i >= 0 && parent; --i)
        if (i < parent->ChildCount()) visit(parent->Child(i));
}

} // namespace

void NodeTools::SetActiveChildren(Ref<Node> tf, bool active) {
    EachNode(tf, [=](Node& node) { node.SetActive(active); });
}

Node* NodeTools::DeepSearch(Ref<Node> t, const std::string& s) {
    if (!t) {
        ClientLogic::Debug::LogWarning("transform is null:");
        return nullptr;
    }
    // Looks at all direct children before going deeper. With a child A that holds an X, followed
    // by a sibling X, this gives the sibling, while a deep FindChild gives the one inside A.
    if (Node* found = t->FindChild(s)) return found;
    for (Node* child : t->Children())
        if (Node* found = DeepSearch(child, s)) return found;
    return nullptr;
}

Node* NodeTools::FindChild(Ref<Node> root, const std::string& name, bool deepSearch) {
    if (!root) return nullptr;
    for (Node* child : root->Children()) {
        if (child->Name() == name) return child;
        if (!deepSearch) continue;
        if (Node* found = FindChild(child, name, true)) return found;
    }
    return nullptr;
}

void NodeTools::CopyTransforms(Ref<Node> src, Ref<Node> dst) {
    // The node goes before its children, because moving it afterwards would carry them away from
    // their copied places.
    dst->SetPosition(src->Position());
    dst->SetRotation(src->Rotation());
    for (Node* child : dst->Children())
        if (Node* source = src->FindChild(child->Name())) CopyTransforms(source, child);
}

void NodeTools::ReplaceGameObject(Ref<Node> oldGo, Ref<Node> newGo) {
    // An old node without a parent leaves the new one under whatever parent it has.
    if (Node* parent = oldGo->Parent()) newGo->SetParent(parent);
    CopyTransforms(oldGo, newGo);
    engine::Destroy(oldGo);
}

void NodeTools::SetLayerChildren(Ref<Node> tf, int layer) {
    EachNode(tf, [=](Node& node) { node.SetLayer(layer); });
}

void NodeTools::SetLayerChildrenByName(Ref<Node> tf, const std::string& tfName, int layer) {
    EachNode(tf, [&](Node& node) {
        // The name limits the change, not the walk: nodes below one with another name are still
        // reached.
        if (node.Name() == tfName) node.SetLayer(layer);
    });
}

void NodeTools::ChangeLayerRecursively(Ref<Node> trans, std::string_view name) {
    if (!trans) return;
    // Looked up before any node changes, so an unknown name leaves the tree untouched.
    const int layer = engine::LayerNamed(name);
    for (Node* child : trans->Children()) SetLayerChildren(child, layer);
}

void NodeTools::DestroyTransform(Ref<Node> tf) {
    if (!tf) return;
    tf->SetActive(false);
    engine::Destroy(tf);
}

void NodeTools::DestroyChildren(Ref<Node> tf) { EachChildFromLast(tf, &DestroyTransform); }

void NodeTools::RemoveAllChild(Ref<Node> parentTrans, bool immediate) {
    // Unlike DestroyChildren, this doesn't deactivate the children first.
    EachChildFromLast(parentTrans,
                      [=](Node* child) { immediate ? engine::DestroyNow(child) : engine::Destroy(child); });
}

void NodeTools::AddMaterial(Ref<engine::Renderer> render, Ref<engine::Material> m) {
    auto materials = render->SharedMaterials();
    if (materials.empty()) return;
    materials.push_back(m);
    render->SetSharedMaterials(std::move(materials));
}

void NodeTools::RemoveMateria(Ref<engine::Renderer> render, Ref<engine::Material> m) {
    auto materials = render->SharedMaterials();
    // Takes out every entry equal to m, also when it was added more than once.
    std::erase(materials, m);
    render->SetSharedMaterials(std::move(materials));
}

} // namespace Utility
