#pragma once

#include "base/Fields.h"
#include "world/ai/tree/BTValue.h"

#include <memory>

namespace OBT {

enum class NODE_CLASS { ACTION, COMPOSITE, CONDITION, DECORATORS };
enum class NODE_TYPE {
    COM_SELECTOR,
    COM_SEQUENCE,
    COM_IFELSE,
    CON_AND,
    CON_OR,
    CON_TARGET_CONDITION,
    CON_VALUE_COMPARE,
    DE_NOT,
    ACT_TARGET_ACTION
};

class OBTTree;

/// What the nodes of a tree are ticked with.
struct NodePar {
    OBTTree* tree = nullptr;
    IBTObject* target = nullptr;
    float deltaTime = 0, time = 0;
};

struct ONodeSaveData {
    int NodeType = 0, NodeID = 0, ChildCount = 0;
    std::string NodeName, NodeDes;
    std::vector<float> AttValue; // of the kind

    template<class V>
    void Fields(V& v) {
        v("NodeType", NodeType);
        v("NodeID", NodeID);
        v("ChildCount", ChildCount);
        v("NodeName", NodeName);
        v("NodeDes", NodeDes);
        v("AttValue", AttValue, base::StoredArray());
    }
};

struct OBTTreeSaveData {
    int ID = 0;
    std::string Name, Description;
    std::vector<ONodeSaveData> Nodes;

    template<class V>
    void Fields(V& v) {
        v("ID", ID);
        v("Name", Name);
        v("Description", Description);
        v("Nodes", Nodes, base::StoredArray());
    }
};

/// A node, which owns its children.
class ONode {
public:
    static constexpr int Unlimited = -1;

    virtual ~ONode() = default;
    virtual int MaxChildCount() const { return Unlimited; }
    virtual NODE_CLASS NodeClass() const { return NODE_CLASS::ACTION; }
    virtual NODE_TYPE NodeType() const { return NODE_TYPE::COM_SELECTOR; }

    /// One that answers RUNING goes on at the next tick, without being entered again.
    NODE_STATE Tick(const NodePar& par);
    /// Stops it, and what runs below it.
    void Abort(const NodePar& par);
    void Init() { OnInit(); }
    void Release() { OnRelease(); }

    ONode& AddChild(std::unique_ptr<ONode> c);
    /// Null when it is no child of this node.
    std::unique_ptr<ONode> RemoveChild(const ONode& c);
    ONode* Parent() const { return parent; }
    /// Of the same kinds and with the same settings; none of them runs.
    std::unique_ptr<ONode> CloneAll() const;

    virtual void Load(const ONodeSaveData& record);
    virtual void Save(ONodeSaveData& record) const;

    std::string name;
    int id = 0;

protected:
    virtual NODE_STATE OnUpdate(const NodePar&) { return NODE_STATE::INVALID; }
    virtual void OnAbort(const NodePar&) {}
    virtual void OnEnter(const NodePar&) {}
    virtual void OnExit(const NodePar&) {}
    virtual void OnInit() {}
    virtual void OnRelease() {}
    /// A new node of the kind, with the kind's own settings.
    virtual std::unique_ptr<ONode> CloneSingle() const { return std::make_unique<ONode>(); }

    std::vector<std::unique_ptr<ONode>> childs;

private:
    ONode* parent = nullptr;
    NODE_STATE currentState = NODE_STATE::INVALID;
};

/// Goes on with the child that was running.
class OCompositeNode : public ONode {
protected:
    void OnEnter(const NodePar&) override { currentIndex = 0; }
    /// Ticks children until one answers `stop` or runs; `otherwise` when none does.
    NODE_STATE TickUntil(const NodePar& par, NODE_STATE stop, NODE_STATE otherwise);

    std::size_t currentIndex = 0;
};

/// What a kind of node says of itself.
template<class Self, class Base, NODE_CLASS Class, NODE_TYPE Type, int MaxChildren>
class NodeKind : public Base {
public:
    int MaxChildCount() const override { return MaxChildren; }
    NODE_CLASS NodeClass() const override { return Class; }
    NODE_TYPE NodeType() const override { return Type; }

protected:
    std::unique_ptr<ONode> CloneSingle() const override {
        auto clone = std::make_unique<Self>();
        if constexpr (requires { typename Self::Settings; })
            static_cast<typename Self::Settings&>(*clone) = static_cast<const Self&>(*this);
        return clone;
    }
};

template<class Self, NODE_TYPE Type, int MaxChildren = ONode::Unlimited>
using CompositeKind = NodeKind<Self, OCompositeNode, NODE_CLASS::COMPOSITE, Type, MaxChildren>;
template<class Self, NODE_CLASS Class, NODE_TYPE Type>
using OLeafNode = NodeKind<Self, ONode, Class, Type, 0>;

/// Until a child succeeds.
class OSelector : public CompositeKind<OSelector, NODE_TYPE::COM_SELECTOR> {
    NODE_STATE OnUpdate(const NodePar& par) override {
        return TickUntil(par, NODE_STATE::SUCCESS, NODE_STATE::FAILURE);
    }
};

/// Until a child fails.
class OSequence : public CompositeKind<OSequence, NODE_TYPE::COM_SEQUENCE> {
    NODE_STATE OnUpdate(const NodePar& par) override {
        return TickUntil(par, NODE_STATE::FAILURE, NODE_STATE::SUCCESS);
    }
};

/// Its children are a condition, a branch, and perhaps another one.
class OIfelse : public CompositeKind<OIfelse, NODE_TYPE::COM_IFELSE, 3> {
    NODE_STATE OnUpdate(const NodePar& par) override;
};

/// Fails at the first child that fails.
class OAnd : public NodeKind<OAnd, ONode, NODE_CLASS::CONDITION, NODE_TYPE::CON_AND, ONode::Unlimited> {
    NODE_STATE OnUpdate(const NodePar& par) override;
};

/// Ticks all children.
class OOr : public NodeKind<OOr, ONode, NODE_CLASS::CONDITION, NODE_TYPE::CON_OR, ONode::Unlimited> {
    NODE_STATE OnUpdate(const NodePar& par) override;
};

class ONot : public NodeKind<ONot, ONode, NODE_CLASS::DECORATORS, NODE_TYPE::DE_NOT, 1> {
    NODE_STATE OnUpdate(const NodePar& par) override;
};

struct ConditionSettings {
    int conditionType = 0;
};
class OTargetCondition : public OLeafNode<OTargetCondition, NODE_CLASS::CONDITION, NODE_TYPE::CON_TARGET_CONDITION>,
                         public ConditionSettings {
public:
    using Settings = ConditionSettings;
    void Load(const ONodeSaveData& record) override;
    void Save(ONodeSaveData& record) const override;

private:
    NODE_STATE OnUpdate(const NodePar& par) override;
};

struct CompareSettings {
    COMPARE_TYPE compareType = COMPARE_TYPE::EQUAL;
    BTVALUE_TYPE valueType = BTVALUE_TYPE::INT; // for the record; the operands have their own
    BTValue left, right;                        // not in the record
};
class OValueCompare : public OLeafNode<OValueCompare, NODE_CLASS::CONDITION, NODE_TYPE::CON_VALUE_COMPARE>,
                      public CompareSettings {
public:
    using Settings = CompareSettings;
    void Load(const ONodeSaveData& record) override;
    void Save(ONodeSaveData& record) const override;

private:
    NODE_STATE OnUpdate(const NodePar& par) override;
};

struct ActionSettings {
    int actionType = 0;
};
class OTargetAction : public OLeafNode<OTargetAction, NODE_CLASS::ACTION, NODE_TYPE::ACT_TARGET_ACTION>,
                      public ActionSettings {
public:
    using Settings = ActionSettings;
    void Load(const ONodeSaveData& record) override;
    void Save(ONodeSaveData& record) const override;

private:
    NODE_STATE OnUpdate(const NodePar& par) override { return par.target->DoAction(actionType); }
    void OnAbort(const NodePar& par) override { par.target->AbortAction(actionType); }
};

struct NodeCreator {
    /// Null for a number that is no NODE_TYPE.
    static std::unique_ptr<ONode> CreatNode(int type);
};

class OBTTree {
public:
    OBTTree() = default;
    OBTTree(const OBTTree&) = delete;
    OBTTree& operator=(const OBTTree&) = delete;

    /// The target has to outlive its use by the tree.
    void SetTargetObject(IBTObject* target) { nodePar.target = target; }
    /// Nothing without a target or a root.
    void Tick(float deltaTime, float time);
    /// Takes the id and the texts.
    void Load(const OBTTreeSaveData& record);
    const NodePar& Par() const { return nodePar; }

    int id = 0;
    std::string name, description;
    std::unique_ptr<ONode> Node;
    NODE_STATE nodeState = NODE_STATE::INVALID; // of the last tick

private:
    NodePar nodePar{this};
};

} // namespace OBT
