#include "script/binding/Core.h"

// Objects of C++ in scripts: their userdata, their members, their described fields.

namespace script {

namespace {

/// The object's destructor may let go of script values, so it has to know the thread that the collector runs on.
int FreeObject(Stack& stack, Bound&) {
    // The box stays readable: the finalizer of another value may bring it back.
    base::ObjectRef& object = static_cast<ObjectBox*>(lua_touserdata(stack.lua, 1))->object;
    const base::ObjectRef held = std::exchange(object, {nullptr, object.Type(), {}, nullptr});
    return 0;
}

int PrintObject(Stack& stack, Bound& bound) {
    lua_settop(stack.lua, 1);
    const auto& own = static_cast<ClassRecord&>(bound);
    for (const ClassRecord* record = &own; record && stack.ToObject(1); record = record->parent)
        if (record->print) return record->print->Run(stack);
    const base::ObjectRef& object = stack.ToObject(1);
    stack.PushText(object ? base::Variant(object).Print() : own.info->FullName());
    return 1;
}

/// An object that the reference only points at plainly is good for this call alone: scripts get one of their own.
base::ObjectRef CopyOf(const base::ObjectRef& object) {
    const base::ClassInfo& type = *object.Type();
    if (type.IsAbstract() || !type.IsDescribed())
        throw base::InvalidOperation("a " + type.ShortName() + " has to be lent or shared to reach a script");
    const std::shared_ptr<void> copy = type.Create();
    for (const base::FieldInfo& field : type.Fields())
        if (field.type->copy) field.type->copy(field.In(copy.get()), field.In(object.Get()));
    return {copy.get(), &type, {}, copy};
}

/// Pushes what a class keeps under the key at index 2, itself or a base class. False, with nothing pushed, without one.
bool PushFromClass(Stack& stack, const ClassRecord* record, int ClassRecord::*table) {
    for (; record; record = record->parent) {
        lua_rawgeti(stack.lua, LUA_REGISTRYINDEX, record->*table);
        lua_pushvalue(stack.lua, 2);
        lua_rawget(stack.lua, -2);
        if (!stack.IsNil(-1)) {
            lua_remove(stack.lua, -2);
            return true;
        }
        stack.Pop(2);
    }
    return false;
}

const Member* FindMember(Stack& stack, ClassRecord& record) {
    if (PushFromClass(stack, &record, &ClassRecord::properties)) {
        const auto* member = static_cast<const Member*>(lua_touserdata(stack.lua, -1));
        stack.Pop();
        return member;
    }
    const base::ClassInfo* holder = record.info;
    const base::FieldInfo* field = nullptr;
    while (holder && !(field = holder->FindField(stack.ToText(2)))) holder = holder->Base();
    if (!field) return nullptr;
    Member& member = stack.core.members.emplace_back(Member{nullptr, nullptr, field, holder});
    lua_rawgeti(stack.lua, LUA_REGISTRYINDEX, record.properties);
    lua_pushvalue(stack.lua, 2);
    lua_pushlightuserdata(stack.lua, &member);
    lua_rawset(stack.lua, -3);
    stack.Pop();
    return &member;
}

void* PlaceOf(const Member& member, const base::ObjectRef& object) {
    return member.field->In(object.Type()->CastTo(member.holder, object.Get()));
}

[[noreturn]] void ThrowNoMember(const Stack& stack, const ClassRecord& record) {
    throw base::ArgumentError("a " + record.info->ShortName() + " has no member '" + std::string(stack.ToText(2)) +
                              "'");
}

/// Calls `use<T>()` where the type is one of the small structures that Variant does not hold.
template<class... T, class F>
bool UseOneOf(const base::TypeInfo& type, F&& use) {
    return ((&type == &base::TypeOf<T>() && (use.template operator()<T>(), true)) || ...);
}
template<class F>
bool UseAsParts(const base::TypeInfo& type, F&& use) {
    return UseOneOf<base::Vec2, base::Vec4, base::Quat, base::Color, base::Rect>(type, use);
}

/// An object of a registered class that is held by value.
bool IsRecord(const base::TypeInfo& type) {
    return (type.kind == base::TypeKind::Struct || type.kind == base::TypeKind::Opaque) && type.objectClass &&
           type.objectClass();
}

/// Pushes a described member. Records inside the object stay part of it; in lists, whose places move, they are copied.
void PushPlace(Stack& stack, const base::TypeInfo& type, const void* place, const base::ObjectRef* whole) {
    if (IsRecord(type)) {
        const base::ObjectRef part(const_cast<void*>(place), type.objectClass(), whole ? whole->Life() : base::Life(),
                                   whole ? whole->Owner() : nullptr);
        return stack.PushObject(part);
    }
    if (UseAsParts(type, [&]<class T>() { Value<T>::Push(stack, *static_cast<const T*>(place)); })) return;
    if (type.get) return stack.PushVariant(type.get(place));
    if (type.kind == base::TypeKind::List) {
        if (type.share && !type.share(place)) return stack.PushNil();
        const std::size_t count = type.count(place);
        stack.NewTable(count);
        for (std::size_t i = 0; i < count; ++i) {
            PushPlace(stack, type.element(), type.at(const_cast<void*>(place), i), nullptr);
            stack.SetElement(static_cast<int>(i) + 1);
        }
    } else if (type.kind == base::TypeKind::Map) {
        stack.NewTable();
        type.each(place, [&](const base::Variant& key, const void* value) {
            stack.PushVariant(key);
            PushPlace(stack, type.element(), value, nullptr);
            stack.SetEntry();
        });
    } else {
        throw base::InvalidCast("this member is not accessible to scripts");
    }
}

/// Sets a described member from the value at an index.
void ReadPlace(Stack& stack, const base::TypeInfo& type, void* place, int index) {
    const auto readAs = [&]<class T>() {
        stack.Require(index, Value<T>::parameter, "member");
        *static_cast<T*>(place) = Value<T>::Read(stack, index);
    };
    if (UseAsParts(type, readAs)) return;
    if (type.kind == base::TypeKind::List && type.at) {
        stack.Require(index, {Kind::Table}, "member");
        type.reset(place);
        if (stack.IsNil(index)) return;
        const int count = stack.Length(index);
        type.resize(place, static_cast<std::size_t>(count));
        for (int i = 0; i < count; ++i) {
            stack.GetElement(index, i + 1);
            ReadPlace(stack, type.element(), type.at(place, static_cast<std::size_t>(i)), stack.Top());
            stack.Pop();
        }
    } else if (type.set) {
        type.set(place, stack.ToVariant(index));
    } else if (IsRecord(type) && type.copy) {
        stack.Require(index, {Kind::Object, false, type.objectClass}, "member");
        const base::ObjectRef& object = stack.ToPresentObject(index);
        type.copy(place, object.Type()->CastTo(type.objectClass(), object.Get()));
    } else {
        throw base::InvalidCast("this member can't be set by scripts");
    }
}

/// Calls an operation that the class registry knows under the name in the second upvalue.
int CallRegistered(Stack& stack, Bound&) {
    const std::string name(stack.ToText(lua_upvalueindex(2)));
    stack.Require(1, {Kind::Object}, name.c_str());
    const base::ObjectRef object = stack.ToPresentObject(1);
    base::VariantList arguments;
    for (int index = 2; index <= stack.Top(); ++index) arguments.push_back(stack.ToVariant(index));
    const auto result = object.Type()->Invoke(object.Get(), name, arguments);
    stack.PushVariant(result.value_or(base::Variant()));
    return 1;
}

/// Keys that are no names go to the indexer, with the object and any value as they stand on the stack.
int UseIndexer(Stack& stack, const ClassRecord& own, const Operation* Member::*use) {
    for (const ClassRecord* record = &own; record; record = record->parent)
        if (const Operation* operation = record->item.*use) return operation->Run(stack);
    throw base::ArgumentError("a " + own.info->ShortName() + " can't be " + (use == &Member::get ? "read" : "written") +
                              " by index");
}

int ReadMember(Stack& stack, Bound& bound) {
    auto& record = static_cast<ClassRecord&>(bound);
    if (lua_type(stack.lua, 2) != LUA_TSTRING) return UseIndexer(stack, record, &Member::get);
    if (PushFromClass(stack, &record, &ClassRecord::functions)) return 1;
    if (const Member* member = FindMember(stack, record)) {
        if (member->get) {
            lua_settop(stack.lua, 1);
            return member->get->Run(stack);
        }
        const base::ObjectRef object = stack.ToPresentObject(1);
        PushPlace(stack, *member->field->type, PlaceOf(*member, object), &object);
        return 1;
    }
    if (!record.info->HasOperation(stack.ToText(2))) ThrowNoMember(stack, record);
    lua_pushlightuserdata(stack.lua, &bound);
    lua_pushvalue(stack.lua, 2);
    lua_pushcclosure(stack.lua, Guarded<CallRegistered>, 2);
    return 1;
}

int WriteMember(Stack& stack, Bound& bound) {
    auto& record = static_cast<ClassRecord&>(bound);
    if (lua_type(stack.lua, 2) != LUA_TSTRING) return UseIndexer(stack, record, &Member::set);
    const Member* member = FindMember(stack, record);
    if (!member) ThrowNoMember(stack, record);
    if (member->field) {
        const base::ObjectRef object = stack.ToPresentObject(1);
        ReadPlace(stack, *member->field->type, PlaceOf(*member, object), 3);
        return 0;
    }
    if (!member->set) throw base::InvalidOperation("'" + std::string(stack.ToText(2)) + "' is read-only");
    lua_remove(stack.lua, 2);
    return member->set->Run(stack);
}

} // namespace

int NewTableReference(lua_State* lua, const char* mode) {
    lua_newtable(lua);
    if (mode) {
        lua_createtable(lua, 0, 1);
        lua_pushstring(lua, mode);
        lua_setfield(lua, -2, "__mode");
        lua_setmetatable(lua, -2);
    }
    return luaL_ref(lua, LUA_REGISTRYINDEX);
}

ClassRecord& Core::Record(const base::ClassInfo* info) {
    auto& place = classes[info];
    if (place) return *place;
    place = std::make_unique<ClassRecord>();
    ClassRecord& record = *place; // the map may move the pointer, not the record
    record.core = this;
    record.info = info;
    if (info->Base()) record.parent = &Record(info->Base());
    record.functions = NewTableReference(running);
    record.properties = NewTableReference(running);
    record.objects = NewTableReference(running, "v");

    lua_newtable(running);
    PushBound(running, Guarded<ReadMember>, record);
    lua_setfield(running, -2, "__index");
    PushBound(running, Guarded<WriteMember>, record);
    lua_setfield(running, -2, "__newindex");
    PushBound(running, Guarded<PrintObject>, record);
    lua_setfield(running, -2, "__tostring");
    PushBound(running, Guarded<FreeObject>, record);
    lua_setfield(running, -2, "__gc");
    if (record.parent) { // values are compared by a function only where both have the same one
        lua_rawgeti(running, LUA_REGISTRYINDEX, record.parent->metatable);
        lua_getfield(running, -1, "__eq");
        lua_setfield(running, -3, "__eq");
        lua_pop(running, 1);
    }
    lua_pushstring(running, info->FullName().c_str());
    lua_setfield(running, -2, "__metatable"); // scripts must not reach __gc
    record.metatable = luaL_ref(running, LUA_REGISTRYINDEX);
    return record;
}

/// On the path of every call: the size of the box was seen to fit when the arguments were checked.
const base::ObjectRef& Stack::ToObject(int index) const {
    static constinit const ObjectBox none;
    const auto* box = static_cast<const ObjectBox*>(lua_touserdata(lua, index));
    return (box && box->mark == ObjectBox::theMark ? *box : none).object;
}

const base::ObjectRef& Stack::ToPresentObject(int index) const {
    const base::ObjectRef& object = ToObject(index);
    if (!object.Type()) throw base::NullReference("argument " + std::to_string(index) + " is nil");
    if (!object) throw base::NullReference("the " + object.Type()->ShortName() + " is gone");
    return object;
}

void Stack::PushObject(const base::ObjectRef& object) {
    void* const address = object.Get();
    if (!address) return PushNil();
    if (!object.Type()) throw base::InvalidOperation("an object of an unregistered class can't reach a script");
    if (const auto* table = object.As<LuaTable>()) return PushReference(*table);
    if (const auto* function = object.As<LuaFunction>()) return PushReference(*function);
    if (!object.Owner() && object.Life() == base::Life()) return PushObject(CopyOf(object));

    const ClassRecord& record = core.Record(object.Type());
    lua_rawgeti(lua, LUA_REGISTRYINDEX, record.objects);
    lua_pushlightuserdata(lua, address);
    lua_rawget(lua, -2);
    auto* present = BoxAt<ObjectBox>(lua, -1);
    // A loan is a value of its own: its end must not be that of another hold on the object.
    if (present && present->object &&
        (present->object.Owner() || object.Owner() || present->object.Life() == object.Life())) {
        if (!present->object.Owner()) present->object = object;
    } else {
        // none yet, or an earlier object had this address
        Pop();
        new (lua_newuserdata(lua, sizeof(ObjectBox))) ObjectBox{ObjectBox::theMark, object};
        lua_rawgeti(lua, LUA_REGISTRYINDEX, record.metatable);
        lua_setmetatable(lua, -2);
        lua_pushlightuserdata(lua, address);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, -4);
    }
    lua_remove(lua, -2);
}

void Stack::PushPart(const base::ObjectRef& part) {
    const base::ObjectRef& whole = ToPresentObject(1);
    if (!part) return PushNil();
    PushObject({part.Get(), part.Type(), whole.Life(), whole.Owner()});
}

} // namespace script
