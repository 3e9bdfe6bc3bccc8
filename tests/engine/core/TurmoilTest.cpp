/*
 * Runs random changes to a node tree, with hooks that make further changes while the tree is still
 * working on the first one. Turmoil picks the changes and keeps the list of lives, and Meddler
 * writes one letter per hook into its own entry and calls back into Turmoil through the global
 * pointer. A budget per frame bounds that recursion. After each seed everything is reset and each
 * life must read as a proper sequence from adding to freeing.
 */
#include "engine/canvas/Widgets.h"
#include "engine/core/Routine.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Rigidbody.h"
#include "support/engine/EngineTest.h"

#include <map>
#include <random>

namespace engine {
namespace {

/// Changes the tree at random, from outside and from inside every hook, and notes the life of each of its own
/// components. Most telling under the sanitizers.
class Turmoil {
public:
    explicit Turmoil(unsigned seed) : random_(seed) {}

    /// By instance id: added, enabled, disabled, x for destroyed, ~ for freed, and ! for a frame that came out of turn.
    std::map<int, std::string> lives;
    // The budget shared by outside calls and hooks. Change spends one before it acts, so hooks
    // that call Change again can nest only until this reaches zero.
    int changesLeft = 0;

    void Change();
    void MaybeChange() {
        if (Below(3) == 0) Change();
    }

private:
    unsigned Below(std::size_t count) { return static_cast<unsigned>(random_() % count); }
    // Drops the refs that have become null before choosing, so the size that Change tests
    // afterwards counts live nodes. Returns null for an empty list, which callers must expect.
    template<class T>
    T* Any(std::vector<Ref<T>>& list) {
        std::erase(list, nullptr);
        return list.empty() ? nullptr : list[Below(list.size())].Get();
    }
    Component* AddAny(Node& node);

    std::mt19937 random_;
    std::vector<Ref<Node>> nodes_;
    std::vector<Ref<Component>> components_;
};

Turmoil* turmoil = nullptr;

struct Meddler : Component {
    Meddler() { Wants(EachFrame | EachLateFrame | EachFixedStep); }
    ~Meddler() override { life += '~'; }

    // The reference stays valid while other Meddlers are added, because inserting into a std::map
    // moves no element. The destructor still writes through it, so the Turmoil must outlive its
    // components.
    std::string& life = turmoil->lives[InstanceId()];

    void Note(char hook) {
        life += hook;
        turmoil->MaybeChange();
    }
    // A frame hook may run only while the component is enabled, when the last letter noted is 'e'.
    // Any other ending leaves a '!' that no sound life contains.
    void EachTime() {
        if (!life.ends_with('e')) life += '!';
        turmoil->MaybeChange();
    }
    static Routine Meddle() {
        while (true) {
            turmoil->MaybeChange();
            co_await NextFrame{};
        }
    }

    void OnAdded() override { Note('a'); }
    void OnEnabled() override { Note('e'); }
    void OnDisabled() override { Note('d'); }
    void OnDestroyed() override { Note('x'); }
    void OnFirstFrame() override { StartRoutine(Meddle()); }
    void OnFrame() override { EachTime(); }
    void OnLateFrame() override { EachTime(); }
    void OnFixedStep() override { EachTime(); }
    void OnBeforeParentChange() override { turmoil->MaybeChange(); }
    void OnParentChanged() override { turmoil->MaybeChange(); }
    void OnRectChanged() override { turmoil->MaybeChange(); }
    void OnCanvasHierarchyChanged() override { turmoil->MaybeChange(); }
    void OnTriggerEnter(Collider&) override { turmoil->MaybeChange(); }
    void OnTriggerExit(Collider&) override { turmoil->MaybeChange(); }
    void OnCollisionEnter(const Collision&) override { turmoil->MaybeChange(); }
};

Component* Turmoil::AddAny(Node& node) {
    switch (Below(16)) {
    case 0:
        return node.Add<SphereCollider>();
    case 1: {
        auto* trigger = node.Add<BoxCollider>();
        trigger->SetTrigger(true);
        return trigger;
    }
    case 2:
        return node.Add<Rigidbody>();
    case 3:
        return node.Add<RectTransform>();
    case 4:
        return node.Add<VerticalLayoutGroup>();
    case 5:
        return node.Add<Image>();
    case 6:
        return node.Add<Canvas>();
    case 7:
        return Below(2) ? node.Add<Toggle>() : static_cast<Component*>(node.Add<ToggleGroup>());
    default:
        return node.Add<Meddler>();
    }
}

// Choices 0 to 2 make a node while there are fewer than six, and otherwise fall through to adding
// a component, as 3 to 9 do. Choice 16 without a Toggle on the node falls through to DestroyNow,
// like 18 and 19. The new node or component is put in its list only after its creation has
// returned, so hooks that change the same lists meanwhile don't disturb the push.
void Turmoil::Change() {
    if (changesLeft == 0) return;
    --changesLeft;
    Node *node = Any(nodes_), *other = Below(4) ? Any(nodes_) : nullptr;
    Component* component = Any(components_);
    const unsigned choice = Below(20);
    try {
        if (!node || (choice < 3 && nodes_.size() < 6))
            nodes_.push_back(Node::Create("n", other));
        else if (choice < 10 || !component)
            components_.push_back(AddAny(*node));
        else if (choice < 12)
            node->SetActive(Below(3) != 0);
        else if (choice < 14)
            node->SetParent(other, Below(2));
        else if (choice == 14)
            component->SetEnabled(!component->IsEnabled());
        else if (choice == 15)
            Physics::SphereCastAll(node->Position(), 1, Vec3::Up, 5);
        else if (auto* toggle = node->Get<Toggle>(); choice == 16 && toggle)
            toggle->SetGroup(other ? other->Get<ToggleGroup>() : nullptr), toggle->SetOn(true);
        else if (Object* victim = Below(4) ? component : static_cast<Object*>(node); choice == 17)
            Destroy(victim);
        else
            DestroyNow(victim);
    } catch (const base::InvalidOperation&) {
        // the tree refused it
    }
}

TEST_F(EngineTest, HooksMayDoAnythingToTheTree) {
    // A lone "~" is a component that was constructed but never added. Otherwise "ed" pairs fill
    // the space between "a" and "x~": for "aedx~", of five letters, one pair is put in and the
    // result matches.
    const auto isSound = [](const std::string& life) {
        std::string expected = "a";
        while (expected.size() + 2 < life.size()) expected += "ed";
        return life == "~" || life == expected + "x~";
    };
    for (unsigned seed = 0; seed < 300; ++seed) {
        Turmoil run(seed);
        turmoil = &run;
        for (int frame = 0; frame < 30; ++frame) {
            run.changesLeft = 30;
            for (int i = 0; i < 5; ++i) run.Change();
            Frame::Step(0.02f);
        }
        // A fresh budget lets the hooks that run during the reset change the tree too. The reset
        // must come before run goes out of scope, since the last '~' is written into its map.
        run.changesLeft = 30;
        base::Statics::Reset();
        for (const auto& [id, life] : run.lives) ASSERT_TRUE(isSound(life)) << life << ", seed " << seed;
    }
}

} // namespace
} // namespace engine
