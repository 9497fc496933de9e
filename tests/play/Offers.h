/// What a shop that takes money would offer. The club server has no packs, so tests put these into its answer.
#pragma once

#include "game/api/HttpRequest.h"

namespace Offers {

inline const std::string
    small = R"("start":[0,0,0,1500,0,0,20000,0,2,0,0,1,5,6],"super":[0,0,0,200,0,0,30000,0,3,0,0,2,4,5])",
    great = R"("ultra":[0,0,0,400,0,0,60000,0,2,5,0,1,10,0,0,500,6],)"
            R"("legend":[0,0,0,900,0,0,90000,0,3,9,0,1,20,0,0,900,8])",
    useful = R"("ball":[1,0,0,900,0,0,150,180],"training":[2,0,0,20,0,0,30,0,0,100,150],)"
             R"("cure":[0,0,0,6,0,0,8,0,0,50,120])",
    // These depend on the club's place in its league.
    honours = R"("winner":[0,0,0,300,0,0,40000,0,0,3,0,0,5,0,0,400,250,"2031-01-01 00:00:00"],)"
              R"("runnerup":[0,0,0,200,0,0,30000,0,0,2,0,0,4,0,0,300,200,"2031-01-01 00:00:00"],)"
              R"("league":[1,0,0,100,0,0,20000,0,0,1,0,0,3,0,0,200,150,0,"2031-01-01 00:00:00"])";

inline void AddTo(const std::string& uri, Http::Reply& reply, const std::string& offers) {
    if (offers.empty() || !uri.ends_with("/Shop/eventInfo") || reply.outcome != Http::Outcome::Success) return;
    reply.text.insert(1, reply.text == "{}" ? offers : offers + ",");
}

}  // namespace Offers
