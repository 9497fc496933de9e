/// What waits for a club in its gift box and its mail. Subjects are those of server/data/letters.json.
#pragma once

#include "server/Request.h"

void SendPresent(Club& club, std::string_view subject, const Gift& gift);
/// Sends what was earned but not taken in time, each kind in one parcel.
void SendLeftovers(Club& club, std::string_view subject, std::span<const Gift> gifts);
void SendLetter(Club& club, std::string_view subject);
