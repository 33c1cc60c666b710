#include "qorcoreui_adapter/host/handle.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

struct Base {
    using HandleType = Base;
    virtual ~Base() = default;
};
struct Listener {
    virtual ~Listener() = default;
};
/// Base is its second base class, so the address of a Proxy differs from that of its Base.
struct Proxy : Listener, Base {};

TEST(Handle, IsTheSameForBaseAndDerivedClass) {
    Proxy proxy;
    Base* base = &proxy;
    EXPECT_EQ(FromHandle<Base>(ToHandle(&proxy)), base);
    EXPECT_EQ(FromHandle<const Proxy>(ToHandle(base)), &proxy);
}

TEST(Handle, IsZeroForNull) {
    EXPECT_EQ(ToHandle<Proxy>(nullptr), 0);
    EXPECT_EQ(FromHandle<Proxy>(0), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
