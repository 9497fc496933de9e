/*
 * Loads tables from JSON files into memory and answers questions about their rows by table name
 * and key. Texts are one more kind of table, with a column for each language, so the chosen
 * language code serves as the column name. Loading must come before asking, but most getters
 * answer an absent table or row with a fallback; findKeys throws instead. InitLocalCode settles
 * the language and the signs used in figures, and the functions for texts, times and ranks build
 * on that choice.
 */
#include "game/core/kuJsonTable.h"

#include "engine/core/Log.h"
#include "engine/services/Calendar.h"
#include "engine/services/Desktop.h"
#include "engine/services/Files.h"
#include "engine/services/Preferences.h"
#include "engine/text/Letters.h"
#include "game/core/FigureSigns.h"

namespace {

// Together with equal_to<> this lets the maps be searched by a string_view without building a
// string each time.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
template <class Value>
using ByText = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;

struct Table {
    std::vector<Json> rows;  // in the order in which their keys first appeared
    // Maps a key to its index in rows. Indices stay valid while rows grows, which pointers
    // wouldn't.
    ByText<size_t> places;
};
ByText<Table> tables;

struct Language {
    std::string text, voice;
};

/// Reads the preferences when the first text is asked for.
Language& Chosen() {
    // Read just once. After that the setters must change this copy and the preferences together.
    static Language language{Preferences::Text("LOCAL_CODE", "EN"), Preferences::Text("VOICE_CODE", "EN")};
    return language;
}

/// The languages of devices, with or without a country, and the texts and the voice that suit them. All others get
/// English.
constexpr struct {
    // The first match wins, so zh-TW, zh-HK and zh-MO must stand before the bare zh, and English
    // must stay first because it is the fallback.
    std::string_view device, text, voice;
} languages[] = {
    {"en", "EN", "EN"},        {"ar", "AR", "EN"}, {"zh-TW", "CN_OLD", "CN"}, {"zh-HK", "CN_OLD", "CN"},
    {"zh-MO", "CN_OLD", "CN"}, {"zh", "CN", "CN"}, {"fr", "FR", "FR"},        {"de", "DE", "DE"},
    {"it", "IT", "EN"},        {"ja", "JP", "JP"}, {"ko", "KR", "KR"},        {"pt", "PT", "EN"},
    {"ru", "RU", "EN"},        {"es", "ES", "EN"}, {"tr", "TR", "EN"},
};

std::string ReadTable(std::string_view fileName) {
    // Without a slash, find gives npos, and adding 1 wraps to 0, so the whole name is kept.
    // LanguageTable/Main_Lang becomes texts/Main_Lang.json; any other folder is replaced by
    // tables/.
    const size_t slash = fileName.find('/') + 1;
    const bool texts = fileName.starts_with("LanguageTable/");
    return Resources::Read((texts ? "texts/" : "tables/") + std::string(fileName.substr(slash)) + ".json");
}

/// `key` gives the text of a row's key, "" for rows without one.
template <class Key>
void Load(std::string_view fileName, const std::string& tableName, Key key) {
    std::string text = ReadTable(fileName);
    // An empty text ends the load without a message. As with broken JSON, a table loaded earlier
    // under this name stays in use.
    if (text.empty()) return;
    const Json document = Json::Parse(std::move(text));
    if (!document) {
        Log::Error(fileName, " is no JSON");
        return;
    }
    Table table;
    for (const Json& row : document["data"]) {
        std::string rowKey = key(row);
        if (rowKey.empty()) continue;
        // For a repeated key nothing is inserted and place points to the earlier entry. Rows with
        // the keys A, B, A therefore leave two rows, and A holds the content of the third at index
        // 0.
        const auto [place, fresh] = table.places.try_emplace(std::move(rowKey), table.rows.size());
        if (fresh) table.rows.emplace_back();
        table.rows[place->second] = row;
    }
    // Replaces the old table as a whole, only after every row has been read.
    tables[tableName] = std::move(table);
}

// The reference points into the table and holds until that is loaded again or cleared, which is
// why getRow hands out a copy.
const Json& Row(std::string_view tableName, const TableKey& key) {
    // Static, because a reference to it leaves the function.
    static const Json none;
    const auto table = tables.find(tableName);
    if (table == tables.end()) return none;
    const auto place = table->second.places.find(key.text);
    return place == table->second.places.end() ? none : table->second.rows[place->second];
}

std::string ForReaders(std::string text) { return Chosen().text == "AR" ? ArabicText(text) : text; }

}  // namespace

void kuJsonTable::loadFromFile(std::string_view fileName, const std::string& tableName, std::string_view keyName) {
    Load(fileName, tableName, [&](const Json& row) { return row[keyName].Text(); });
}

void kuJsonTable::loadFromFileWithTwoKeys(std::string_view fileName, const std::string& tableName,
                                          std::string_view keyName1, std::string_view keyName2) {
    Load(fileName, tableName, [&](const Json& row) {
        const std::string first = row[keyName1].Text(), second = row[keyName2].Text();
        // A row that lacks either part gets no key, and Load skips it.
        return first.empty() || second.empty() ? "" : TableKey(first, second).text;
    });
}

void kuJsonTable::clear(std::string_view tableName) {
    if (const auto table = tables.find(tableName); table != tables.end()) tables.erase(table);
}

int kuJsonTable::getTableSize(std::string_view tableName) {
    const auto table = tables.find(tableName);
    return table == tables.end() ? 0 : int(table->second.rows.size());
}

bool kuJsonTable::isKeyExist(std::string_view tableName, const TableKey& key) { return bool(Row(tableName, key)); }
Json kuJsonTable::getRow(std::string_view tableName, const TableKey& key) { return Row(tableName, key); }

std::string kuJsonTable::getString(std::string_view tableName, const TableKey& key, std::string_view column,
                                   std::string_view otherwise) {
    // An absent table, row or column all lead to an empty cell here, and so to the fallback.
    const Json cell = Row(tableName, key)[column];
    if (!cell) return std::string(otherwise);
    std::string text = cell.Text();
    // The tables write a line break as a backslash and an n. Each such pair becomes one real
    // break, and the search goes on behind it.
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; at++) text.replace(at, 2, "\n");
    return text;
}

int kuJsonTable::getInt(std::string_view tableName, const TableKey& key, std::string_view column, int otherwise) {
    const Json cell = Row(tableName, key)[column];
    return cell ? cell.Int() : otherwise;
}

float kuJsonTable::getFloat(std::string_view tableName, const TableKey& key, std::string_view column, float otherwise) {
    const Json cell = Row(tableName, key)[column];
    return cell ? cell.Float() : otherwise;
}

double kuJsonTable::getDouble(std::string_view tableName, const TableKey& key, std::string_view column,
                              double otherwise) {
    const Json cell = Row(tableName, key)[column];
    return cell ? cell.Double() : otherwise;
}

std::vector<Json> kuJsonTable::findKeys(std::string_view tableName, std::string_view column, int value) {
    const auto table = tables.find(tableName);
    // The other getters treat an absent table as empty, but here it is an error for the caller.
    if (table == tables.end()) throw std::invalid_argument("there is no table " + std::string(tableName));
    std::vector<Json> found;
    std::ranges::copy_if(table->second.rows, std::back_inserter(found),
                         [&](const Json& row) { return row[column].Int() == value; });
    return found;
}

namespace {
void WriteFigures(const std::string& code) {
    const auto among = [&](std::initializer_list<std::string_view> codes) { return std::ranges::count(codes, code); };
    constexpr const char* blank = "\u00A0";  // a blank at which no line is broken
    // Starting from the defaults keeps signs of the previous language from surviving a switch.
    figureSigns = {};                        // Arabic readers see the same digits on counters, and the same signs
    if (among({"DE", "ES", "IT", "PT", "TR"})) figureSigns = {".", ","};
    if (among({"FR", "RU"})) figureSigns = {blank, ","};
    // Changes the range sign alone; the separators stay at their defaults.
    if (among({"CN", "CN_OLD", "JP", "KR"})) figureSigns.range = "~";
}
}  // namespace

void kuJsonTable::InitLocalCode() {
    // Read without the EN default that Chosen uses, so a first start can be told from a player who
    // has chosen English.
    const std::string stored = Preferences::Text("LOCAL_CODE"), device = Desktop::Language();
    // A known choice is kept whatever the device says, and the stored voice isn't touched.
    if (std::ranges::any_of(languages, [&](const auto& language) { return language.text == stored; }))
        return WriteFigures(stored);
    // The dash on both sides makes whole parts match: es-MX beces es-MX- and starts with es-,
    // while est- doesn't.
    const auto* language = std::ranges::find_if(
        languages, [&](const auto& l) { return (device + '-').starts_with(std::string(l.device) + '-'); });
    if (language == std::end(languages)) language = languages;
    setLocalCode(std::string(language->text));
    setLocalVoiceCode(std::string(language->voice));
}

void kuJsonTable::setLocalCode(const std::string& code) {
    // Assigns and stores in one step, so the running game and the next start agree.
    Preferences::Set("LOCAL_CODE", Chosen().text = code);
    WriteFigures(code);
}
void kuJsonTable::setLocalVoiceCode(const std::string& code) { Preferences::Set("VOICE_CODE", Chosen().voice = code); }
const std::string& kuJsonTable::getLocalCode() { return Chosen().text; }
const std::string& kuJsonTable::getLocalVoiceCode() { return Chosen().voice; }
// Key and column use the same code, so each language is named in its own words.
std::string kuJsonTable::getLocalCodeName() { return getLocalData("Setting_Lang", "LANGUAGE_" + getLocalCode()); }

std::string kuJsonTable::getLocalData(std::string_view tableName, const TableKey& key, std::string_view otherwise) {
    return ForReaders(getString(tableName, key, getLocalCode(), otherwise));
}

std::string kuJsonTable::LocalFormat(std::string_view tableName, const TableKey& key,
                                     std::span<const FormatValue> values) {
    // The values are filled in first, so that ArabicText gets the finished sentence.
    return ForReaders(FormatText(getString(tableName, key, getLocalCode(), ""), values));
}

std::string kuJsonTable::AsName(const std::string& name) {
    if (getLocalCode() != "TR") return name;
    const std::string sign = WriteLetters({&nameSign, 1});
    std::string shown = sign;
    // Going byte by byte suits UTF-8, where a space is never part of a longer character. In
    // Turkish, "A B" gets one sign before A and one before B.
    for (const char letter : name) {
        shown += letter;
        if (letter == ' ') shown += sign;  // each word needs its own sign, since screens may show only the last word
    }
    return shown;
}

std::string kuJsonTable::getLocalTimeFormat(double seconds, bool mustShowSecond, int timerLength) {
    // Times that have run out count as 0, and the upper bound keeps the conversion to int64_t
    // within range.
    const auto total = int64_t(std::clamp(seconds, 0.0, 1e15));
    // 93784 seconds give 1 day, 2 hours, 3 minutes and 4 seconds.
    const int64_t days = total / 86400, hours = total / 3600 % 24, minutes = total / 60 % 60, second = total % 60;
    const auto text = [](const char* key, auto... parts) { return getLocalFormatData("Main_Lang", key, parts...); };
    // From one day on, seconds are left out even if mustShowSecond is set.
    if (days > 0 && timerLength >= 3) return text("TIMER_D_H_M", days, hours, minutes);
    if (days > 0 && timerLength >= 2) return text("TIMER_D_H", days, hours);
    // Seconds beside hours need both the flag and room for three parts: 7384 seconds then show 2,
    // 3 and 4, otherwise just 2 and 3.
    if (hours > 0 && timerLength >= 3 && mustShowSecond) return text("TIMER_H_M_S", hours, minutes, second);
    if (hours > 0) return text("TIMER_H_M", hours, minutes);
    if (minutes > 0) return text("TIMER_M_S", minutes, second);
    return text("TIMER_S", second);
}

std::string kuJsonTable::getLocalTimeFormat(const LocalTime& end, bool mustShowSecond, int timerLength) {
    // While the end isn't known, the text is empty instead of showing a wrong time.
    return end.state == LocalTime::Known ? getLocalTimeFormat(end.Remaining(), mustShowSecond, timerLength) : "";
}

std::string kuJsonTable::AsTimeFormat(const LocalTime& time) {
    if (time.state != LocalTime::Known) return "";
    const std::tm parts = Calendar::Parts(time.moment, Calendar::Zone::Local);
    return getLocalFormatData("Main_Lang", "TIMEFORMAT", parts.tm_hour, parts.tm_min);
}

std::string kuJsonTable::getLocalRankFormat(int rank) {
    // The first three ranks have texts of their own, RANK_VS_001 to RANK_VS_003. The rest share
    // the fourth, which takes the number, or a question mark for rank 0.
    if (rank >= 1 && rank <= 3) return getLocalData("Main_Lang", Format("RANK_VS_{0:D3}", rank));
    return getLocalFormatData("Main_Lang", "RANK_VS_004", rank == 0 ? "?" : std::to_string(rank));
}
