/*
 * Enters the canvas, graphic, layout, widget and tween classes in the class registry, each under a
 * fixed name and, apart from PointerEventData, with its direct base. The bases link up into
 * chains: Text names TextGraphic, which leads through MaskableGraphic and Graphic to Component.
 * Bases from this list are registered ahead of the classes that name them, while Component itself
 * isn't entered here.
 */
#include "base/ClassRegistry.h"
#include "engine/Register.h"
#include "engine/canvas/ScrollRect.h"
#include "engine/canvas/Tween.h"
#include "engine/render/Camera.h"

namespace engine {

void RegisterCanvas() {
    using Classes = base::ClassRegistry;
    // The name is a plain string, so renaming the C++ class doesn't change it.
    Classes::Register<RectTransform>("engine.RectTransform").Base<Component>();
    Classes::Register<Canvas>("engine.Canvas").Base<Component>();
    Classes::Register<CanvasScaler>("engine.CanvasScaler").Base<Component>();
    Classes::Register<CanvasGroup>("engine.CanvasGroup").Base<Component>();
    Classes::Register<GraphicRaycaster>("engine.GraphicRaycaster").Base<Component>();

    Classes::Register<CanvasRenderer>("engine.CanvasRenderer").Base<Component>();
    Classes::Register<Graphic>("engine.Graphic").Base<Component>();
    // Only the direct base is named. Whatever derives from MaskableGraphic reaches Graphic through
    // this line.
    Classes::Register<MaskableGraphic>("engine.MaskableGraphic").Base<Graphic>();
    Classes::Register<EmptyGraphic>("engine.EmptyGraphic").Base<MaskableGraphic>();
    Classes::Register<SpriteGraphic>("engine.SpriteGraphic").Base<EmptyGraphic>();
    Classes::Register<Image>("engine.Image").Base<MaskableGraphic>();
    Classes::Register<RawImage>("engine.RawImage").Base<MaskableGraphic>();
    Classes::Register<TextGraphic>("engine.TextGraphic").Base<MaskableGraphic>();
    Classes::Register<Text>("engine.Text").Base<TextGraphic>();
    Classes::Register<MeshText>("engine.MeshText").Base<TextGraphic>();
    Classes::Register<MeshTextEvents>("engine.MeshTextEvents").Base<Component>();
    Classes::Register<Mask>("engine.Mask").Base<Component>();
    // Its base is Mask rather than Component, so Mask has to be entered on the line before.
    Classes::Register<RectMask2D>("engine.RectMask2D").Base<Mask>();

    Classes::Register<LayoutElement>("engine.LayoutElement").Base<Component>();
    Classes::Register<LayoutGroup>("engine.LayoutGroup").Base<Component>();
    Classes::Register<HorizontalLayoutGroup>("engine.HorizontalLayoutGroup").Base<LayoutGroup>();
    Classes::Register<VerticalLayoutGroup>("engine.VerticalLayoutGroup").Base<LayoutGroup>();
    Classes::Register<GridLayoutGroup>("engine.GridLayoutGroup").Base<LayoutGroup>();
    Classes::Register<ContentSizeFitter>("engine.ContentSizeFitter").Base<Component>();

    // Has no base because it is a record handed to handlers, not a component that sits on a node.
    Classes::Register<PointerEventData>("engine.PointerEventData");
    // The class also derives from PointerHandler, which isn't named here. Pointers finds handlers
    // by dynamic_cast and doesn't need it from the registry. The same goes for ScrollRect below.
    Classes::Register<EventTrigger>("engine.EventTrigger").Base<Component>();
    Classes::Register<Selectable>("engine.Selectable").Base<Component>();
    Classes::Register<Button>("engine.Button").Base<Selectable>();
    Classes::Register<Toggle>("engine.Toggle").Base<Selectable>();
    Classes::Register<ToggleGroup>("engine.ToggleGroup").Base<Component>();
    Classes::Register<Slider>("engine.Slider").Base<Selectable>();
    Classes::Register<Scrollbar>("engine.Scrollbar").Base<Selectable>();
    Classes::Register<Dropdown>("engine.Dropdown").Base<Selectable>();
    Classes::Register<InputField>("engine.InputField").Base<Selectable>();
    // Reaches Selectable by way of InputField.
    Classes::Register<MeshInputField>("engine.MeshInputField").Base<InputField>();
    Classes::Register<ScrollRect>("engine.ScrollRect").Base<Component>();

    Classes::Register<UITweener>("engine.UITweener").Base<Component>();
    Classes::Register<TweenPosition>("engine.TweenPosition").Base<UITweener>();
    Classes::Register<TweenRotation>("engine.TweenRotation").Base<UITweener>();
    Classes::Register<TweenScale>("engine.TweenScale").Base<UITweener>();
    Classes::Register<TweenAlpha>("engine.TweenAlpha").Base<UITweener>();
    Classes::Register<TweenColor>("engine.TweenColor").Base<UITweener>();
    Classes::Register<TweenSlider>("engine.TweenSlider").Base<UITweener>();
    // A plain component, unlike the tweens above it, which share UITweener.
    Classes::Register<UIPlayTween>("engine.UIPlayTween").Base<Component>();
}

} // namespace engine
