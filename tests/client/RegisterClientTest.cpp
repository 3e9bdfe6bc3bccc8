/*
 * Sends registered classes through the two formats that hold them and checks that nothing changes
 * on the way. Both tests walk the class registry, so classes need not be named here. Fill follows
 * the type descriptions down from member to member and puts a value into what is stored. Records
 * are compared by their bytes after writing, reading and writing again, components by their
 * written members after a template was read back and instantiated.
 */
#include "client/Register.h"

#include "base/ObjectGraph.h"
#include "base/Statics.h"
#include "engine/core/Instantiate.h"
#include "support/engine/TemplateTrip.h"

using base::ClassInfo;
using base::ObjectRef;
using base::TypeInfo;
using base::TypeKind;
using base::Variant;

namespace {

/// What data files and templates may hold, with something in every member.
class RegisterClientTest : public testing::Test {
protected:
    RegisterClientTest() { RegisterClient(); }
    ~RegisterClientTest() override { base::Statics::Reset(); }

    /// Only templates hold these, and more kinds of values.
    static bool IsPartOfAComponent(const ClassInfo& type) {
        return type.FullName().starts_with("KemoComponents.") || type.ShortName() == "UIRecoverData";
    }
    /// Registered as soon as scripts run. Only messages hold them.
    static bool IsRecordOfTheLogic(const ClassInfo& type) {
        // Holds for classes directly in that namespace: with the short name A, ClientLogic.A
        // matches and ClientLogic.B.A does not.
        return type.FullName() == "ClientLogic." + type.ShortName();
    }
    static ObjectRef Filled(const ClassInfo& type, int depth = 0) {
        const std::shared_ptr<void> object = type.Create();
        Fill(object.get(), type.Fields(), depth);
        // The reference gets the shared pointer as well as the bare address, so the object
        // outlives this method.
        return {object.get(), &type, {}, object};
    }
    static void Fill(void* object, const std::vector<base::FieldInfo>& fields, int depth) {
        for (const base::FieldInfo& field : fields)
            if (field.stored) Fill(field.In(object), *field.type, depth);
    }

    static std::string Members(const engine::Node& node) {
        const engine::Node* const root = &node;
        // Only the components are compared, so the differing places of the two nodes in the tree
        // play no part.
        return engine::WriteTrees({&root, 1})[0]["components"].dump();
    }

private:
    static Variant Something(const TypeInfo& type) {
        using Kind = Variant::Kind;
        // Asked before the kinds of values, since 7 need not be an entry of the enumeration. The
        // other values differ from zero and empty, so that a lost member shows.
        if (type.enumeration) return type.enumeration->Entries().back().value;
        if (type.value == Kind::Text) return "text";
        if (type.value == Kind::Vector) return base::Vec3(1, 2, 3);
        return type.value == Kind::Bool ? Variant(true) : Variant(7);
    }
    static void Fill(void* member, const TypeInfo& type, int depth) {
        // A class that holds itself is filled at depths 0 to 3. At depth 3 the member stays as
        // Create left it, which ends the recursion. Structs, lists, maps and choices use up a
        // level too.
        constexpr int Deepest = 3; // some hold others of their own class
        switch (type.kind) {
        case TypeKind::Value:
            return type.set(member, Something(type));
        case TypeKind::Struct:
            return Fill(member, type.fields(), depth + 1);
        case TypeKind::Object: {
            const ClassInfo* held = type.objectClass();
            if (held && held->IsStorable() && depth < Deepest) type.set(member, Filled(*held, depth + 1));
            return;
        }
        case TypeKind::List:
            // Without access to single elements the list can only be set as a whole, here to one
            // value.
            if (!type.at) return type.set(member, base::VariantList{true});
            type.resize(member, 1);
            return Fill(type.at(member, 0), type.element(), depth + 1);
        case TypeKind::Map:
            // The entry is made first, under a key that is a plain value, and then filled in
            // place.
            return Fill(type.insert(member, Something(type.key())), type.element(), depth + 1);
        case TypeKind::Choice:
            // Only the first alternative of a choice is tried.
            return Fill(type.choose(member, 0), type.choices[0](), depth + 1);
        default:
            return;
        }
    }
};

} // namespace

TEST_F(RegisterClientTest, DataFilesGiveBackEveryMemberOfEveryClass) {
    int count = 0;
    for (const ClassInfo* type : base::ClassRegistry::All()) {
        if (!type->IsStorable() || IsPartOfAComponent(*type) || IsRecordOfTheLogic(*type)) continue;
        SCOPED_TRACE(type->FullName());
        ++count;
        const std::string bytes = base::WriteObjectGraph(Filled(*type));
        EXPECT_EQ(base::WriteObjectGraph(base::ReadObjectGraph(bytes)), bytes);
    }
    // Guards against a registry that is empty or a filter that skips too much, with which the loop
    // would pass without checking anything.
    EXPECT_GT(count, 400);
}

TEST_F(RegisterClientTest, TemplatesGiveBackEveryMemberOfEveryComponent) {
    engine::Node* shelf = engine::Node::Create("shelf");
    shelf->SetActive(false); // some would start the game
    int count = 0;
    for (const ClassInfo* type : base::ClassRegistry::All()) {
        if (!type->IsA(base::ClassOf<engine::Component>()) || type->IsAbstract()) continue;
        SCOPED_TRACE(type->FullName());
        ++count;
        engine::Node* original = engine::Node::CreateTemplate("original");
        engine::Component& component = *original->Add(*type);
        // Filled before it is written, so the text that ReadBack works from already holds the
        // values.
        Fill(ObjectRef(&component).Get(), type->Fields(), 0);
        engine::Node* copy = engine::Instantiate(engine::ReadBack(*original), shelf);
        EXPECT_EQ(Members(*copy), Members(*original));
        // Destroyed at once, so the components of one class are gone before the next is tried.
        engine::DestroyNow(copy);
    }
    EXPECT_GT(count, 200);
}
