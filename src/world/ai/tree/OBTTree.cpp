/*
 * Runs a behaviour tree from its root and holds the logic of its node kinds. OBTTree::Tick passes
 * target and times down in NodePar, ONode::Tick puts entry and exit around OnUpdate, and the
 * states come back up the same way. RUNING spans ticks: such a node isn't entered again, and
 * composites go on from currentIndex. Nodes own their children, and settings travel by position in
 * AttValue, so a kind's Load and Save must agree.
 */
#include "world/ai/tree/OBTTree.h"

#include "base/Error.h"
#include "base/Numbers.h"

#include <algorithm>

namespace OBT {

using enum NODE_STATE;

namespace {

NODE_STATE StateOf(bool holds) { return holds ? SUCCESS : FAILURE; }

/// Leaves the setting as it is when the record lacks it.
template<class T>
void LoadAttribute(const ONodeSaveData& record, std::size_t index, T& setting) {
    // With a single entry in the record, OValueCompare takes its compareType from it and keeps the
    // valueType it had.
    if (index < record.AttValue.size()) setting = static_cast<T>(base::ToInt32(record.AttValue[index]));
}

} // namespace

// For the results RUNING, RUNING, SUCCESS over three ticks, OnEnter runs in the first and OnExit
// in the last.
NODE_STATE ONode::Tick(const NodePar& par) {
    if (currentState != RUNING) OnEnter(par);
    currentState = OnUpdate(par);
    if (currentState != RUNING) OnExit(par);
    return currentState;
}

// A node that isn't running ends the walk, so children are reached only through running parents.
// OnAbort comes before the children's, and OnExit isn't called.
void ONode::Abort(const NodePar& par) {
    if (currentState != RUNING) return;
    OnAbort(par);
    currentState = INVALID;
    for (const auto& child : childs) child->Abort(par);
}

ONode& ONode::AddChild(std::unique_ptr<ONode> c) {
    base::Deref(c).parent = this;
    return *childs.emplace_back(std::move(c));
}

std::unique_ptr<ONode> ONode::RemoveChild(const ONode& c) {
    const auto found = std::ranges::find(childs, &c, &std::unique_ptr<ONode>::get);
    if (found == childs.end()) return nullptr;
    // Moved out before the erase, which would otherwise destroy the node. The caller owns it from
    // here.
    auto child = std::move(*found);
    childs.erase(found);
    child->parent = nullptr;
    return child;
}

std::unique_ptr<ONode> ONode::CloneAll() const {
    auto clone = CloneSingle();
    clone->id = id;
    clone->name = name;
    for (const auto& child : childs) clone->AddChild(child->CloneAll());
    return clone;
}

void ONode::Load(const ONodeSaveData& record) {
    id = record.NodeID;
    name = record.NodeName;
}

void ONode::Save(ONodeSaveData& record) const {
    record.NodeType = static_cast<int>(NodeType());
    record.NodeID = id;
    record.NodeName = name;
    record.ChildCount = static_cast<int>(childs.size());
}

NODE_STATE OCompositeNode::TickUntil(const NodePar& par, NODE_STATE stop, NODE_STATE otherwise) {
    if (childs.empty()) return INVALID;
    // currentIndex outlives the call: if child 0 is passed over and child 1 is RUNING, the next
    // tick starts at child 1. The loop never rewinds, so a fresh run needs the index back at 0.
    for (; currentIndex < childs.size(); ++currentIndex)
        if (const NODE_STATE result = childs[currentIndex]->Tick(par); result == stop || result == RUNING)
            return result;
    return otherwise;
}

NODE_STATE OIfelse::OnUpdate(const NodePar& par) {
    if (childs.empty()) return INVALID;
    if (currentIndex == 0) {
        const NODE_STATE condition = childs[0]->Tick(par);
        // Once a branch is chosen, the condition isn't ticked again while currentIndex stays. With
        // two children a failed condition leaves it at 0 and the result is INVALID; it takes a
        // third child to have an else.
        if (condition == SUCCESS) currentIndex = 1;
        if (condition == FAILURE && childs.size() == 3) currentIndex = 2;
    }
    return currentIndex > 0 && currentIndex < childs.size() ? childs[currentIndex]->Tick(par) : INVALID;
}

NODE_STATE OAnd::OnUpdate(const NodePar& par) {
    for (const auto& child : childs)
        if (child->Tick(par) == FAILURE) return FAILURE;
    return SUCCESS;
}

NODE_STATE OOr::OnUpdate(const NodePar& par) {
    bool any = false;
    // Unlike OAnd, which returns at the first failure, this ticks the later children even after a
    // success.
    for (const auto& child : childs) any |= child->Tick(par) == SUCCESS;
    return StateOf(any);
}

NODE_STATE ONot::OnUpdate(const NodePar& par) {
    const NODE_STATE result = childs.empty() ? INVALID : childs[0]->Tick(par);
    return result == SUCCESS ? FAILURE : result == FAILURE ? SUCCESS : result;
}

NODE_STATE OTargetCondition::OnUpdate(const NodePar& par) { return StateOf(par.target->Condition(conditionType)); }

void OTargetCondition::Load(const ONodeSaveData& record) {
    ONode::Load(record);
    LoadAttribute(record, 0, conditionType);
}

void OTargetCondition::Save(ONodeSaveData& record) const {
    ONode::Save(record);
    record.AttValue = {static_cast<float>(conditionType)};
}

NODE_STATE OValueCompare::OnUpdate(const NodePar& par) {
    return StateOf(BTValue::Compare(*par.target, compareType, left, right));
}

void OValueCompare::Load(const ONodeSaveData& record) {
    ONode::Load(record);
    LoadAttribute(record, 0, compareType);
    LoadAttribute(record, 1, valueType);
}

void OValueCompare::Save(ONodeSaveData& record) const {
    ONode::Save(record);
    // Enums are stored by number, LESS with FLOAT as {2, 1}, so reordering them would change what
    // saved trees mean.
    record.AttValue = {static_cast<float>(compareType), static_cast<float>(valueType)};
}

void OTargetAction::Load(const ONodeSaveData& record) {
    ONode::Load(record);
    LoadAttribute(record, 0, actionType);
}

void OTargetAction::Save(ONodeSaveData& record) const {
    ONode::Save(record);
    record.AttValue = {static_cast<float>(actionType)};
}

std::unique_ptr<ONode> NodeCreator::CreatNode(int type) {
    switch (static_cast<NODE_TYPE>(type)) {
    case NODE_TYPE::COM_SELECTOR:
        return std::make_unique<OSelector>();
    case NODE_TYPE::COM_SEQUENCE:
        return std::make_unique<OSequence>();
    case NODE_TYPE::COM_IFELSE:
        return std::make_unique<OIfelse>();
    case NODE_TYPE::CON_AND:
        return std::make_unique<OAnd>();
    case NODE_TYPE::CON_OR:
        return std::make_unique<OOr>();
    case NODE_TYPE::CON_TARGET_CONDITION:
        return std::make_unique<OTargetCondition>();
    case NODE_TYPE::CON_VALUE_COMPARE:
        return std::make_unique<OValueCompare>();
    case NODE_TYPE::DE_NOT:
        return std::make_unique<ONot>();
    case NODE_TYPE::ACT_TARGET_ACTION:
        return std::make_unique<OTargetAction>();
    }
    // An unknown number gives null, so the result needs a test before it is used.
    return nullptr;
}

void OBTTree::Tick(float deltaTime, float time) {
    // Without a target or a root nothing is ticked, and nodeState keeps its last value.
    if (!nodePar.target || !Node) return;
    nodePar.deltaTime = deltaTime;
    nodePar.time = time;
    nodeState = Node->Tick(nodePar);
}

void OBTTree::Load(const OBTTreeSaveData& record) {
    id = record.ID;
    name = record.Name;
    description = record.Description;
}

} // namespace OBT
