#pragma once

#include "common/pools/IPoolObject.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

class ActionController;
class ActionInstance;

/// All rows of one id of the table "Actions" on one time line. It ends with its longest row, with a "Main" row, or when
/// all rows have ended. In its pool it keeps the rows, with their parameters read.
class ActionStage final : public ActionBase, public Common::IPoolObject, public Common::IStaticIDObject {
public:
    using Rows = std::vector<std::unique_ptr<ActionInstance>>;

    ActionStage();
    ~ActionStage() override;

    void Init(int id);
    int ID() const override { return m_ID; }
    /// That of its first row.
    int Layer() const { return m_Layer; }
    bool Loop() const { return m_Loop; }
    const Rows& Actions() const { return m_Actions; }

    /// Null while it is pooled.
    ActionController* Controller() const { return m_Controller; }
    void SetController(ActionController* controller);
    /// An important stage makes its effects in full quality, however many there are.
    bool IsImportant() const { return m_IsImportant; }
    void SetIsImportant(bool important) { m_IsImportant = important; }
    void EnableVisual(bool enable);
    void MakeUpForDetail();

    // It runs at the product of two speeds: that of its player, and that which its own rows set.
    void ControllerTimeScaleChange(float scale) override;
    void ControllerTimeScaleChangeLocal(float scale);

    void Spwan() override;
    void Recycle() override;
    void Release() override;
    void ClearRefrence() override;

private:
    void OnActive() override;
    void OnTick() override;
    void OnDeActive() override;
    bool OnSetPlayTime(float t) override;
    void ApplyTimeScale();
    template<class F>
    void WhileRunning(F&& call);

    ActionController* m_Controller = nullptr;
    Rows m_Actions;
    float m_LocalScale = 1, m_GlobleScale = 1;
    float m_MaxTime = 0;
    int m_Layer = 0, m_ID = 0;
    bool m_Loop = false, m_IsImportant = false;
};

} // namespace Com::GameAction
