/// What opens by itself when the user comes home: news, gifts and offers, one after the other.
#pragma once

/// Puts off the announcement, the special missions, the games of the night and the question for stars until tomorrow.
void KeepNewsForTomorrow();
