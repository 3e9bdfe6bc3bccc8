// Areas that do the harm: a burst that pulls the enemies in, and a field of mud.

#include "world/buffs/BuffBase.h"
#include "world/buffs/RoleBuff.h"
#include "world/content/skills/BuffAreas.h"
#include "world/content/skills/Hits.h"
#include "world/content/skills/Places.h"
#include "world/content/skills/Register.h"
#include "world/content/skills/staged/StagedSkill.h"
#include "world/magic/areas/MagicAreas.h"
#include "world/skills/RoleSkillInstance.h"

namespace {

struct SkillRanNuYuanHunFuWenData : SkillLogicBaseData {
    std::string spellAni;
    float hitTime = 0; // a share of the clip
    int beastEffectId = 0, areaHitId = 0;
    Float3 hitPosOffset; // where all of it happens
    int exportAreaHitId = 0;
    float dragRadius = 0;
    std::vector<float> dragTime; // seconds from the start; below 0 never

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("spellAni", spellAni);
        v("hitTime", hitTime);
        v("beastEffectId", beastEffectId);
        v("areaHitId", areaHitId);
        v("hitPosOffset", hitPosOffset);
        v("exportAreaHitId", exportAreaHitId);
        v("dragRadius", dragRadius);
        v("dragTime", dragTime, base::StoredArray());
    }
};

/// Pulls the enemies before the caster, lays an area there, and lasts until a second one has exploded; without that
/// one, until the last pull.
class SkillRanNuYuanHunFuWen final : public WithRow<SkillRanNuYuanHunFuWenData, StagedSkill> {
    enum { Casting, Laid, Exploding, Exploded };

    void Active() override {
        StagedSkill::Active();
        animationOverEnd = false;
        timeCount = 0;
        pulls = _data->dragTime;
        std::erase_if(pulls, [](float time) { return time < 0; });
        SpellStage cast = Stage(0);
        cast->animationName = _data->spellAni;
        if (_data->beastEffectId != 0) cast->effectPlayID = _data->beastEffectId;
        cast.AutoBack().Start();
    }

    void OnUpdate() override {
        timeCount += DeltaTime();
        if (!spellFinished) StepCast();
        for (auto due = std::erase_if(pulls, [this](float time) { return time <= timeCount; }); due > 0; --due)
            DragTarget();
        if (state == Casting) {
            if (!HasPlayed(_data->hitTime) && !spellFinished) return;
            state = Laid;
            if (_data->areaHitId > 0)
                PlaceArea<MagicArea>(*_role, _data->areaHitId, PointOf(*_role, _data->hitPosOffset), Angles(),
                                     CreatSkillHarmInfo());
        } else if (state == Laid) {
            ExportAreaHurt();
        } else {
            spellFinished = spellFinished || Spell().IsBack() || Spell().AnimationOver();
            isFinished = state == Exploded || (!hasCharge && pulls.empty());
        }
    }

    bool OutlastsCast() override { return state != Casting; }

    void DragTarget() const {
        constexpr float Seconds = 0.5f;
        BuffInfo drag(BuffDefine::DragBuff);
        drag.AddCorrectValue(0, Seconds);
        DragTo(PointOf(*_role, _data->hitPosOffset), EnemiesAround(Position(), _data->dragRadius), drag);
    }

    void ExportAreaHurt() {
        MagicObject* charge = nullptr;
        if (_data->exportAreaHitId > 0)
            charge =
                PlaceArea<MagicAreaDelayExplode>(*_role, _data->exportAreaHitId, PointOf(*_role, _data->hitPosOffset),
                                                 Angles(), CreatSkillHarmInfo(1, controller->Att()));
        state = Exploding;
        hasCharge = charge;
        if (charge) OnEndOf(*charge, InThisUse([this] { state = Exploded; }));
    }

    std::vector<float> pulls; // that are still to come
    float timeCount = 0;
    bool hasCharge = false; // the second area
};

struct SkillRuanNiYuData : SkillLogicBaseData {
    int buffID = 0, areaID = 0;
    float areaDelayTimer = 0; // a share of the clip

    template<class V>
    void Fields(V& v) {
        SkillLogicBaseData::Fields(v);
        v("buffID", buffID);
        v("areaID", areaID);
        v("areaDelayTimer", areaDelayTimer);
    }
};

/// An area at the caster's feet, one at a time. Its first check gives a buff, and its second takes it.
class SkillRuanNiYu final : public WithRow<SkillRuanNiYuData, StagedSkill> {
    void Active() override {
        StagedSkill::Active();
        TurningStage().FireAt(_data->areaDelayTimer).OnFire(&SkillRuanNiYu::CreateArea).Start();
    }

    void OnUpdate() override { StepLastCast(); }

    void CreateArea() {
        FadeArea();
        m_Area = PlaceArea<MagicArea>(*_role, _data->areaID, Position(), Angles(), CreatSkillHarmInfo(0));
        if (!m_Area) return;
        OnReport(*m_Area, [this, area = m_Area](const EventMagicObjHandleTarget& check) {
            if (check.index != 0) return;
            AddBuff(_data->buffID, check.targets);
            for (const auto& target : check.targets) KeepBuff(target, area);
        });
        // Also once the caster is gone.
        m_Area->AddTargetHandle([id = _data->buffID](MagicObject&, const EventMagicObjHandleTarget& check, auto&&) {
            if (check.index == 1) Battle::RemoveBuff(check.targets, id);
        });
    }

    /// Makes room for the next area. Nobody else would take an endless buff from those inside.
    void FadeArea() {
        if (!m_Area) return;
        const bool isDue = m_Area->CheckCount() == 1 && m_Area->ChecksAgain();
        const TargetList inside = isDue ? m_Area->GetInAreaTarget() : TargetList();
        m_Area->Die();
        for (const auto& target : inside) {
            const RoleBuff* buffs = BuffsOf(target);
            const BuffBase* buff = buffs ? buffs->GetRunningBuffByID(_data->buffID) : nullptr;
            if (buff && buff->LifeTime() <= 0 && !buffs->Outlasts(_data->buffID))
                Battle::RemoveBuff({target}, _data->buffID);
        }
    }

    /// For whoever stands in the mud, until its second check.
    void KeepBuff(const base::Ref<ITargetable>& target, const base::Ref<MagicArea>& area) const {
        if (RoleBuff* buffs = BuffsOf(target))
            buffs->Keep(_data->buffID, [=] {
                return area && area->CheckCount() == 1 && std::ranges::count(area->GetInAreaTarget(), target) > 0;
            });
    }

    void OnBreak() override {
        StagedSkill::OnBreak();
        if (m_Area) m_Area->Destroy();
    }

    base::Ref<MagicArea> m_Area;
};

} // namespace

void RegisterPullAndMudSkills() {
    RegisterSkill<SkillRanNuYuanHunFuWen>("SkillRanNuYuanHunFuWen");
    RegisterSkill<SkillRuanNiYu>("SkillRuanNiYu");
}
