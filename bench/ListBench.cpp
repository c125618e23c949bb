/*
 * Compares a list of 10000 rows with one of 100, once for opening it and once for scrolling. Both
 * sides run the same method of List on a list of their own, so a ratio near 1 means that the
 * length costs nothing.
 */
#include <memory>
#include <numeric>
#include <vector>

#include "Bench.h"
#include "UI/RankPageListLayer.h"
#include "platform/Label.h"

// A list creates views only for visible rows, so its length must not matter.

namespace {
struct Row : Label {
    void setModel(int number) { setString("武将 " + std::to_string(number)); }
};

class List {
public:
    explicit List(int rows) : m_numbers(static_cast<size_t>(rows)) {
        std::iota(m_numbers.begin(), m_numbers.end(), 1);
        open();
    }
    // Builds a new view each time, and assigning it to m_view gives up the previous one. The
    // callbacks keep `this`, so a List must not be moved or copied while its view is in use.
    void open() {
        m_view = create<ScrollView>(Size{400, 480});
        // Row indices start at 1, so index 1 reads m_numbers[0].
        auto& list = RankPageListLayer::addTo(
            *m_view, {.itemWidth = 400,
                      .itemHeight = 60,
                      .spaceY = 4,
                      .dataCounter = [this] { return static_cast<int>(m_numbers.size()); },
                      .viewCreator = rowViews<Row>([this](int index) { return m_numbers[size_t(index - 1)]; })});
        list.setDataList();
        list.update(1);  // A new list adds its first rows over several frames. This skips the pauses.
    }
    void scrollByOnePage() {
        // Changes direction at each call, so the 100 calls of a round go 50 times each way and
        // don't pile up at one end.
        m_isBack = !m_isBack;
        m_view->onWheel(m_isBack ? -8 : 8);
    }

private:
    std::vector<int> m_numbers;
    std::shared_ptr<ScrollView> m_view;
    bool m_isBack = false;
};

Comparison compare(std::string name, void (List::*work)()) {
    constexpr int kTimes = 100;  // repetitions in one measurement
    const auto repeat = [work](int rows) {
        // The list is created here, before the measurement.
        return [work, list = std::make_shared<List>(rows)] {
            for (int i = 0; i < kTimes; ++i) (list.get()->*work)();
        };
    };
    return {.name = std::move(name), .limit = 1.2, .ours = repeat(10000), .bare = repeat(100)};
}
}  // namespace

BENCH(openingAList) { return compare("opening a list of 10000 rows, against 100", &List::open); }
BENCH(scrollingAList) { return compare("scrolling it by one page", &List::scrollByOnePage); }
