#include "engine/core/kind.h"

#include "engine/core/object.h"

#define X(...) template const Kind* kindOf<__VA_ARGS__>();
COMMON_KINDS(X)
#undef X

void EventBody::raiseBound(const void* payload) const {
  for (size_t i = 0, n = bound.size(); i < n && i < bound.size(); ++i) {
    const Binding& b = bound[i];
    auto* target = static_cast<Component*>(b.target.thing());
    if (!target) continue;
    const void* arguments[4];
    size_t count = 0;
    for (auto& c : b.constants) arguments[count++] = c.get();
    arguments[count] = payload;
    b.op->call(*b.op, target, arguments);
  }
}
