#include "Activity/ActivityManager.h"
#include "Metadatas/Table.h"
#include "shared/activities/QueueTables.h"

// The exchange of collected items for heroes (铜雀台). ActivityAssassinsPanel is its dialog.

namespace {

class ActExchangeHeroQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addExchanges<ActivityExchangeModel, ExchangeHeroExchangeConfig>(); }
    bool showTimer() const override { return true; }
    // If an exchange is left but items are missing, the button on the home screen isn't hidden.
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
};
const QueueActivity<ActExchangeHeroQueueModel> exchangeHero("ExchangeHero");

}  // namespace

REGISTER_TABLE(ExchangeHeroExchangeConfig);
