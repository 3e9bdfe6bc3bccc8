#include "engine/assets/TreeFile.h"
#include "engine/core/Instantiate.h"
#include "support/engine/EngineTest.h"

using namespace engine;

TEST_F(EngineTest, EveryComponentTravelsInATemplate) {
    Node::Create("the first node registers the classes");
    int count = 0;
    for (const base::ClassInfo* type : base::ClassRegistry::All()) {
        if (!type->IsA(base::ClassOf<Component>()) || type->IsAbstract() || !type->FullName().starts_with("engine."))
            continue;
        SCOPED_TRACE(type->FullName());
        ++count;
        const Node* original = Node::CreateTemplate("original");
        const_cast<Node*>(original)->Add(*type);
        const Json json = WriteTrees({&original, 1});
        TreeReader reader([](const std::string&, const base::ClassInfo*) { return nullptr; });
        reader.Add(json[0]);
        const Node* read = reader.Finish()[0];
        EXPECT_EQ(WriteTrees({&read, 1}).dump(), json.dump());
        Node* copy = Instantiate(*read);
        Frame::Step(0.02f);
        EXPECT_TRUE(copy->Get(type->FullName()));
        DestroyNow(copy);
    }
    EXPECT_GT(count, 20);
}
