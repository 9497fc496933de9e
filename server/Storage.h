/// Where accounts, their clubs and the last replies stand in the database. Keys are kept as hashes only.
#pragma once

#include "server/Database.h"
#include "server/Request.h"

/// The hash of a key. One fast round is enough, since keys are long and random.
std::string Hashed(std::string_view text);
/// A key is long and random, so that nobody guesses it.
std::string NewKey();

/// Replaces a damaged file by a new one with all accounts that can still be read from the file or its copy. Throws when
/// the disk has no room for that.
struct Repair {
    std::string damaged;        // the name under which the old file is kept; "" when it was sound, or gone
    int saved = 0;              // clubs
    bool lacksChanges = false;  // the clubs are there, but perhaps not what was done last
};
Repair RepairStorage(const std::filesystem::path& file);
/// Keeps a copy of the file beside it. If a club is damaged, the last copy stays, since the next repair needs it.
void CopyStorage(Database& database, const std::filesystem::path& file);

/// Makes the tables of a new file.
void PrepareStorage(Database& database);

/// Decides how that week's cup of nations ends, alike for all clubs. The result is drawn when the first club asks for
/// it, so that nobody can know the winners before.
uint64_t CupSeed(Database& database, int week);

/// Finds the account of a running session; 0 for an unknown key.
int64_t FindSession(Database& database, std::string_view key);
/// Whether another user's club has the name.
bool IsNickOfOther(Database& database, int64_t account, std::string_view nick);
/// The same, made-up clubs included: nobody may take such a name.
bool IsNickTaken(Database& database, int64_t account, std::string_view nick);

/// None when the club's text is damaged. Its requests are refused then, and the text stays as it is.
std::optional<Club> LoadClub(Database& database, int64_t account);
void SaveClub(Database& database, int64_t account, const Club& club);
