#pragma once

#include "common/objects/EventHubs.h"
#include "common/objects/IDGenerator.h"
#include "presentation/objects/CsLogicComponent.h"

namespace Engine {

class IScaleChangeEvent {
public:
    virtual ~IScaleChangeEvent() = default;
    virtual base::Life Life() const = 0;
    virtual void OnScaleChange() = 0;
};

class ScaleChangeEventSender final : public Com::Event::SingleEventT<IScaleChangeEvent> {
public:
    void OnScaleChange() { Raise(&IScaleChangeEvent::OnScaleChange); }
};

/// One of the factors of a body's scale.
class ScaleInstance final : public base::Tracked, public Common::IPoolObject {
public:
    int ID = 0;
    base::Delegate<void(float old, float newValue)> OnValueChange;

    float CurrentScale() const { return m_Scale; }
    /// Whether that is a change.
    bool SetScale(float scale);

    void Spwan() override { m_Scale = 1; }
    void Recycle() override { OnValueChange.Reset(); }

private:
    float m_Scale = 1;
};

/// Scales the body by the product of what several parties ask for. The body follows at the next tick at the latest.
class ComScale final : public CsLogicComponent {
public:
    static void ClearPool();

    base::Ref<ScaleInstance> CreatScaleInstance();
    void DestroyScaleInstance(base::Ref<ScaleInstance>& instance);
    /// Adds a factor; gives its id.
    int SetScaleOnce(float scale);
    void RecoverScale(int id);
    /// The one factor that follows the scale of a parent.
    void SetDefaultScale(float scale);

    /// The size that others go by: the product of the factors and the "RealScale" of the row.
    float CurrentLossyScale() const { return m_LossyScale; }
    ScaleChangeEventSender& EventSender() { return m_EventSender; }

    void Tick(float /*delta*/) override { SetScale(m_CurrentScale, false); }
    void Clear() override;
    void OnCatachBody(PrefabInstance& body) override;
    void OnSetLoacalRow(const ClientLogic::RowPtr& row) override;

private:
    void DestroyScaleInstanceByIndex(std::size_t index);
    void OnScaleChange(float old, float newValue) { m_CurrentScale *= old == 0 ? newValue : newValue / old; }
    float EvaluateScale() const;
    void SetScale(float scale, bool force);

    std::vector<std::unique_ptr<ScaleInstance>> m_ScaleInstance;
    float m_OrignScale = 1;   // of the body itself
    float m_CurrentScale = 1; // the product
    float m_LastScale = 1;    // as last given to the body
    float m_LossyScale = 1, m_OrignRealScale = 1;
    base::Ref<ScaleInstance> m_StartScale, m_DefaultScale;
    Common::IDGenerator m_IdCreater;
    ScaleChangeEventSender m_EventSender;
};

} // namespace Engine
