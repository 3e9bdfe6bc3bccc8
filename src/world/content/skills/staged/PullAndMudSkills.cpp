// Areas that do the harm: a burst that pulls the enemies in, and a field of mud.

#include "world/content/skills/staged/PacedSkill.h"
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
        v("dragTime", dragTime);
    }
};

/// Pulls the enemies before the caster, lays an area there, and lasts until a second one has exploded.
class SkillRanNuYuanHunFuWen final : public WithRow<SkillRanNuYuanHunFuWenData, PacedSkill> {
    enum { Casting, Laid, Exploding, Exploded };

    void Active() override {
        PacedSkill::Active();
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
                LayArea<MagicArea>(_data->areaHitId, FromBody(_data->hitPosOffset), CreatSkillHarmInfo());
        } else if (state == Laid) {
            ExportAreaHurt();
        } else {
            spellFinished = spellFinished || Spell().IsBack() || Spell().AnimationOver();
            isFinished = state == Exploded;
        }
    }

    void DragTarget() const {
        constexpr float Seconds = 0.5f;
        for (const auto& enemy : EnemiesAround(Position(), _data->dragRadius)) {
            if (!enemy) continue;
            const Vec3 way = FromBody(_data->hitPosOffset) - enemy->Position();
            BuffInfo drag(BuffDefine::DragBuff);
            drag._dataIndex = {0, 1, 2, 3};
            drag._dataCorrect = {Seconds, way.x, way.y, way.z};
            Battle::AddBuff(drag, {enemy});
        }
    }

    void ExportAreaHurt() {
        MagicObject* charge = nullptr;
        if (_data->exportAreaHitId > 0)
            charge = LayArea<MagicAreaDelayExplode>(_data->exportAreaHitId, FromBody(_data->hitPosOffset),
                                                    CreatSkillHarmInfo(1, controller->Att()));
        state = charge ? Exploding : Exploded;
        if (charge) OnEndOf(*charge, InThisUse([this] { state = Exploded; }));
    }

    std::vector<float> pulls; // that are still to come
    float timeCount = 0;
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
class SkillRuanNiYu final : public WithRow<SkillRuanNiYuData, PacedSkill> {
    void Active() override {
        PacedSkill::Active();
        TurningStage().FireAt(_data->areaDelayTimer).OnFire(&SkillRuanNiYu::CreateArea).Start();
    }

    void OnUpdate() override { StepLastCast(); }

    void CreateArea() {
        DestroyMagicObject(m_Area, true);
        m_Area = LayArea<MagicArea>(_data->areaID, Position(), CreatSkillHarmInfo(0));
        if (!m_Area) return;
        OnReport(*m_Area, [this](const EventMagicObjHandleTarget& check) {
            if (check.index == 0) AddBuff(_data->buffID, check.targets);
            if (check.index == 1) Battle::RemoveBuff(check.targets, _data->buffID);
        });
    }

    void OnBreak() override {
        PacedSkill::OnBreak();
        DestroyMagicObject(m_Area, false);
    }

    base::Ref<MagicObject> m_Area;
};

} // namespace

void paced::RegisterPullAndMudSkills() {
    RegisterSkill<SkillRanNuYuanHunFuWen>("SkillRanNuYuanHunFuWen");
    RegisterSkill<SkillRuanNiYu>("SkillRuanNiYu");
}
