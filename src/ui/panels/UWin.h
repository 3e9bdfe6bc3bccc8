#pragma once

#include "engine/canvas/DefaultControls.h"
#include "engine/canvas/Widgets.h"
#include "ui/panels/BaseUI.h"

// Windows that are built in code, from plain controls.

/// A control with its label or text; any other class on a node of its own.
template<class T>
T* CreateUI(const std::string& txt = {}) {
    using engine::DefaultControls;
    engine::Node* node = nullptr;
    if constexpr (std::is_same_v<T, engine::Button>)
        node = DefaultControls::Button(txt);
    else if constexpr (std::is_same_v<T, engine::Image>)
        node = DefaultControls::Image();
    else if constexpr (std::is_same_v<T, engine::RawImage>)
        node = DefaultControls::RawImage();
    else if constexpr (std::is_same_v<T, engine::Text>)
        node = DefaultControls::Text(txt);
    else if constexpr (std::is_same_v<T, engine::InputField>)
        node = DefaultControls::InputField();
    else if constexpr (std::is_same_v<T, engine::Slider>)
        node = DefaultControls::Slider();
    else if constexpr (std::is_same_v<T, engine::Toggle>)
        node = DefaultControls::Toggle();
    else
        node = engine::Node::Create(base::Deref(base::ClassOf<T>()).ShortName());
    engine::RectTransform::Of(*node);
    return node->GetOrAdd<T>();
}

/// The bar at the top of a window.
class UPanelTitle final : public BaseUI {
public:
    void Initialize() override;
    void SetTitle(const std::string& title) { textField->SetText(title); }
    void ShowClose(bool show) { SetActive(closeBtn->GetNode(), show); }

    base::Ref<engine::Text> textField;
    base::Ref<engine::Image> background, forground;
    base::Ref<engine::Button> closeBtn;
};

/// Fills the screen, with a title bar whose button closes it.
class UWin : public BaseUI {
public:
    /// Draws it, once.
    void Initialize() override;
    void SetTitle(const std::string& title) { titlePanel->SetTitle(title); }
    void ShowTitlePanel(bool active) { titlePanel->SetRender(active); }
    void ShowBackGround(bool active) { SetActive(panelBackground->GetNode(), active); }
    /// The window is gone at the end of the frame.
    void CloseWin();

    base::Ref<engine::Image> panelBackground;
    base::Ref<UPanelTitle> titlePanel;
};

class UPanel final : public UWin {};

/// A message with buttons; each of them closes it. `CreateUI<UAlert>()->Show("title", "what happened")`
class UAlert final : public UWin {
public:
    using CallBack = base::Delegate<void()>;
    enum Type { WARNNING = 1, NOTICE = 2, QUESTION = 3 };
    static constexpr const char* OK = "确定";
    static constexpr const char* YES = "是";
    static constexpr const char* NO = "不是";
    static constexpr const char* CANCEL = "取消";
    static constexpr const char* CLOSE = "关闭";

    /// Without labels there is one button, OK. The callback may ask which was clicked.
    void Show(const std::string& title, const std::string& content, std::vector<std::string> labels = {},
              CallBack callback = {}, Type type = NOTICE);
    const std::string& ClickedButton() const { return _clickBtnName; }
    Type GetType() const { return _type; }
    /// The left edge of button i, when n of the width w are spread evenly over the width W.
    static float PosX(float W, float w, float i, float n) { return i * w + (i + 1) * (W - n * w) / (n + 1); }

private:
    void AddButtons(const std::vector<std::string>& labels);
    void OnButtonClick(const std::string& label);

    base::Ref<engine::Text> _noticeText;
    std::vector<base::Ref<engine::Node>> _btnArr;
    CallBack _callback;
    std::string _clickBtnName;
    Type _type = NOTICE;
};

/// A background for tips, which scripts fill.
class TipsPanel final : public BaseUI {
public:
    base::Ref<engine::Node> m_Background;

    template<class V>
    void Fields(V& v) {
        BaseUI::Fields(v);
        v("m_Background", m_Background);
    }
};
