/// The tables and texts that come with the game. A table's rows are found by the text of their key; what is missing
/// reads as the caller's default. A text that a language lacks is "", never another language's.
#pragma once

#include "engine/json/Json.h"
#include "game/core/Format.h"
#include "game/core/LocalTime.h"

/// Numbers are keys too.
struct TableKey {
    TableKey(int key) : text(std::to_string(key)) {}
    TableKey(std::string key) : text(std::move(key)) {}
    TableKey(std::string_view key) : text(key) {}
    TableKey(const char* key) : text(key) {}
    /// Joins two keys, for tables whose rows have both: "3-12".
    TableKey(const TableKey& first, const TableKey& second) : text(first.text + '-' + second.text) {}

    std::string text;
};

namespace kuJsonTable {

// ---- Tables. Files are called "9_Table/Player" or "LanguageTable/Main_Lang".

/// A table that can't be read stays as it was.
void loadFromFile(std::string_view fileName, const std::string& tableName, std::string_view keyName);
void loadFromFileWithTwoKeys(std::string_view fileName, const std::string& tableName, std::string_view keyName1,
                             std::string_view keyName2);
void clear(std::string_view tableName);

int getTableSize(std::string_view tableName);
bool isKeyExist(std::string_view tableName, const TableKey& key);
/// Returns the whole row, for callers that copy it.
Json getRow(std::string_view tableName, const TableKey& key);
std::string getString(std::string_view tableName, const TableKey& key, std::string_view column,
                      std::string_view otherwise);
int getInt(std::string_view tableName, const TableKey& key, std::string_view column, int otherwise);
float getFloat(std::string_view tableName, const TableKey& key, std::string_view column, float otherwise);
double getDouble(std::string_view tableName, const TableKey& key, std::string_view column, double otherwise);
/// Returns all rows with that number in a column; throws when there is no such table.
std::vector<Json> findKeys(std::string_view tableName, std::string_view column, int value);

// ---- Languages, by the names of their files in assets/texts

/// Sets the language that the player has chosen, or else that of the device. To be called before the first text is
/// read.
void InitLocalCode();
void setLocalCode(const std::string& code);
void setLocalVoiceCode(const std::string& code);
const std::string& getLocalCode();
const std::string& getLocalVoiceCode();
/// Returns the language's name, in that language.
std::string getLocalCodeName();

// ---- Texts

std::string getLocalData(std::string_view tableName, const TableKey& key, std::string_view otherwise = {});
std::string LocalFormat(std::string_view tableName, const TableKey& key, std::span<const FormatValue> values);
template <class... Values>
std::string getLocalFormatData(std::string_view tableName, const TableKey& key, const Values&... values) {
    return LocalFormat(tableName, key, FormatValues(values...));
}

/// The name of a player or a club, as texts show it: its i has no dot in Turkish capitals.
std::string AsName(const std::string& name);

/// Writes "2d 4h": the two or three largest parts that are not 0.
std::string getLocalTimeFormat(double seconds, bool mustShowSecond, int timerLength);
/// Writes the time that is left until `end`; "" when `end` is no time.
std::string getLocalTimeFormat(const LocalTime& end, bool mustShowSecond, int timerLength);
/// Writes the time of day.
std::string AsTimeFormat(const LocalTime& time);
std::string getLocalRankFormat(int rank);

}  // namespace kuJsonTable
