#include "engine/core/Node.h"

#include "base/Text.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/RectTransform.h"

namespace engine {

namespace {

Node* top = nullptr;

// The components that a change or a call has yet to reach; used as a stack, since hooks may cause further ones. Those
// that are destroyed meanwhile keep their memory until the end of the frame.
std::vector<Component*>& Reached() {
    static auto* reached = new std::vector<Component*>;
    return *reached;
}

float Divide(float value, float factor) { return std::abs(factor) < 1e-6f ? 0 : value / factor; }

} // namespace

Node::Node(std::string name) : name_(std::move(name)) {}

Node& Node::Top() {
    if (!top) {
        top = new Node("");
        top->active_ = true;
        FrameLoop::Get().NeedShutdown();
    }
    return *top;
}

void Node::EndAll() {
    if (!top) return;
    NotifyAll(&Component::OnQuitting);
    while (!top->children_.empty()) DestroyNow(top->children_.front());
    delete std::exchange(top, nullptr);
}

void Node::EndScene(std::int32_t scene) {
    // hooks may destroy further nodes, or bring them to safety
    std::vector<Ref<Node>> leaving;
    for (Node* node : Top().children_)
        if (node->scene_ == scene) leaving.push_back(node);
    for (const Ref<Node>& node : leaving)
        if (node && node->parent_ == top && node->scene_ == scene) DestroyNow(node);
}

void Node::CheckParent(const Node* parent) {
    if (parent && parent->IsEnded()) throw base::InvalidOperation("the parent was destroyed: " + parent->name_);
}

Node* Node::Create(std::string name, Node* parent) {
    CheckParent(parent);
    Node* node = new Node(std::move(name));
    node->scene_ = FrameLoop::Get().scene;
    node->Link(parent ? parent : &Top());
    node->UpdateActive();
    return node;
}

Node* Node::CreateTemplate(std::string name) {
    Node* node = new Node(std::move(name));
    Adopt(node);
    return node;
}

void Node::Enter(Node* parent) {
    CheckParent(parent);
    if (parent_ || IsEnded()) throw base::InvalidOperation("the node is no template: " + name_);
    Disown(this);
    scene_ = FrameLoop::Get().scene;
    Link(parent ? parent : &Top());
    if (rect_) rect_->Update();
    Moved();
    UpdateActive();
}

void Node::EnterScene(const std::vector<Ref<Node>>& templates, std::int32_t scene) {
    // all nodes are in place before the first hook runs
    const std::size_t begin = Reached().size();
    for (const Ref<Node>& node : templates) {
        if (!node) continue;
        Disown(node.Get());
        node->scene_ = scene;
        node->Link(&Top());
        if (node->rect_) node->rect_->Update();
        node->Moved();
        if (node->activeSelf_) node->SpreadActive(true, Reached());
    }
    SyncFrom(begin);
}

// ---- activity

void Node::SetActive(bool active) {
    if (active == activeSelf_) return;
    activeSelf_ = active;
    if (parent_) parent_->TellChildrenChanged();
    UpdateActive();
}

void Node::UpdateActive() {
    const bool active = activeSelf_ && !IsEnded() && parent_ && parent_->active_;
    if (active == active_) return;
    const std::size_t begin = Reached().size();
    SpreadActive(active, Reached());
    SyncFrom(begin);
}

void Node::SyncFrom(std::size_t begin) {
    auto& reached = Reached();
    const std::size_t end = reached.size();
    for (std::size_t i = begin; i < end; ++i) reached[i]->Sync();
    reached.resize(begin);
}

// All flags change before the first hook runs, so every hook sees the tree as it will be.
void Node::SpreadActive(bool active, std::vector<Component*>& reached) {
    active_ = active;
    reached.insert(reached.end(), components_.begin(), components_.end());
    for (Node* child : children_)
        if (child->activeSelf_ && !child->IsEnded() && child->active_ != active) child->SpreadActive(active, reached);
}

void Node::SetLayer(int layer) {
    if (layer < 0 || layer > 31) throw base::ArgumentError("layers go from 0 to 31");
    layer_ = static_cast<std::int8_t>(layer);
}

void Node::KeepAcrossSceneLoads() {
    if (parent_ == top)
        scene_ = KeptScene;
    else
        base::Log::Warning("only a node at the top of the tree can be kept across scene loads: " + name_);
}

// ---- the tree

void Node::Link(Node* parent) {
    parent->children_.push_back(this);
    parent_ = parent;
    if (rect_ || parent->rect_) ++RectTransform::treeVersion;
    parent->TellChildrenChanged();
}

void Node::Unlink() {
    if (!parent_) return Disown(this);
    std::erase(parent_->children_, this);
    std::exchange(parent_, nullptr)->TellChildrenChanged();
}

void Node::TellChildrenChanged() {
    if (!watched_ || IsEnded()) return;
    for (Component* component : components_)
        if (component->wanted_ & Component::EachChildChange) component->OnChildrenChanged();
}

Node* Node::Parent() const { return parent_ == top ? nullptr : parent_; }

void Node::SetParent(Node* parent, bool keepWorld) {
    Node* const target = parent ? parent : &Top();
    const auto isDue = [&] {
        if (target == parent_ || IsEnded()) return false;
        CheckParent(target);
        if (target == this || target->IsBelow(this))
            throw base::InvalidOperation("a node can't hang below itself: " + name_);
        return true;
    };
    if (!isDue()) return;
    Notify(true, &Component::OnBeforeParentChange);
    if (!isDue()) return; // the hooks may have changed the tree

    const Vec3 position = Position(), scale = LossyScale();
    const Quat rotation = Rotation();
    const Node* root = this;
    while (root->parent_ && root->parent_ != top) root = root->parent_;
    scene_ = root->scene_;

    Unlink();
    Link(target);
    if (keepWorld) {
        localPosition_ = target->InverseTransformPoint(position);
        localRotation_ = (target->Rotation().Inverse() * rotation).Normalized();
        const Vec3 before = std::exchange(localScale_, Vec3::One);
        Moved();
        const Vec3 factor = LossyScale();
        const auto fit = [](float wanted, float f, float old) { return std::abs(f) < 1e-6f ? old : wanted / f; };
        localScale_ = {fit(scale.x, factor.x, before.x), fit(scale.y, factor.y, before.y),
                       fit(scale.z, factor.z, before.z)};
    }
    Moved();
    // the rectangle has hooks too, which must find the flags in line with the tree
    const std::size_t begin = Reached().size();
    if (const bool active = activeSelf_ && target->active_; active != active_) SpreadActive(active, Reached());
    if (rect_) rect_->Update(keepWorld);
    SyncFrom(begin);
    Notify(true, &Component::OnParentChanged);
}

bool Node::IsBelow(const Node* other) const {
    for (const Node* node = parent_; node; node = node->parent_)
        if (node == other) return true;
    return false;
}

Node* Node::FindChild(std::string_view path) const {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (Node* child : children_) {
        if (child->name_ != name) continue;
        if (slash == std::string_view::npos) return child;
        if (Node* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

Node* Node::FindActive(std::string_view path, bool anywhere) const {
    const std::size_t slash = path.find('/');
    const std::string_view name = path.substr(0, slash);
    for (Node* child : children_) {
        if (!child->active_) continue;
        if (child->name_ == name) {
            if (slash == std::string_view::npos) return child;
            if (Node* found = child->FindActive(path.substr(slash + 1), false)) return found;
        }
        if (!anywhere) continue;
        if (Node* found = child->FindActive(path, true)) return found;
    }
    return nullptr;
}

Node* Node::Find(std::string_view path) {
    const bool fromTop = path.starts_with('/');
    return Top().FindActive(path.substr(fromTop), !fromTop);
}

int Node::SiblingIndex() const {
    if (!parent_) return 0;
    const auto& siblings = parent_->children_;
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
    if (!parent_) return;
    auto& siblings = parent_->children_;
    std::erase(siblings, this);
    const std::size_t place =
        index < 0 ? siblings.size() : std::min<std::size_t>(static_cast<std::size_t>(index), siblings.size());
    siblings.insert(siblings.begin() + static_cast<std::ptrdiff_t>(place), this);
    parent_->TellChildrenChanged();
}

// ---- components

Component* Node::Add(const base::ClassInfo& type) {
    const base::ClassInfo* component = base::ClassOf<Component>();
    if (!type.IsA(component)) throw base::InvalidCast(type.FullName() + " is no component");
    auto* added = static_cast<Component*>(type.CastTo(component, type.New()));
    Attach(added);
    return added;
}

void Node::Attach(Component* component) {
    if (IsEnded()) {
        delete component;
        throw base::InvalidOperation("the node was destroyed: " + name_);
    }
    component->node_ = this;
    components_.push_back(component);
    if (component->wanted_ & (Component::EachMove | Component::EachChildChange)) watched_ = true;
    component->OnAttached();
    component->Sync();
}

Component* Node::Get(std::string_view className) const {
    const base::ClassInfo* type = base::ClassRegistry::Find(className);
    for (Component* component : components_) {
        if (component->IsDoomed()) continue;
        const base::ClassInfo* own = base::ClassRegistry::OfType(typeid(*component));
        if (type && own && own->IsA(type)) return component;
    }
    return nullptr;
}

int Node::Call(std::string_view operation, const base::VariantList& arguments, bool below) {
    if (!active_) return 0;
    int calls = 0;
    // on copies: an operation may change both lists
    auto& reached = Reached();
    const std::size_t begin = reached.size(), end = begin + components_.size();
    reached.insert(reached.end(), components_.begin(), components_.end());
    for (std::size_t i = begin; i < end; ++i)
        if (Component* component = reached[i]; !component->IsEnded())
            base::Guard("call by name", [&] { calls += component->Call(operation, arguments).has_value(); });
    reached.resize(begin);
    if (below)
        for (Node* child : std::vector(children_)) calls += child->Call(operation, arguments, true);
    return calls;
}

// ---- the end

void Node::End() {
    UpdateActive(); // the disable hooks
    RunDestroyHooks();
    Unlink();
    Retire();
}

// The hooks may take nodes out of this tree and hang others into it, so it is searched until none is left to run.
void Node::RunDestroyHooks() {
    using Creation = Component::Creation;
    auto& reached = Reached();
    const auto collect = [&](const auto& self, const Node& node) -> void {
        for (Component* component : node.components_)
            if (component->creation_ == Creation::Running || component->creation_ == Creation::Done)
                reached.push_back(component);
        for (const Node* child : node.children_) self(self, *child);
    };
    for (const std::size_t begin = reached.size();; reached.resize(begin)) {
        collect(collect, *this);
        const std::size_t end = reached.size();
        if (end == begin) return;
        // when this runs inside a disable hook, others are still waiting for theirs
        for (std::size_t i = begin; i < end; ++i) reached[i]->Sync();
        for (std::size_t i = begin; i < end; ++i) {
            Component* component = reached[i];
            if (component->node_ == this || component->node_->IsBelow(this)) component->RunDestroyHook();
        }
    }
}

void Node::Retire() {
    for (Component* component : std::exchange(components_, {})) component->Retire();
    for (Node* child : std::exchange(children_, {})) {
        child->parent_ = nullptr;
        child->Retire();
    }
    RetireThis();
}

// ---- the pose

const Node::WorldPose& Node::World() const {
    if (worldKnown_) return world_;
    static const WorldPose origin;
    const WorldPose& above = parent_ ? parent_->World() : origin;
    const auto turn = [&](Vec3 v) { return above.x * v.x + above.y * v.y + above.z * v.z; };
    worldKnown_ = true;
    world_.position = above.position + turn(localPosition_);
    if (axesKnown_) return world_;
    axesKnown_ = true;
    world_.rotation = (above.rotation * localRotation_).Normalized();
    world_.x = turn(localRotation_ * Vec3::Right * localScale_.x);
    world_.y = turn(localRotation_ * Vec3::Up * localScale_.y);
    world_.z = turn(localRotation_ * Vec3::Forward * localScale_.z);
    return world_;
}

void Node::Moved(bool turned) {
    if (!worldKnown_ && !(turned && axesKnown_)) return;
    const bool tell = worldKnown_ && watched_;
    worldKnown_ = false;
    if (turned) axesKnown_ = false;
    if (tell)
        for (Component* component : components_)
            if (component->wanted_ & Component::EachMove) component->OnMoved();
    for (Node* child : children_) child->Moved(turned);
}

Vec3 Node::LossyScale() const {
    const WorldPose& pose = World();
    return {Dot(pose.rotation * Vec3::Right, pose.x), Dot(pose.rotation * Vec3::Up, pose.y),
            Dot(pose.rotation * Vec3::Forward, pose.z)};
}

void Node::SetPosition(Vec3 position) {
    SetLocalPosition(parent_ ? parent_->InverseTransformPoint(position) : position);
}
void Node::SetRotation(Quat rotation) {
    SetLocalRotation(parent_ ? parent_->Rotation().Inverse() * rotation : rotation);
}
void Node::SetLocalPosition(Vec3 position) {
    localPosition_ = position;
    if (rect_) rect_->Follow();
    Moved(false);
}
void Node::SetLocalRotation(Quat rotation) {
    localRotation_ = rotation.Normalized();
    Moved();
}
void Node::SetLocalScale(Vec3 scale) {
    localScale_ = scale;
    Moved();
}

void Node::SetForward(Vec3 direction, Vec3 up) {
    if (direction.Normalized().SquaredLength() > 0) SetRotation(Quat::Look(direction, up));
}

Vec3 Node::TransformPoint(Vec3 point) const {
    const WorldPose& pose = World();
    return pose.position + pose.x * point.x + pose.y * point.y + pose.z * point.z;
}

// Parent by parent, so that a scale factor of 0 only loses its own axis.
Vec3 Node::InverseTransformPoint(Vec3 point) const {
    if (parent_) point = parent_->InverseTransformPoint(point);
    point = localRotation_.Inverse() * (point - localPosition_);
    return {Divide(point.x, localScale_.x), Divide(point.y, localScale_.y), Divide(point.z, localScale_.z)};
}

} // namespace engine
