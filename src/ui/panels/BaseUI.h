#pragma once

#include "common/objects/BaseKemoBehaviour.h"
#include "common/pools/IPoolObject.h"
#include "engine/core/RectTransform.h"

#include <string>
#include <string_view>
#include <unordered_map>

class PanelInstance;
namespace engine {
class Button;
class Dropdown;
class Image;
class InputField;
class ScrollRect;
class Slider;
class Text;
class Toggle;
class UIPlayTween;
class UITweener;
} // namespace engine

/// On the top node of every panel: finds its parts by path ("/LoginPanel/Enter", where the first name stands for the
/// panel itself) and hears when the panel is shown, parked and used again.
class BaseUI : public Com::Base::BaseKemoBehaviour, public Common::IPoolObject {
public:
    int resID = 0;
    int id = 0;        // of the request that it answered
    int panleType = 0; // its kind by number, and by name
    std::string panelName;
    std::string ControlName;
    bool isRender = true;
    bool isLastRender = true;

    /// A component by its class's short name, also of a class derived from it. An answer is kept, that a part lacks the
    /// component too. Null when there is none.
    engine::Component* GetObjComponent(const std::string& key, std::string_view typeName);
    template<class T>
    T* GetObjComponent(const std::string& key) {
        return dynamic_cast<T*>(GetObjComponent(key, base::ClassOf<T>()->ShortName()));
    }
    engine::Node* GetGameObject(const std::string& key) const;
    engine::Button* GetButton(const std::string& key);
    engine::Toggle* GetToggle(const std::string& key);
    engine::Text* GetText(const std::string& key);
    engine::InputField* GetInputField(const std::string& key);
    engine::Image* GetImage(const std::string& key);
    engine::Dropdown* GetDropdown(const std::string& key);
    engine::Slider* GetSlider(const std::string& key);
    engine::ScrollRect* GetScrollRect(const std::string& key);
    engine::RectTransform* GetRectTransform(const std::string& key);
    void CleanupCache() { ComponentList.clear(); }

    // What the guide points at. The first node of a key stays as long as it lives.
    void AddGameObject(const std::string& key, engine::Node* node);
    engine::Node* GetWizardObject(const std::string& key) const;

    virtual void Initialize() { IsInitialize = true; }
    virtual void SetRender(bool isShow);
    /// Gives the panel back to its kind.
    virtual void DestroyUI();
    void PlayTween();

    // Nothing happens without a node.
    static void SetActive(engine::Node* node, bool active);
    /// Into the parent's place and layer, whatever the node's place in the world was.
    static void AddChild(engine::Node* node, engine::Node* parent);
    static void RemoveChild(engine::Node* node);
    static void RemoveAllChild(engine::Node* parent);
    static void SetPosition(engine::Node* node, float x, float y);
    static void SetPosition3D(engine::Node* node, float x, float y, float z);
    static void SetSizeDelta(engine::Node* node, float w, float h);

    void Spwan() override;

protected:
    void OnAdded() override;
    bool IsInitialize = false;

private:
    friend class PanelInstance;
    engine::Node* Find(std::string_view key) const;

    std::unordered_map<std::string, base::Ref<engine::Component>> ComponentList; // by key and class
    std::unordered_map<std::string, base::Ref<engine::Node>> wizardObjects_;
    engine::Vec2 orignSize;
    base::Ref<PanelInstance> kind_;
};
