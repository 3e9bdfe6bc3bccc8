// A call for dragons, and a strike of light.

#include "common/framework/Man.h"
#include "world/body/RoleBody.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/Summons.h"
#include "world/content/skills/Visuals.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/roles/FightTools.h"
#include "world/roles/RolePartner.h"
#include "world/scene/PointFinderManager.h"
#include "world/skills/RoleSkill.h"
#include "world/skills/RoleSkillInstance.h"
#include "world/skills/SkillAttObject.h"

using base::Vec3;

namespace {

// Two skills on StagedSkill that do their work when their turning clip fires. One asks for paths
// to places around the caster and creates a dragon at the end of each path found; its use goes on
// until a timer, started by the last dragon, has run out. The other shows an effect, harms along a
// sphere's way in the same call, and ends with its clip.
struct SkillJuLongHaoJiaoData : SkillLogicBaseData {
    int callCount = 0, dragonID = 0;
    float dragonLifetime = 0; // from when the last one has come

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("callCount", callCount);
        v("dragonID", dragonID);
        v("dragonLifetime", dragonLifetime);
    }
};

/// Dragons come to a circle around the caster, as far as there is a way, and fight with its strength.
class SkillJuLongHaoJiao final : public WithRow<SkillJuLongHaoJiaoData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        // The end of the clip must not end the use, since TidyUp would then kill the dragons at
        // once.
        animationOverEnd = false;
        TurningStage().OnFire(&SkillJuLongHaoJiao::Call).Start();
    }

    void OnUpdate() override { StepLastCast(); }
    void TidyUp() override { KillAll(mFriendList); }

    // Every search starts from the caster's position at the moment of the fire. The dragons are
    // created by the answers, not in this loop.
    void Call() {
        const auto arrive =
            InThisUse([this](const std::vector<Vec3>& path, float /*length*/, const base::Variant& /*par*/) {
                // An empty path means no way and no dragon. Otherwise it appears above the last
                // point, at the caster's height plus 1 rather than the height of the path.
                if (!path.empty()) CreateDragon({path.back().x, Position().y + 1, path.back().z});
            });
        for (const Vec3 place : PlacesAround(*_role, _data->callCount, AttackRange(0)))
            Man::PointFinderMng()->StartFind(Position(), place, arrive, false);
    }

    void CreateDragon(Vec3 place) {
        Role* dragon = _role->Partner().CreatChild(_data->dragonID, place, Angles(), true);
        if (!dragon) return;
        dragon->Partner().SetLeader(_role);
        mFriendList.emplace_back(dragon);
        // The caster's values are read while this function is being made, and each run of it
        // starts from those. It takes the role as an argument, so it holds no pointer to the
        // dragon.
        LendAttributes(*_role, *dragon, 1, [lent = controller->Att()->Values()](const Role& role) {
            RoleSkill* skills = role.Skill();
            for (std::size_t i = 0; skills && i < skills->NormalSkills().size(); ++i) {
                std::vector<float> values = ValuesLedBy(i, lent);
                // A third value above 0 also becomes the second: {80, 5, 20, 1} turns into {80,
                // 20, 20, 1}. Lists of fewer than four values are left alone.
                if (values.size() >= 4 && values[2] > 0) values[1] = values[2];
                skills->SetSkillAtt(skills->NormalSkills()[i], std::move(values));
            }
        });
        // Equality holds once, when the list is complete, so there is one timer for all: with a
        // callCount of 3 it starts with the third dragon.
        if (std::ssize(mFriendList) == _data->callCount) After(_data->dragonLifetime, [this] { isFinished = true; });
    }

    Roles mFriendList;
};

struct SkillLightAttackData : SkillLogicBaseData {
    float length = 0, radius = 0;
    int effectID = 0, effectPointType = 0;
    float fireTime = 0;
    Float3 deltaVect, deltaRot; // of the effect, from its point

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("length", length);
        v("radius", radius);
        v("effectID", effectID);
        v("effectPointType", effectPointType);
        v("fireTime", fireTime);
        v("deltaVect", deltaVect);
        v("deltaRot", deltaRot);
    }
};

/// Harms what a sphere meets on its way forward.
class SkillLightAttack final : public WithRow<SkillLightAttackData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        // The options must be set before Start. The harm belongs to the fire at fireTime, while
        // the use lasts until StepCast reports the end of the clip.
        TurningStage()
            .AtTarget()
            .FireAt(_data->fireTime)
            .AutoAll()
            .FireAfterRotate()
            .OnFire(&SkillLightAttack::Strike)
            .Start();
    }

    void OnUpdate() override {
        if (StepCast()) SetFinished();
    }

    void Strike() {
        const TransformObject& point =
            _role->Body().GetEffectTransObj(static_cast<CHILD_EFFECT_POINT>(_data->effectPointType));
        // The offset is turned with the body's point, unlike the sphere below, which goes from the
        // caster's position straight forward.
        ShowEffect(_data->effectID, point.TransformPoint(Vec3(_data->deltaVect)),
                   point.EulerAngles() + Vec3(_data->deltaRot));
        Battle::Harm(CreatSkillHarmInfo(0), FightTools::FindEnemyTargetBySphereCast(*_role, Position(), Forward(),
                                                                                    _data->radius, _data->length));
    }
};

} // namespace

void RegisterDragonAndLightSkills() {
    RegisterSkill<SkillJuLongHaoJiao>("SkillJuLongHaoJiao");
    RegisterSkill<SkillLightAttack>("SkillLightAttack");
}
