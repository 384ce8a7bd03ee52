#include <gtest/gtest.h>

#include "engine/core/Node.h"
#include "foundation/TransformExtensions.h"

TEST(TransformExtensions, ReachTheDirectChildren) {
    Ref<Node> top = Node::Create("top"), child = Node::Create("child", top),
              deep = Node::Create("deep", child);
    top->SetPosition({3, 4, 0});
    EXPECT_TRUE(VectorExtensions::IsInRange(top->Position(), {}, 5));
    TransformExtensions::ResetToOrigin(top);
    EXPECT_EQ(deep->Position(), Vector3());
    TransformExtensions::SetChildrenActive(top, false);
    EXPECT_TRUE(!child->IsActiveSelf() && deep->IsActiveSelf());
    TransformExtensions::DestroyChildren(top);
    EXPECT_FALSE(child || deep);
}
