#pragma once

#include <cstdint>

// What the lord has recharged today, in yuan: role.today<RechargedToday>(). All of it is the role's total_recharge_num.
struct RechargedToday {
    int64_t yuan = 0;
    FIELDS(yuan);
};
