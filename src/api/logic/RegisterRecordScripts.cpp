#include "api/logic/LogicScripts.h"
#include "base/Text.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/ClientSpecialObj.h"
#include "logic/protocol/social/ChatMessages.h"

#include <typeindex>

// The records that world objects take and give, and the messages that events carry. Their field lists say what scripts
// find in them, and which further records and containers that brings along.

namespace ClientLogic {

namespace {

using script::Over;
using script::Part;

/// A visitor of field lists that opens the class of every member, under the name that it has in C++.
class Records {
public:
    explicit Records(script::State& state) : state_(state) {}

    template<class T>
    script::ClassModule<T> Open() {
        if (!opened_.insert(typeid(T)).second) return state_.GetClass<T>();
        auto record = OpenClass<T>(state_, Name<T>());
        record.New()
            .Function("CleanUp", [](T& self) { self.CleanUp(); })
            .Function("CopyFrom", [](T& self, const T& source) { self.CopyFrom(source); });
        if constexpr (base::Described<T>) std::make_unique<T>()->Fields(*this);
        return record;
    }

    template<class M, class... Marks>
    void operator()(const char*, M&, const Marks&...) {
        Add<M>();
    }
    template<class M>
    void Add() {
        if constexpr (std::is_class_v<M>) Add(static_cast<M*>(nullptr));
    }

private:
    template<class T>
    static std::string Name() {
        return base::Replace(base::ClassRegistry::NameOf(typeid(T)), "ClientLogic.", "");
    }

    template<class T>
    void Add(T*) {
        Open<T>();
    }
    // A container of a fixed capacity has the operations of that of any capacity.
    template<int N>
    void Add(CustomArrayByte<N>*) {
        Derive<CustomArrayByte<N>, CustomArrayByte<>>();
    }
    template<int N>
    void Add(CustomBitArray<N>*) {
        Derive<CustomBitArray<N>, CustomBitArray<>>();
    }
    template<class Length, int N>
    void Add(FixedString<Length, N>*) {
        Derive<FixedString<Length, N>, FixedString<Length>>();
    }
    template<class T, int N>
    void Add(CArray<T, N>*) {
        Derive<CArray<T, N>, CArray<T>>();
    }
    template<class T, int N, class Count>
    void Add(CustomArrayValue<T, N, Count>*) {
        Derive<CustomArrayValue<T, N, Count>, CustomArrayValue<T>>();
    }
    template<class T, int N, class Count>
    void Add(CustomArray<T, N, Count>*) {
        AddList<CustomArray<T, N, Count>, T>();
    }
    template<class T, int N>
    void Add(CArrayEx<T, N>*) {
        AddList<CArrayEx<T, N>, T>();
    }

    template<class C, class AnySize>
    static void Derive() {
        if (!base::ClassOf<C>()) base::ClassRegistry::Register<C>("ClientLogic." + Name<C>()).template Base<AnySize>();
    }
    /// The records of a list stay in their slots, so scripts get them themselves.
    template<class List, class T>
    void AddList() {
        base::ClassRegistry::Register<List>("ClientLogic." + Name<List>());
        state_.GetClass<List>()
            .Indexer([](List& list, int32_t index) { return Part(list[index]); })
            .Function("GetSize", [](const List& list) { return list.GetSize(); });
        Open<T>();
    }

    script::State& state_;
    std::unordered_set<std::type_index> opened_;
};

void RegisterPositions(Records& records, script::State& state) {
    records.Open<POS>()
        .Constructor([] { return POS(); }, [](float x, float z) { return POS(x, z); })
        .Function("Init", Over<void(float, float, float)>(&POS::Init), Over<void(float, float)>(&POS::Init))
        .Function("GetDist_Sqrt", Over<float(const POS&) const>(&POS::GetDist_Sqrt),
                  Over<float(float, float) const>(&POS::GetDist_Sqrt))
        .Function("IsValid", &POS::IsValid)
        .Function("GetDist_Sqr", &POS::GetDist_Sqr)
        .Function("GetRadian", &POS::GetRadian)
        .Function("DistIsNear", &POS::DistIsNear)
        .Function("DistIsFar", &POS::DistIsFar);
    records.Open<SCENE_POS>();
    records.Open<SCENE_KEY>();
    OpenClass<MovingInfo>(state, "MovingInfo")
        .Variable("StartTick", &MovingInfo::StartTick)
        .Variable("SrcPos", &MovingInfo::SrcPos)
        .Variable("DestPos", &MovingInfo::DestPos)
        .Function("IsValid", &MovingInfo::IsValid)
        .Function("CleanUp", &MovingInfo::CleanUp);
}

void RegisterInitData(Records& records, script::State& state) {
    records.Add<decltype(MonsterInitData::DependType)>();
    OpenClass<SingleLogicData>(state, "SingleLogicData")
        .Function("CleanUp", &SingleLogicData::CleanUp)
        .Function("CopyFrom", &SingleLogicData::CopyFrom);
    OpenClass<MonsterInitData, SingleLogicData>(state, "MonsterInitData")
        .New()
        .Variable("Data", &MonsterInitData::Data)
        .Variable("InstanceConfig", &MonsterInitData::InstanceConfig)
        .Variable("TemplateConfig", &MonsterInitData::TemplateConfig)
        .Variable("ScriptFile", &MonsterInitData::ScriptFile)
        .Variable("DependType", &MonsterInitData::DependType)
        .Variable("LifeTime", &MonsterInitData::LifeTime)
        .Variable("MasterID", &MonsterInitData::MasterID)
        .Variable("TopMasterID", &MonsterInitData::TopMasterID)
        .Variable("SummorID", &MonsterInitData::SummorID);
    OpenClass<SpecialObjInitData, SingleLogicData>(state, "SpecialObjInitData")
        .New()
        .Variable("Data", &SpecialObjInitData::Data)
        .Variable("TemplateConfig", &SpecialObjInitData::TemplateConfig)
        .Variable("Name", &SpecialObjInitData::Name)
        .Variable("InstanceID", &SpecialObjInitData::InstanceID)
        .Variable("MasterID", &SpecialObjInitData::MasterID)
        .Variable("TopMasterID", &SpecialObjInitData::TopMasterID)
        .Variable("SourceType", &SpecialObjInitData::SourceType)
        .Variable("SourceKey", &SpecialObjInitData::SourceKey)
        .Variable("SourceID", &SpecialObjInitData::SourceID)
        .Variable("Pos", &SpecialObjInitData::Pos)
        .Variable("Dir", &SpecialObjInitData::Dir)
        .Variable("CampID", &SpecialObjInitData::CampID)
        .Variable("CreateGroupID", &SpecialObjInitData::CreateGroupID)
        .Variable("DependType", &SpecialObjInitData::DependType)
        .Variable("LifeTime", &SpecialObjInitData::LifeTime);
}

} // namespace

void RegisterRecordScripts(script::State& state) {
    Records records(state);
    RegisterPositions(records, state);
    records.Open<PDNewPlayer>();
    records.Open<PDNewMonster>();
    records.Open<PDNewSpecialObj>();
    records.Open<PDNewDisplayBox>();
    records.Open<PDMonsterModelInfo>();
    records.Open<PDPlayerDetail>();
    records.Open<PDChat>();
    records.Open<PDChatNotify>();
    records.Open<DPlayerSetting>();
    records.Open<ClientEffectParam>();
    records.Open<EquipModel>()
        .Function("IsValid", &EquipModel::IsValid)
        .Function("GetItemID", &EquipModel::GetItemID)
        .Function("GetEvovle", &EquipModel::GetEvovle);
    records.Open<EFFECT_ID_LIST>()
        .Function("Add", &EFFECT_ID_LIST::Add)
        .Function("Remove", &EFFECT_ID_LIST::Remove)
        .Function("Find", &EFFECT_ID_LIST::Find)
        .Function("Get", &EFFECT_ID_LIST::Get)
        .Function("GetSize", &EFFECT_ID_LIST::GetSize);
    records.Add<decltype(CharModelList::Chars)>();
    records.Open<CharModelList>()
        .Variable("Chars", &CharModelList::Chars)
        .Variable("ValidNum", &CharModelList::ValidNum)
        .Function("IsValid", &CharModelList::IsValid)
        .Function("Add", &CharModelList::Add)
        .Function("Remove", &CharModelList::Remove)
        .Function("GetCharIndex", &CharModelList::GetCharIndex)
        .Function("GetCharByIndex", &CharModelList::GetCharByIndex)
        .Function("GetCharByRole", &CharModelList::GetCharByRole)
        .Function("HasGuid", &CharModelList::HasGuid);
    OpenClass<VehicleData>(state, "VehicleData")
        .Variable("UseObjID", &VehicleData::UseObjID)
        .Function("IsValid", &VehicleData::IsValid)
        .Function("CleanUp", &VehicleData::CleanUp);
    OpenClass<PropertyLogicBox>(state, "PropertyLogicBox")
        .New()
        .Function("GetPropValue", &PropertyLogicBox::GetPropValue)
        .Function("SetPropValue", &PropertyLogicBox::SetPropValue)
        .Function("CopyFrom", &PropertyLogicBox::CopyFrom);
    RegisterInitData(records, state);
}

} // namespace ClientLogic
