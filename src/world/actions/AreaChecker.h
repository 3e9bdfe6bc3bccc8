#pragma once

#include "common/nodes/GizmosDrawFunction.h"
#include "presentation/objects/InterfaceCenter.h"
#include "world/actions/ActionBase.h"

namespace Com::GameAction {

/// Tests candidates against an area at each tick, and tells who comes and who goes. T is an IDynamicObject and known by
/// its unique id. Without a list of its own it tests all objects of that type that the InterfaceCenter has.
template<class T>
class AreaChecker : public ActionBase, public Common::IGrawGizmosObject {
public:
    using Candidates = Common::OutList<base::Ref<T>>;

    base::Life Life() const override { return Tracked::Life(); }

    /// Whom this refuses is neither let in nor out. All are valid without it.
    base::Delegate<bool(T&)> CheckObjectValid;
    base::Delegate<void(T&)> OnObjectEnter, OnObjectExit;

    /// The list stays with its owner.
    void SetCheckList(const std::vector<base::Ref<T>>& list) {
        Candidates view;
        view.SetList(list);
        SetCheckOutList(view);
    }
    virtual void SetCheckOutList(const Candidates& list) {
        useCustomCheckList = true;
        checkList = list;
    }
    virtual void ClearCheckList() { checkList.Clear(); }
    bool UseCustomCheckList() const { return useCustomCheckList; }

    virtual bool CheckInArea(base::Vec3 /*pos*/, float /*radius*/) const { return false; }
    void OnGrawGizmos() override {}
    virtual bool IsObjectValid(T& obj) const { return !CheckObjectValid || CheckObjectValid(obj); }

    /// The ids of those inside, in the order in which they came.
    const std::vector<std::uint32_t>& InAreaObject() const { return inAreaObjectID; }
    /// Another object of an id that is inside takes its place in silence.
    void TryAddObject(T& obj) {
        if (!objectDic.insert_or_assign(obj.GetUniqueID(), &obj).second) return;
        inAreaObjectID.push_back(obj.GetUniqueID());
        OnObjectEnter(obj);
    }
    void TryRemoveObject(T& obj) {
        if (objectDic.erase(obj.GetUniqueID()) == 0) return;
        std::erase(inAreaObjectID, obj.GetUniqueID());
        OnObjectExit(obj);
    }
    /// All leave; those that are still valid are told.
    virtual void ClearArea() {
        const auto inside = std::exchange(objectDic, {});
        for (const std::uint32_t id : std::exchange(inAreaObjectID, {}))
            if (T* obj = inside.at(id).Get(); obj && IsObjectValid(*obj)) OnObjectExit(*obj);
    }

    void ClearRefrence() override {
        CheckObjectValid.Reset();
        OnObjectEnter = OnObjectExit = nullptr;
        checkList.Clear();
        objectDic.clear();
        inAreaObjectID.clear();
        ActionBase::ClearRefrence();
    }

protected:
    void OnActive() override {
        if (useCustomCheckList) return;
        const Candidates* all = Engine::InterfaceCenter::Instance().GetInterfaceLst<T>();
        checkList = all ? *all : Candidates();
    }
    void OnDeActive() override { ClearArea(); }

    /// The last one first. Listeners may change the list.
    template<class F>
    void EachValid(F&& test) {
        for (int i = checkList.Count(); i-- > 0;)
            if (T* obj = i < checkList.Count() ? checkList[i].Get() : nullptr; obj && IsObjectValid(*obj)) test(*obj);
    }

    Candidates checkList;

private:
    std::unordered_map<std::uint32_t, base::Ref<T>> objectDic;
    std::vector<std::uint32_t> inAreaObjectID;
    bool useCustomCheckList = false;
};

/// A sphere that objects enter at one radius and leave at another.
template<class T>
class CycleAreaChecker final : public AreaChecker<T> {
public:
    void SetCenterPos(base::Vec3 pos) { center = pos; }
    void SetRadius(float radius) { SetRadius(radius, radius); }
    void SetRadius(float in, float out) {
        inRadius = in;
        outRadius = std::max(in, out);
    }
    /// The valid candidate that was nearest to the centre at the last tick that had any.
    std::uint32_t ClosetObjID() const { return closetID; }

    bool CheckInArea(base::Vec3 pos, float radius) const override { return IsWithin(pos, inRadius + radius); }
    void OnGrawGizmos() override {
        GizmosDrawFunction::Draw2DShpereLine(center, base::Vec3::Up, inRadius);
        if (outRadius != inRadius) GizmosDrawFunction::Draw2DShpereLine(center, base::Vec3::Up, outRadius);
    }

private:
    bool IsWithin(base::Vec3 pos, float reach) const { return (pos - center).SquaredLength() <= reach * reach; }

    void OnActive() override {
        AreaChecker<T>::OnActive();
        closetID = 0;
    }
    void OnTick() override {
        float nearest = std::numeric_limits<float>::infinity();
        this->EachValid([&](T& obj) {
            const base::Vec3 pos = obj.GetPosition();
            if (const float distance = (pos - center).SquaredLength(); distance < nearest) {
                nearest = distance;
                closetID = obj.GetUniqueID();
            }
            if (CheckInArea(pos, obj.GetRadius()))
                this->TryAddObject(obj);
            else if (!IsWithin(pos, outRadius + obj.GetRadius()))
                this->TryRemoveObject(obj);
        });
    }

    base::Vec3 center;
    float inRadius = 0, outRadius = 0;
    std::uint32_t closetID = 0;
};

/// A rectangle on the ground, turned about the vertical axis.
class GroundRectangle {
public:
    /// Of the size, x is the width and z the length.
    void SetArea(base::Vec3 center, float angle, base::Vec3 size);
    void SetCenterPos(base::Vec3 center) { centerPos = center; }
    /// Whether the point lies in the rectangle grown by the radius, whose corners stay square. Heights don't count.
    bool CycleInRect(base::Vec3 pos, float radius) const;
    std::array<base::Vec3, 4> Corners() const;
    void Draw() const;

private:
    base::Vec3 centerPos, checkSize;
    base::Vec3 forwarD = base::Vec3::Forward, rightD = base::Vec3::Right;
};

template<class T>
class RectangleAreaChecker final : public AreaChecker<T>, public GroundRectangle {
public:
    bool CheckInArea(base::Vec3 pos, float radius) const override { return CycleInRect(pos, radius); }
    void OnGrawGizmos() override { Draw(); }

private:
    void OnTick() override {
        this->EachValid([this](T& obj) {
            CycleInRect(obj.GetPosition(), obj.GetRadius()) ? this->TryAddObject(obj) : this->TryRemoveObject(obj);
        });
    }
};

/// The union of other checkers, which it drives but doesn't own.
template<class T>
class CombineAreaChecker final : public AreaChecker<T> {
    using Part = AreaChecker<T>;

public:
    void AddChecker(Part& checker) {
        checker.CheckObjectValid = this->CheckObjectValid;
        checker.OnObjectEnter = {this, &CombineAreaChecker::EnterObj};
        checker.OnObjectExit = {this, &CombineAreaChecker::ExitObj};
        checkArea.emplace_back(&checker);
        if (this->UseCustomCheckList()) checker.SetCheckOutList(this->checkList);
        if (this->IsRuning()) checker.Active(this->RuningTime());
    }

    void SetCheckOutList(const typename Part::Candidates& list) override {
        Part::SetCheckOutList(list);
        EachPart([&](Part& part) { part.SetCheckOutList(list); });
    }
    void ClearCheckList() override {
        Part::ClearCheckList();
        EachPart([](Part& part) { part.ClearCheckList(); });
    }
    bool CheckInArea(base::Vec3 pos, float radius) const override {
        return std::ranges::any_of(checkArea, [&](const auto& part) { return part && part->CheckInArea(pos, radius); });
    }
    void OnGrawGizmos() override {
        EachPart([](Part& part) { part.OnGrawGizmos(); });
    }
    void ClearArea() override {
        EachPart([](Part& part) { part.ClearArea(); });
        Part::ClearArea();
        inCount.clear();
    }
    void ClearRefrence() override {
        Part::ClearRefrence();
        checkArea.clear();
        inCount.clear();
    }

private:
    template<class F>
    void EachPart(F&& call) {
        for (std::size_t i = 0; i < checkArea.size(); ++i)
            if (Part* part = checkArea[i].Get()) call(*part);
    }

    void OnActive() override {
        Part::OnActive();
        EachPart([this](Part& part) { part.Active(this->StartTime()); });
    }
    void OnTick() override {
        EachPart([this](Part& part) { part.Tick(this->DeltaTime()); });
    }
    void OnDeActive() override {
        Part::OnDeActive();
        EachPart([](Part& part) { part.DeActive(); });
    }

    void EnterObj(T& obj) {
        if (++inCount[obj.GetUniqueID()] == 1) this->TryAddObject(obj);
    }
    void ExitObj(T& obj) {
        const auto count = inCount.find(obj.GetUniqueID());
        if (count == inCount.end() || --count->second > 0) return;
        inCount.erase(count);
        this->TryRemoveObject(obj);
    }

    std::vector<base::Ref<Part>> checkArea;
    std::unordered_map<std::uint32_t, int> inCount; // how many parts hold each object
};

} // namespace Com::GameAction
