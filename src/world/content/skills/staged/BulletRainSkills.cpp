// Bullets that rain on the thickest of the crowd.

#include "base/Random.h"
#include "engine/core/Layers.h"
#include "engine/physics/Physics.h"
#include "media/effects/EffectManager.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/MagicObject.h"

using base::Vec3;

namespace {

struct SkillJianYuData : SkillLogicBaseData {
    Float3 offset, floatDistance; // the box that they start in: its middle from the caster, and half its size
    float areaR = 0;              // half the side of the square that they fall on
    int bulletID = 0, bulletMaxCount = 0;
    int skillEffectID = 0;
    float delayEffectTimer = 0;
    std::vector<float> delayBulletTimer; // the fire as a share of the clip; later entries count seconds on from that
    Float3 effectoffset;
    float delayBulletfloattimer = 0; // each bullet waits up to so long

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("offset", offset);
        v("floatDistance", floatDistance);
        v("areaR", areaR);
        v("bulletID", bulletID);
        v("bulletMaxCount", bulletMaxCount);
        v("skillEffectID", skillEffectID);
        v("delayEffectTimer", delayEffectTimer);
        v("delayBulletTimer", delayBulletTimer, base::StoredArray());
        v("effectoffset", effectoffset);
        v("delayBulletfloattimer", delayBulletfloattimer);
    }
};

/// One volley. What has been set off goes on whatever becomes of the use, which idles after its cast until the next.
class SkillJianYu : public WithRow<SkillJianYuData, StagedSkill> {
protected:
    virtual int HarmIndex() const { return 0; }
    virtual void Fire() { CreateBullet(); }

    void CreateBullet() {
        const Vec3 crowd = CrowdPoint();
        const Vec3 aim =
            crowd != Vec3::Zero ? crowd : Position() + Forward() * (BaseData().spellDistance + _data->areaR);
        for (int i = 0; i < _data->bulletMaxCount; ++i)
            Later(base::Random::Range(0.0f, _data->delayBulletfloattimer),
                  [this, centre = Position() + Vec3(_data->offset), aim] { Drop(centre, aim); });
    }

private:
    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        TurningStage()
            .AutoFire()
            .FireAt(base::At(_data->delayBulletTimer, 0))
            .OnFire(InThisUse([this] { Fire(); }))
            .AtTarget()
            .Start();
        Later(_data->delayEffectTimer,
              [this] { m_skillEffectid = ShowEffect(_data->skillEffectID, Position() + Vec3(_data->effectoffset)); });
    }

    void OnUpdate() override { StepLastCast(); }

    void OnFinish() override {
        StagedSkill::OnFinish();
        EndEffect(m_skillEffectid);
    }

    /// The enemy with the most bodies around it; zero without any.
    Vec3 CrowdPoint() const {
        Vec3 best;
        std::size_t most = 0;
        for (const auto& enemy : EnemiesAhead(BaseData().spellDistance + 5, 360)) {
            const std::size_t count =
                engine::Physics::OverlapSphere(enemy->Position(), _data->areaR, engine::HurtLayers).size();
            if (count < most) continue;
            most = count;
            best = enemy->Position();
        }
        return best;
    }

    void Drop(Vec3 centre, Vec3 aim) {
        const auto within = [](float half) { return base::Random::Range(0.0f, 2 * half) - half; };
        const Float3 box = _data->floatDistance;
        const Vec3 start = centre + Vec3{within(box._x), within(box._y), within(box._z)};
        const Vec3 goal = aim + Vec3{within(_data->areaR), 0, within(_data->areaR)};
        if (MagicObject* bullet =
                Shoot(_data->bulletID, start, AnglesOf(goal - start), CreatSkillHarmInfo(0, HarmIndex())))
            bullet->SetTarget(nullptr, goal);
    }

    int m_skillEffectid = EffectManager::INVALID;
};

struct SkillJianYuJiZhongData : SkillJianYuData {};

/// With the second of the skill's values.
class SkillJianYuJiZhong final : public WithRow<SkillJianYuJiZhongData, SkillJianYu, SkillJianYuData> {
    int HarmIndex() const override { return 1; }
};

struct SkillJianYuChiXuData : SkillJianYuData {};

/// Rains with the second of the skill's values, a volley for each of the row's moments.
class SkillJianYuChiXu final : public WithRow<SkillJianYuChiXuData, SkillJianYu, SkillJianYuData> {
    int HarmIndex() const override { return 1; }

    void Fire() override {
        CreateBullet();
        const std::vector<float>& moments = _data->delayBulletTimer;
        for (std::size_t i = 1; i < moments.size(); ++i) Later(moments[i] - moments[0], [this] { CreateBullet(); });
    }
};

} // namespace

void RegisterBulletRainSkills() {
    RegisterSkill<SkillJianYu>("SkillJianYu");
    RegisterSkill<SkillJianYuJiZhong>("SkillJianYuJiZhong");
    RegisterSkill<SkillJianYuChiXu>("SkillJianYuChiXu");
}
