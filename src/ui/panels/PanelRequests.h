#pragma once

#include "base/Delegate.h"
#include "common/pools/IPoolObject.h"
#include "ui/panels/PanelRequest.h"

class HitNum;
class PanelInstance;

enum class PANEL_REQUEST_TYPE { NONE = 0, CS = 1, LUA = 2, HEAD_PANEL = 3, HIT_NUM = 4 };

/// What the manager is to do with a panel once it is there. These are pooled: a fight asks for many numbers.
class BaseRequest : public Common::IPoolObject {
public:
    base::Ref<PanelInstance> PanelIns;
    UI_LAYER UILayer = UI_LAYER::DEFAULT;
    bool ResetPos = true;

    virtual PANEL_REQUEST_TYPE GetRequestType() const { return PANEL_REQUEST_TYPE::NONE; }
    /// The panel is placed and shown by now.
    virtual void HandleRequest(BaseUI& /*panel*/) {}
    void Spwan() override { ResetPos = true; }
    void Recycle() override { PanelIns = nullptr; }
    void Release() final { Recycle(); }
};

/// Of a script, whose function gets the panel's node.
class LuaRequest final : public BaseRequest {
public:
    base::Delegate<void(BaseUI* panel)> LuaFunc;

    PANEL_REQUEST_TYPE GetRequestType() const override { return PANEL_REQUEST_TYPE::LUA; }
    void HandleRequest(BaseUI& panel) override { LuaFunc(&panel); }
    void Recycle() override;
};

/// Of the client's own code.
class CSRequest : public BaseRequest {
public:
    base::Delegate<void(BaseUI* panel)> Handle;
    base::Ref<IPanelRequestObject> RequestObj;
    bool Active = true;

    PANEL_REQUEST_TYPE GetRequestType() const override { return PANEL_REQUEST_TYPE::CS; }
    void HandleRequest(BaseUI& panel) override;
    void Spwan() override;
    void Recycle() override;
};

class HitNumRequest : public CSRequest {
public:
    std::string Text;
    base::Color BottomColor, TopColor;

    PANEL_REQUEST_TYPE GetRequestType() const override { return PANEL_REQUEST_TYPE::HIT_NUM; }
    void HandleRequest(BaseUI& panel) override;

protected:
    virtual void OnHandleNum(HitNum& /*number*/) {}
};

class HealNumRequest final : public HitNumRequest {
public:
    std::uint32_t TargetID = 0;
    bool Follow = false;

private:
    void OnHandleNum(HitNum& number) override;
};

class HurtNumRequest final : public HitNumRequest {
public:
    base::Vec3 PosOffset, WorldPos;
    bool IsCrit = false;

private:
    void OnHandleNum(HitNum& number) override;
};
