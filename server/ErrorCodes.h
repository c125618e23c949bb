#pragma once

// Error codes that belong to no single feature. The comments are the texts that the client shows. The codes of a
// feature are in its own file, or in its header if other files need them. Each code is defined only once.

inline constexpr int kServerFault = 10000;      // 服务器出错，请重试 (a rule threw an exception)
inline constexpr int kSignInFirst = 10001;      // 登录已失效，请重新登录
inline constexpr int kFeatureClosed = 10216;    // 功能尚未开启
inline constexpr int kPackTaken = 10218;        // 礼包已领取
inline constexpr int kNoReport = 10301;         // 战报已经过期
inline constexpr int kUsedUpToday = 10502;      // 今日次数已用完
inline constexpr int kItemLack = 10601;         // 物品不足
inline constexpr int kPowerLack = 10703;        // 军令不足
inline constexpr int kNoTries = 10711;          // 挑战次数不足
inline constexpr int kNotEarned = 10712;        // 尚未达到领取条件 (for rewards)
inline constexpr int kStageClosed = 10713;      // 关卡尚未开启
inline constexpr int kNoSuchLord = 10901;       // 查无此人
inline constexpr int kCannotJoin = 11202;       // 对方无法加入您的队伍
inline constexpr int kConditionNotMet = 11501;  // 尚未达到条件 (for everything but rewards)
inline constexpr int kNoRefreshes = 11522;      // 今日刷新次数已用完
inline constexpr int kTakenByOther = 12255;     // 已被他人抢先占据
