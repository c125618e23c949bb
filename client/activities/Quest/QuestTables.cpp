/*
 * Binds the columns of the mission and crusade tables to the fields of their rows, sharing one
 * helper for the common columns.
 */
#include "Quest/QuestTables.h"

#include "Metadatas/Table.h"

REGISTER_TABLE(MissionConfig);
REGISTER_TABLE(CrusadeConfig);

// The description column is a parameter because crusades keep it in "introduction" and use "desc"
// for their story.
template <class Row>
static Columns<Row>& bindDispatch(Columns<Row>& c, const char* description) {
    c("id", &Row::id)("quality", &Row::quality)("title", &Row::title)(description, &Row::desc);
    return c("reward", &Row::reward)("weight1", &Row::weight1)("weight2", &Row::weight2);
}

void MissionConfig::bind(Columns<MissionConfig>& c) { bindDispatch(c, "desc")("minute", &MissionConfig::minute); }
void CrusadeConfig::bind(Columns<CrusadeConfig>& c) {
    using Row = CrusadeConfig;
    bindDispatch(c, "introduction")("level", &Row::level)("second", &Row::second)("desc", &Row::story);
    c("acceleratemoney", &Row::acceleratemoney)("heronum", &Row::heronum);
    c("attribute", &Row::attribute)("value", &Row::value);
}
