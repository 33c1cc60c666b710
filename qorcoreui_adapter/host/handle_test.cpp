#include "qorcoreui_adapter/host/handle.h"

namespace KIVO::QOR {
namespace {

struct Root {
    using HandleType = Root;
    virtual ~Root() = default;
};
struct Listener {
    virtual ~Listener() = default;
};
/// Root is its second base class, so the address of a Proxy differs from that of its Root.
struct Proxy : Listener, Root {};

TEST(Handle, IsTheSameForBaseAndDerivedClass) {
    Proxy proxy;
    Root* root = &proxy;
    EXPECT_EQ(FromHandle<Root>(ToHandle(&proxy)), root);
    EXPECT_EQ(FromHandle<const Proxy>(ToHandle(root)), &proxy);
}

TEST(Handle, IsZeroForNull) {
    EXPECT_EQ(ToHandle<Proxy>(nullptr), 0);
    EXPECT_EQ(FromHandle<Proxy>(0), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
