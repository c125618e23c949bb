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
    // A destructor may make a singleton that is gone already; it is destroyed in its turn.
    while (!endings().empty()) {
        const auto destroy = std::move(endings().back());
        endings().pop_back();
        destroy();
    }
}
