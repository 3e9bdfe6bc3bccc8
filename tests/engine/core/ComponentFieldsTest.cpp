/*
 * Sends each concrete engine component type through a template, a read back and an instantiation,
 * then runs one frame and checks that the copy still has the component.
 */
#include "engine/core/Instantiate.h"
#include "support/engine/EngineTest.h"
#include "support/engine/TemplateTrip.h"

using namespace engine;

TEST_F(EngineTest, EveryComponentTravelsInATemplate) {
    Node::Create("the first node registers the classes");
    int count = 0;
    for (const base::ClassInfo* type : base::ClassRegistry::All()) {
        if (!type->IsA(base::ClassOf<Component>()) || type->IsAbstract() || !type->FullName().starts_with("engine."))
            continue;
        SCOPED_TRACE(type->FullName());
        ++count;
        Node* original = Node::CreateTemplate("original");
        original->Add(*type);
        Node* copy = Instantiate(ReadBack(*original));
        Frame::Step(0.02f);
        EXPECT_TRUE(copy->Get(type->FullName()));
        DestroyNow(copy);
    }
    // Without a minimum the test would also pass if the loop had found nothing.
    EXPECT_GT(count, 20);
}
