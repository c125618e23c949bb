#include "Base/Singleton.h"

#include <utility>
#include <vector>

namespace {
std::vector<std::function<void()>>& endings() {
    static std::vector<std::function<void()>> list;
    return list;
}
}  // namespace

void Run::atEnd(std::function<void()> destroy) { endings().push_back(std::move(destroy)); }

void Run::end() {
    // A destructor can create a singleton again that has already been destroyed. The loop then destroys this one, too.
    while (!endings().empty()) {
        const auto destroy = std::move(endings().back());
        endings().pop_back();
        destroy();
    }
}
