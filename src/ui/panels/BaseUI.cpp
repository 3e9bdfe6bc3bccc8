/*
 * Gives panels their common course of life: set up once when added, reset for each use, tidied
 * when they go back to the pool. What `OnAdded` records, such as the original size and the tweens,
 * is what the later steps rely on. Parts are found by path, and the answers are kept in
 * `ComponentList`, so that a second request need not search the tree. Effects take two steps:
 * bindings are collected in `UIEffectObjects`, and the ids of the instances made from them in
 * `effectInstanceIdList`. The helpers at the end work on any node, not only on the panel's own.
 */
#include "ui/panels/BaseUI.h"

#include "common/nodes/NodeTools.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/core/Time.h"
#include "engine/playback/Animator.h"
#include "engine/render/Renderer.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/Debug.h"
#include "media/effects/EffectBase.h"
#include "media/effects/EffectObject.h"
#include "platform/SystemSetting.h"
#include "ui/panels/PanelManager.h"
#include "ui/panels/UIEffects.h"
#include "ui/text/InlineText.h"
#include "ui/widgets/GridAndLoop.h"
#include "ui/widgets/MeshEffects.h"
#include "ui/widgets/RendererMasks.h"
#include "ui/widgets/ScrollWidgets.h"
#include "ui/widgets/SmallWidgets.h"
#include "ui/widgets/TweenMultiPosition.h"

using engine::Component;
using engine::Node;
using engine::RectTransform;
using engine::UITweener;

namespace {

// What stands for the class in the cache's key of a node, and of one that the guide points at.
constexpr std::string_view s_Transform = "Transform", s_GameObject = "GameObject";

// Null for a missing node as well as for one without a rectangle, so the setters below pass over
// both.
RectTransform* RectOf(Node* node) { return node ? node->GetRect() : nullptr; }

/// Along each axis on which it fits.
void MoveInside(Node& node, const base::Rect& room) {
    const base::Rect& own = node.GetRect()->GetRect();
    const auto held = [](float place, float start, float size, float roomStart, float roomSize) {
        // A room from -100 with size 200 and a node from -25 with size 50 give a lowest place of
        // -75 and 150 to spare, so the place is held between -75 and 75. A node larger than the
        // room keeps its place; the clamp would otherwise get bounds in the wrong order.
        const float lowest = roomStart - start, spare = roomSize - size;
        return spare >= 0 ? std::clamp(place, lowest, lowest + spare) : place;
    };
    const base::Vec3 place = node.LocalPosition();
    node.SetLocalPosition({held(place.x, own.x, own.width, room.x, room.width),
                           held(place.y, own.y, own.height, room.y, room.height), place.z});
}

} // namespace

// The order matters: `Trans` is there before `Initialize` runs, the size is read after it, so a
// size set there is the one restored later, and pictures registered there are loaded by
// `StartLoadSprit`.
void BaseUI::OnAdded() {
    Trans = GetNode()->GetRect();
    Initialize();
    InitRecoverData();
    if (Trans) orignSize = Trans->SizeDelta();
    StartLoadSprit();
    FindTweener();
}

// Undoes what the last use did to size and recorded data. `FindTweener` does nothing here once the
// lists are filled.
void BaseUI::Spwan() {
    isRender = true;
    if (Trans) Trans->SetSizeDelta(orignSize);
    RecoverData();
    FindTweener();
}

void BaseUI::Recycle() {
    FindTweener();
    DeleteStaticEffect();
    ClearEffectObjectInfo();
    // Those that scripts have added. A character that shows here keeps its own, which hang on its bones.
    for (const EffectObject* effect : GetNode()->AllBelow<EffectObject>(true))
        if (effect->GetNode()->Parent()->GetRect()) UIEffects::Remove(effect->UniqueID());
    // One that still slides would go on to that place in its next use.
    auto* slide = GetNode()->Get<engine::TweenPosition>();
    // Only a slide that runs once is stopped; one that repeats is left running.
    if (slide && slide->style == UITweener::Style::Once) slide->SetEnabled(false);
}

void BaseUI::Release() {
    DestroyLoadSprit();
    ClearEffectObjectInfo();
}

void BaseUI::SetRender(bool isShow) {
    GetNode()->SetActive(isShow);
    isRender = isShow;
}

// Goes through the manager; when there is none, nothing happens.
void BaseUI::DestroyUI() {
    if (PanelManager* panels = PanelManager::Current()) panels->DestroyUIGameObject(this);
}

Node* BaseUI::GetGameObjectInternal(std::string_view key) const {
    // A leading slash means that the first part names the root, which is cut off:
    // "/Root/Body/Icon" is searched as "Body/Icon". "Body/Icon" and "/Root" are passed on
    // unchanged.
    const std::size_t end = key.starts_with('/') ? key.find('/', 1) : std::string_view::npos;
    return GetNode()->FindChild(end == std::string_view::npos ? key : key.substr(end + 1));
}

// The text is one shared buffer that saves an allocation per lookup. The reference holds its value
// only until the next call.
const std::string& BaseUI::CacheKey(std::string_view key, std::string_view typeName) {
    static std::string text;
    return text.assign(key).append(typeName);
}

template<class F>
engine::Object* BaseUI::Cached(std::string_view key, std::string_view typeName, const F& answerOf) {
    // This refers to the shared buffer and is used again below, so `answerOf` must not ask for
    // another key.
    const std::string& place = CacheKey(key, typeName);
    const auto known = ComponentList.find(place);
    // A null answer for a node that exists is kept and returned too. A node that was not found is
    // not recorded, so it is searched for again next time.
    if (known != ComponentList.end()) return known->second.Get();
    Node* node = GetGameObjectInternal(key);
    return node ? ComponentList.emplace(place, answerOf(*node)).first->second.Get() : nullptr;
}

Component* BaseUI::GetObjComponent(std::string_view key, std::string_view typeName) {
    return dynamic_cast<Component*>(Cached(key, typeName, [&](Node& node) -> engine::Object* {
        // `GetTransform` shares the key for "Transform", so the node itself has to be stored under
        // it.
        return typeName == s_Transform ? static_cast<engine::Object*>(&node) : node.Get(typeName);
    }));
}

Node* BaseUI::GetTransform(std::string_view key) {
    return dynamic_cast<Node*>(Cached(key, s_Transform, [](Node& node) { return &node; }));
}

#define BASE_UI_GETTER(Name, Class)                                                                                    \
    Class* BaseUI::Name(std::string_view key) { return GetObjComponent<Class>(key); }
BASE_UI_GETTERS(BASE_UI_GETTER)
BASE_UI_GETTER(GetRectTransform, RectTransform)
#undef BASE_UI_GETTER

void BaseUI::AddGameObject(std::string_view key, Node* node) {
    // The first living node keeps the key; a second one is ignored until the first is gone or
    // doomed.
    auto& present = ComponentList[CacheKey(key, s_GameObject)];
    if (!present || present->IsDoomed()) present = node;
}

// Finds only what `AddGameObject` has registered and does not search the tree.
Node* BaseUI::GetWizardObject(std::string_view key) {
    const auto found = ComponentList.find(CacheKey(key, s_GameObject));
    return found == ComponentList.end() ? nullptr : dynamic_cast<Node*>(found->second.Get());
}

void BaseUI::FindTweener() {
    // The search runs once in the panel's life. Tweens that are added below it later are not in
    // the lists.
    if (std::exchange(tweenerFinded, true)) return;
    for (UITweener* tween : GetNode()->AllBelow<UITweener>()) tweeners.push_back(tween);
    for (auto* player : GetNode()->AllBelow<engine::UIPlayTween>()) uiPlayTweens.push_back(player);
}

void BaseUI::PlayTween() {
    // By index: a tween that moves a slider is heard by scripts, and they may write these lists.
    for (std::size_t i = 0; i < tweeners.size(); ++i)
        if (UITweener* tween = tweeners[i].Get()) tween->Restart();
    for (std::size_t i = 0; i < uiPlayTweens.size(); ++i)
        if (auto* player = uiPlayTweens[i].Get()) player->Play(true);
}

void BaseUI::FollowTween() {
    // On a panel of no size, lists and pictures would lose their places, which they reckon through the world; and what
    // keeps its size in the world when it comes into the panel would be too large there.
    const auto seen = [](float factor) { return factor == 0 ? 0.01f : factor; };
    for (std::size_t i = 0; i < tweeners.size(); ++i) {
        UITweener* tween = tweeners[i].Get();
        // Only running tweens on the panel's own node are followed; those of its children are
        // passed over.
        if (!tween || tween->GetNode() != GetNode() || !tween->IsEnabled()) continue;
        if (!tween->ignoreTimeScale && engine::Time::Scale() == 0) continue; // it would hold the panel where it begins
        // Applies the tween at the point it has reached, then reads the scale back, so (0, 0, 1)
        // becomes (0.01, 0.01, 1).
        tween->Sample(tween->Factor(), false);
        const base::Vec3 scale = GetNode()->LocalScale();
        GetNode()->SetLocalScale({seen(scale.x), seen(scale.y), seen(scale.z)});
    }
}

void BaseUI::PlayTweenBayKey(std::string_view key) { PlayTween(GetGameObject(key), -1, true); }

// A group of -1 stands for all groups. Without `isSwitch` the tweens run backwards instead of
// starting anew.
void BaseUI::PlayTween(Node* node, int groupId, bool isSwitch) {
    if (!node) return;
    for (UITweener* tween : node->AllBelow<UITweener>()) {
        if (groupId != -1 && tween->tweenGroup != groupId) continue;
        isSwitch ? tween->Restart() : tween->PlayReverse();
    }
}

void BaseUI::UIPlayTween(Node* node, bool forward) {
    if (!node) return;
    for (auto* player : node->AllBelow<engine::UIPlayTween>()) player->Play(forward);
}

// Only records the binding; `CreateStaticEffect` makes the effect. The mode lets
// `ClearEffectObjectInfo` drop it when the panel is recycled, so it has to be added again for the
// next use.
void BaseUI::AddStaticEffect(std::string_view path, int effectId) {
    if (Node* node = GetGameObject(path))
        UIEffectObjects.push_back({.Obj = node, .effetId = effectId, .effectMode = UIEFFECT_BIND_TYPE::UBT_DYN});
}

void BaseUI::CreateStaticEffect(const OnEffect& func) {
    if (UIEffectObjects.empty()) return;
    // The instances of an earlier call go first, so calling twice does not double them.
    DeleteStaticEffect();
    for (const UIEffectObject& binding : std::vector(UIEffectObjects)) // the function may add to them
        if (const int instance = CreateEffect(binding, func)) effectInstanceIdList.push_back(instance);
}

int BaseUI::CreateEffect(const UIEffectObject& binding, const OnEffect& func) {
    const auto row = ClientLogic::Config().GetRow("UIParam", binding.effetId);
    if (!row) return 0;
    const int lowestQuality = row->GetInt("EffectShow", -1), effectID = row->GetInt("EffectD", 0);
    // The row names the lowest quality at which the effect shows: a value of 2 gives nothing at
    // quality 1 and an effect at quality 2. A value of -1 turns it off. The result 0 means no
    // instance, and the caller does not record it.
    if (lowestQuality == -1 || lowestQuality > SystemSetting::Instance().RenderQuality() || effectID == 0) return 0;
    if (!binding.Obj) return 0;
    // The callback holds its own copies of function and node, because the binding lies in the
    // caller's temporary list.
    const EffectObject* effect =
        UIEffects::Add(effectID, binding.Obj.Get(), [func, node = binding.Obj](EffectBase& body, const base::Variant&) {
            func(base::ObjectRef(&body), node.Get());
        });
    return effect ? effect->UniqueID() : 0;
}

void BaseUI::DeleteStaticEffect() {
    // The list is emptied before anything is removed, so the loop works on its own copy. The
    // newest effect goes first.
    const std::vector<int> shown = std::exchange(effectInstanceIdList, {});
    std::for_each(shown.rbegin(), shown.rend(), UIEffects::Remove);
}

void BaseUI::ClearEffectObjectInfo() {
    // Bindings of other modes stay for the next use.
    std::erase_if(UIEffectObjects,
                  [](const UIEffectObject& binding) { return binding.effectMode == UIEFFECT_BIND_TYPE::UBT_DYN; });
}

// The given sprite shows at once. Loading waits for `StartLoadSprit`, which `OnAdded` calls.
void BaseUI::AddLoadData(engine::Image* image, engine::Sprite* sprite, int spritID) {
    spritLoader.push_back({spritID, image, 0, nullptr});
    if (image) image->SetSprite(sprite);
}

void BaseUI::StartLoadSprit() {
    for (auto& loader : spritLoader) loader.StartLoad();
}

void BaseUI::DestroyLoadSprit() {
    for (auto& loader : spritLoader) loader.StopLoad();
}

void BaseUI::SetActive(Node* node, bool active) { Utility::NodeTools::SetActive(node, active); }

void BaseUI::AddChild(Node* node, Node* parent) {
    // The warning carries the node's name when the parent is missing, and an empty name when the
    // node is.
    if (!node || !parent) return ClientLogic::Debug::LogWarning(node ? node->Name() : std::string(), "is null!");
    node->SetParent(parent, false);
    Utility::NodeTools::SetLayerChildren(node, parent->Layer());
    // Comes after the change of parent, because the place it corrects is measured in the new
    // parent.
    if (node->GetRect() && parent->GetRect()) MoveInside(*node, parent->GetRect()->GetRect());
}

void BaseUI::RemoveChild(Node* node) { Destroy(node); }

void BaseUI::RemoveAllChild(Node* parent) {
    if (!parent) return;
    for (Node* child : parent->Children()) Destroy(child);
}

// Unlike `AddChild`, this does not itself hand on the layer or move the node inside the parent.
void BaseUI::SetParent(Node* node, Node* parent) {
    if (node) node->SetParent(parent);
}
void BaseUI::SetPosition(Node* node, float x, float y) {
    if (RectTransform* rect = RectOf(node)) rect->SetAnchoredPosition({x, y});
}
void BaseUI::SetPosition3D(Node* node, float x, float y, float z) {
    if (RectTransform* rect = RectOf(node)) rect->SetAnchoredPosition3D({x, y, z});
}
// Needs no rectangle, so it turns any node.
void BaseUI::SetRotation(Node* node, float x, float y, float z) {
    if (node) node->SetLocalEulerAngles({x, y, z});
}
void BaseUI::SetSizeDelta(Node* node, float w, float h) {
    if (RectTransform* rect = RectOf(node)) rect->SetSizeDelta({w, h});
}
void BaseUI::SetOffsetMin(Node* node, float x, float y) {
    if (RectTransform* rect = RectOf(node)) rect->SetOffsetMin({x, y});
}
void BaseUI::SetOffsetMax(Node* node, float x, float y) {
    if (RectTransform* rect = RectOf(node)) rect->SetOffsetMax({x, y});
}
