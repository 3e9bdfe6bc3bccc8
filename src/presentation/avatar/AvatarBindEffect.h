#pragma once

#include "base/OrderedMap.h"
#include "presentation/avatar/AvatarLogicComponent.h"

class EffectObject;

namespace Engine {

/// Lasting effects of the avatar, one in each slot: a halo, glowing feet. The effect appears at each place that the
/// model's "BindPos" lists under the kind of position; at a point that the body lacks it is hidden.
class AvatarBindEffect final : public AvatarLogicComponent {
public:
    void BindEffect(int type, int effectID, int bindType);
    void DestroyEffect(int type);
    void ClearEffect();
    /// Not counted.
    void ActiveSelf(bool active);

    void OnCatachBody(PrefabInstance& body) override;
    void SetRenderLayer(int layer) override;
    void SetResKeepTime(float time) override;
    void Clear() override;

private:
    struct BindData {
        int BindEffectID, BindPosType;
        std::vector<base::Ref<EffectObject>> EffectList; // for each place; null where none could be made
        std::vector<ClientLogic::DBCPtr> BindDBC;
    };

    void OnRenderEnable(bool enable) override;
    void RefreshEffect(BindData& data);
    void RebindEffect(const BindData& data);
    static void DestroyEffect(BindData& data);
    template<class F>
    void EachEffect(F&& call);

    base::OrderedMap<int, BindData> m_EffectCollection;
    bool m_ActiveRenderSelf = true;
};

} // namespace Engine
