/*
 * Opens classes for positions, character looks, creation data and other records in a script state,
 * so that scripts can hold them and call their methods. RegisterRecordScripts is the way in: it
 * makes one Records over the state and passes both to the helpers, so everything ends up in the
 * same state. Types go through Records::Open, or through OpenClass with their variables listed by
 * hand. Looks get extra operations that renew their update flags before they are measured or
 * written.
 */
#include "api/logic/Records.h"
#include "logic/objects/ClientMonster.h"
#include "logic/objects/ClientPlayer.h"
#include "logic/objects/ClientSpecialObj.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "logic/protocol/social/ChatMessages.h"

// The records that world objects take and give, and the messages that events carry. Their field lists say what scripts
// find in them, and which further records and containers that brings along.

namespace ClientLogic {

namespace {

using script::Over;

// This overload and the one for lists share a name so that AddWireOperations can call either
// without knowing which kind of looks it holds.
void CreateUpdateFlags(EquipModel& model) { model.CreateUpdateFlag(); }
// Models are taken by reference, because flags set on copies would be missing from the list that
// is measured or written next.
void CreateUpdateFlags(EquipModelList& list) {
    for (EquipModel& model : list.Model.ToArray()) model.CreateUpdateFlag();
}
/// Like the containers, what a character wears can travel by itself. The flags are part of it, so that what was read is
/// equal to what was written.
template<class T>
void AddWireOperations(script::ClassModule<T> looks) {
    // A type used here needs GetPacketSize, Read, Write, == and an overload of CreateUpdateFlags
    // above; without one of them the template does not compile.
    looks
        .Function("GetPacketSize",
                  [](T& self) {
                      // Renewed here as well as in Write, so that a size asked for first rests on
                      // the same flags that Write will use. That holds only while the looks stay
                      // unchanged between the two calls.
                      CreateUpdateFlags(self);
                      return self.GetPacketSize();
                  })
        .Function("Read", [](T& self, PacketStream& stream) { self.Read(stream); })
        .Function("Write",
                  [](T& self, PacketStream& stream) {
                      // Scripts can change a model without thinking of its flags, so they are
                      // derived at the last moment. This alters the object, which is why self is
                      // not const.
                      CreateUpdateFlags(self);
                      self.Write(stream);
                  })
        .Function("__eq", [](const T& a, const T& b) { return a == b; });
}

// Over picks one member out of several with the same name, since a bare &POS::Init would be
// ambiguous. The arguments of the script then decide: Init takes two or three numbers,
// GetDist_Sqrt another POS or two numbers.
void RegisterPositions(Records& records, script::State& state) {
    records.Open<POS>([] { return POS(); }, [](float x, float z) { return POS(x, z); })
        .Function("Init", Over<void(float, float, float)>(&POS::Init), Over<void(float, float)>(&POS::Init))
        .Function("GetDist_Sqrt", Over<float(const POS&) const>(&POS::GetDist_Sqrt),
                  Over<float(float, float) const>(&POS::GetDist_Sqrt))
        .Function("GetDist_Sqr", &POS::GetDist_Sqr)
        .Function("GetRadian", &POS::GetRadian)
        .Function("DistIsNear", &POS::DistIsNear)
        .Function("DistIsFar", &POS::DistIsFar);
    // GetPos hands its result out through script::Part, as a piece of this place, and needs a
    // place it may change for that. GetDir is bound directly.
    records.Open<SCENE_POS>()
        .Function("SetPos", &SCENE_POS::SetPos)
        .Function("GetPos", [](SCENE_POS& place) { return script::Part(place.GetPos()); })
        .Function("SetDir", &SCENE_POS::SetDir)
        .Function("GetDir", &SCENE_POS::GetDir);
    records.Open<SCENE_KEY>();
    // No New() here, unlike the init data below: this binding lets scripts examine and clear a
    // MovingInfo but gives them no constructor for it.
    OpenClass<MovingInfo>(state, "MovingInfo")
        .Variable("StartTick", &MovingInfo::StartTick)
        .Variable("SrcPos", &MovingInfo::SrcPos)
        .Variable("DestPos", &MovingInfo::DestPos)
        .Function("IsValid", &MovingInfo::IsValid)
        .Function("CleanUp", &MovingInfo::CleanUp);
}

void RegisterInitData(Records& records, script::State& state) {
    // Named through decltype, so the container that is registered follows the field if its
    // declaration changes.
    records.Add<decltype(MonsterInitData::DependType)>();
    // Opened before the two classes that name it as their base; its CleanUp and CopyFrom are bound
    // once, here, and not repeated on them.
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
    // Ends with this function, so whatever scripts need later must be in the state by then.
    Records records(state);
    RegisterPositions(records, state);
    records.Open<PDNewPlayer>();
    records.Open<PDNewMonster>();
    records.Open<PDNewSpecialObj>();
    records.Open<PDNewDisplayBox>();
    records.Open<PDMonsterModelInfo>();
    records.Open<PDPlayerDetail>();
    records.Open<DPlayerCurrencyBox>()
        .Function("Compare", &DPlayerCurrencyBox::Compare)
        .Function("GetAmount", &DPlayerCurrencyBox::GetAmount);
    records.Open<PDChat>();
    records.Open<PDChatNotify>();
    records.Open<DPlayerSetting>();
    records.Open<ClientEffectParam>();
    // AddWireOperations takes the opened class by value and returns nothing, so the type is opened
    // again below to add the rest of its methods.
    AddWireOperations(records.Open<EquipModel>());
    // CreateUpdateFlag works without an argument or against another model. Whichever a script has
    // called, the bound GetPacketSize and Write call the one without an argument again.
    records.Open<EquipModel>()
        .Function("GetItemID", &EquipModel::GetItemID)
        .Function("GetEvovle", &EquipModel::GetEvovle)
        .Function("SetItemID", &EquipModel::SetItemID)
        .Function("SetEvolve", &EquipModel::SetEvolve)
        .Function("Init", &EquipModel::Init)
        .Function("CreateUpdateFlag", Over<void()>(&EquipModel::CreateUpdateFlag),
                  Over<void(const EquipModel&)>(&EquipModel::CreateUpdateFlag));
    AddWireOperations(records.Open<EquipModelList>());
    // GetStaticEquipModelList is called without a list and hands one out through ProcessWide, as
    // an object that does not belong to the calling script.
    records.Open<EquipModelList>().Function("Init", &EquipModelList::Init).Function("GetStaticEquipModelList", [] {
        return ProcessWide(EquipModelList::GetStaticEquipModelList());
    });
    records.Open<DItem>();
    records.Open<PDOtherPlayerInfoResult>();
    records.Open<EFFECT_ID_LIST>()
        .Function("Add", &EFFECT_ID_LIST::Add)
        .Function("Remove", &EFFECT_ID_LIST::Remove)
        .Function("Find", &EFFECT_ID_LIST::Find)
        .Function("Get", &EFFECT_ID_LIST::Get)
        .Function("GetSize", &EFFECT_ID_LIST::GetSize);
    // The container type of Chars is registered by way of the field, as for DependType, before the
    // class that exposes it.
    records.Add<decltype(CharModelList::Chars)>();
    records.Open<CharModelList>()
        .Variable("Chars", &CharModelList::Chars)
        .Variable("ValidNum", &CharModelList::ValidNum)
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
    // Scripts may build a box of their own with New() and fill it through CopyFrom or
    // SetPropValue.
    OpenClass<PropertyLogicBox>(state, "PropertyLogicBox")
        .New()
        .Function("GetPropValue", &PropertyLogicBox::GetPropValue)
        .Function("SetPropValue", &PropertyLogicBox::SetPropValue)
        .Function("CopyFrom", &PropertyLogicBox::CopyFrom);
    RegisterInitData(records, state);
}

} // namespace ClientLogic
