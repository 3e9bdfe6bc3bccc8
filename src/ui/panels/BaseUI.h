#pragma once

#include "base/Delegate.h"
#include "common/objects/BaseKemoBehaviour.h"
#include "common/pools/IPoolObject.h"
#include "engine/core/Node.h"
#include "engine/core/RectTransform.h"
#include "ui/panels/UIRecoverData.h"

#include <string>
#include <string_view>
#include <unordered_map>

class GridAndLoop;
class InlineText;
class TweenMultiPosition;
class UEffectMask;
class UIPageScroll;
class UMask;
class UToggle;
class UToggleGroup;
namespace QV {
class Gradient;
}
namespace engine {
class Animator;
class Button;
class Canvas;
class CanvasRenderer;
class Dropdown;
class EventTrigger;
class GridLayoutGroup;
class HorizontalLayoutGroup;
class InputField;
class MeshInputField;
class MeshText;
class RawImage;
class Scrollbar;
class ScrollRect;
class Slider;
class SpriteRenderer;
class Text;
class Toggle;
class ToggleGroup;
class TweenAlpha;
class TweenColor;
class TweenPosition;
class TweenRotation;
class TweenScale;
class UIPlayTween;
class UITweener;
class VerticalLayoutGroup;
} // namespace engine

/// The getters of a panel, each with the class that it answers: `GetButton("/LoginPanel/Enter")`.
#define BASE_UI_GETTERS(X)                                                                                             \
    X(GetAnimator, engine::Animator)                                                                                   \
    X(GetButton, engine::Button)                                                                                       \
    X(GetCanvas, engine::Canvas)                                                                                       \
    X(GetCanvasRenderer, engine::CanvasRenderer)                                                                       \
    X(GetDropdown, engine::Dropdown)                                                                                   \
    X(GetEventTrigger, engine::EventTrigger)                                                                           \
    X(GetGradient, QV::Gradient)                                                                                       \
    X(GetGridAndLoop, GridAndLoop)                                                                                     \
    X(GetGridLayoutGroup, engine::GridLayoutGroup)                                                                     \
    X(GetHorizontalLayoutGroup, engine::HorizontalLayoutGroup)                                                         \
    X(GetImage, engine::Image)                                                                                         \
    X(GetInlineText, InlineText)                                                                                       \
    X(GetInputField, engine::InputField)                                                                               \
    X(GetMeshInputField, engine::MeshInputField)                                                                       \
    X(GetMeshText, engine::MeshText)                                                                                   \
    X(GetMeshTextUI, engine::MeshText)                                                                                 \
    X(GetPageScroll, UIPageScroll)                                                                                     \
    X(GetRawImage, engine::RawImage)                                                                                   \
    X(GetScrollBar, engine::Scrollbar)                                                                                 \
    X(GetScrollRect, engine::ScrollRect)                                                                               \
    X(GetSlider, engine::Slider)                                                                                       \
    X(GetSpriteRenderer, engine::SpriteRenderer)                                                                       \
    X(GetText, engine::Text)                                                                                           \
    X(GetToggle, engine::Toggle)                                                                                       \
    X(GetToggleGroup, engine::ToggleGroup)                                                                             \
    X(GetTweenAlpha, engine::TweenAlpha)                                                                               \
    X(GetTweenColor, engine::TweenColor)                                                                               \
    X(GetTweenMultiPosition, TweenMultiPosition)                                                                       \
    X(GetTweenPosition, engine::TweenPosition)                                                                         \
    X(GetTweenRotation, engine::TweenRotation)                                                                         \
    X(GetTweenScale, engine::TweenScale)                                                                               \
    X(GetUEffectMask, UEffectMask)                                                                                     \
    X(GetUIPlayTween, engine::UIPlayTween)                                                                             \
    X(GetUITweener, engine::UITweener)                                                                                 \
    X(GetUMask, UMask)                                                                                                 \
    X(GetUToggle, UToggle)                                                                                             \
    X(GetUToggleGroup, UToggleGroup)                                                                                   \
    X(GetVerticalLayoutGroup, engine::VerticalLayoutGroup)

enum class UIEFFECT_BIND_TYPE { UBT_UI = -1 /* authored */, UBT_DYN = 0 /* added for one use of the panel */ };

/// Ties an effect to a node of a panel.
struct UIEffectObject {
    base::Ref<engine::Node> Obj;
    int effetId = 0; // its row of the table "UIParam"
    int mask_effect_id = -1;
    UIEFFECT_BIND_TYPE effectMode = UIEFFECT_BIND_TYPE::UBT_UI;

    template<class V>
    void Fields(V& v) {
        v("Obj", Obj);
        v("effetId", effetId);
        v("mask_effect_id", mask_effect_id);
        v("effectMode", effectMode);
    }
};

/// On the top node of every panel: finds its parts by path ("/LoginPanel/Enter", where the first name stands for the
/// panel itself), plays its tweens and effects, and begins each use as it was authored. A Ref to a copy is null once
/// that has gone back to its pool.
class BaseUI : public Com::Base::BaseKemoBehaviour, public Common::IPoolObject {
public:
    /// Gets the body of the effect, and the node that it hangs on.
    using OnEffect = base::Delegate<void(const base::ObjectRef& effect, engine::Node* node)>;

    int resID = 0;
    int id = 0;        // of the request that it answered
    int panleType = 0; // its kind by number, and by name
    std::string panelName;
    std::string ControlName;
    bool isRender = true;
    bool isLastRender = true;
    std::vector<UIEffectObject> UIEffectObjects;
    std::vector<int> effectInstanceIdList;
    std::vector<base::Ref<engine::UITweener>> tweeners;
    std::vector<base::Ref<engine::UIPlayTween>> uiPlayTweens;
    bool tweenerFinded = false;
    Com::Core::UI::UIRecoverData recoverData;
    std::vector<Com::Core::UI::UISpritLoader> spritLoader;
    base::Ref<engine::RectTransform> Trans;

    // The parts; null where there is none. Once a node is found the answer is kept, also that it lacks the component.
    /// By its class's short name, also of a class derived from it.
    engine::Component* GetObjComponent(std::string_view key, std::string_view typeName);
    template<class T>
    T* GetObjComponent(std::string_view key) {
        return dynamic_cast<T*>(GetObjComponent(key, base::Deref(base::ClassOf<T>()).ShortName()));
    }
#define BASE_UI_GETTER(Name, Class) Class* Name(std::string_view key);
    BASE_UI_GETTERS(BASE_UI_GETTER)
#undef BASE_UI_GETTER
    engine::RectTransform* GetRectTransform(std::string_view key);
    engine::Node* GetTransform(std::string_view key);
    engine::Node* GetGameObject(std::string_view key) { return GetTransform(key); }
    /// Looks each time.
    engine::Node* GetGameObjectInternal(std::string_view key) const;
    /// Forgets the answers, and what the guide points at.
    void CleanupCache() { ComponentList.clear(); }

    // What the guide points at. The first node of a key stays as long as it lives.
    void AddGameObject(std::string_view key, engine::Node* node);
    engine::Node* GetWizardObject(std::string_view key);

    virtual void Initialize() { IsInitialize = true; }
    virtual void SetRender(bool isShow);
    /// Gives the panel back to its kind.
    virtual void DestroyUI();
    void Spwan() override;
    void Recycle() override;
    void Release() override;

    void InitRecoverData() { recoverData.Save(); }
    void RecoverData() { recoverData.Recover(); }
    void RecoverSprit() { recoverData.RecoverImage(); }

    /// Gathers the tweens that are active now, once.
    void FindTweener();
    /// Plays the tweens that FindTweener has gathered, from their beginning.
    void PlayTween();
    /// Puts the panel back to where those that run on it have led it.
    void FollowTween();
    void PlayTweenBayKey(std::string_view key);
    /// The tweens of one group below the node, of all groups for -1: from their beginning, or else backwards.
    static void PlayTween(engine::Node* node, int groupId, bool isSwitch);
    static void UIPlayTween(engine::Node* node, bool forward);

    void AddStaticEffect(std::string_view path, int effectId);
    /// Shows the effects of all bindings, in place of those before.
    void CreateStaticEffect(const OnEffect& func = {});
    /// The id of the effect; 0 when it is not shown, as at too low a quality.
    static int CreateEffect(const UIEffectObject& binding, const OnEffect& func);
    void DeleteStaticEffect();
    /// Drops the bindings that were not authored.
    void ClearEffectObjectInfo();

    /// The image shows the authored sprite until the other has come.
    void AddLoadData(engine::Image* image, engine::Sprite* sprite, int spritID);
    void StartLoadSprit();
    void DestroyLoadSprit();

    // Nothing happens without a node.
    static void SetActive(engine::Node* node, bool active);
    /// Into the parent's place, rectangle and layer, whatever the node's place in the world was.
    static void AddChild(engine::Node* node, engine::Node* parent);
    static void RemoveChild(engine::Node* node);
    static void RemoveAllChild(engine::Node* parent);
    static void SetParent(engine::Node* node, engine::Node* parent);
    static void SetPosition(engine::Node* node, float x, float y);
    static void SetPosition3D(engine::Node* node, float x, float y, float z);
    static void SetRotation(engine::Node* node, float x, float y, float z);
    static void SetSizeDelta(engine::Node* node, float w, float h);
    static void SetOffsetMin(engine::Node* node, float x, float y);
    static void SetOffsetMax(engine::Node* node, float x, float y);

    template<class V>
    void Fields(V& v) {
        BaseKemoBehaviour::Fields(v);
        v("resID", resID);
        v("ControlName", ControlName);
        v("UIEffectObjects", UIEffectObjects);
        v("recoverData", recoverData);
        v("spritLoader", spritLoader);
    }

protected:
    void OnAdded() override;
    bool IsInitialize = false;

private:
    /// The place of an answer; good until the next call.
    static const std::string& CacheKey(std::string_view key, std::string_view typeName);
    template<class F>
    engine::Object* Cached(std::string_view key, std::string_view typeName, const F& answerOf);

    std::unordered_map<std::string, base::Ref<engine::Object>> ComponentList;
    engine::Vec2 orignSize;
};
