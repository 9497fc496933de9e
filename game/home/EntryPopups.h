/// What opens by itself when the player comes home: news, gifts and offers, one after the other.
#pragma once

/// Today only the daily gift still comes by itself, and nobody asks him for stars.
void KeepNewsForTomorrow();
