#include "Activity/ActivityManager.h"
#include "Gifts/QueueTables.h"
#include "Metadatas/Table.h"

// Heroes for what was collected; the exchanges have a dialog of their own.

namespace {

class ActExchangeHeroQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addExchanges<ActivityExchangeModel, ExchangeHeroExchangeConfig>(); }
    bool showTimer() const override { return true; }
    // While an exchange is left but something for it is missing, the button stays as it is.
    std::optional<bool> getAllObjectState() const override { return getStateOrMore(); }
};
const QueueActivity<ActExchangeHeroQueueModel> exchangeHero("ExchangeHero");

}  // namespace

REGISTER_TABLE(ExchangeHeroExchangeConfig);
