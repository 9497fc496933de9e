/*
 * Answers requests about prize wheels, presents, gift codes, letters, notices and items, and gives
 * other code the means to send presents and letters. The table of operations ties each path to a
 * handler, which checks the request, changes request.club and fills request.reply. Presents and
 * letters wait in lists in the club and draw their numbers from one counter, lastSeq, so a number
 * is never shared between them and later entries have higher ones. Texts are stored only as a
 * subject and looked up in the reader's language when a list is requested.
 */
#include "server/Gifts.h"

#include "server/Blocks.h"
#include "server/Wallet.h"

namespace {

/// The text in that language, or in English when there is none.
const Writing& InLanguage(const std::vector<Writing>& texts, std::string_view language) {
    // The fallback is the first entry, so English has to come first in the data and the list can't
    // be empty. The result refers into `texts`, which has to outlive it.
    const auto found = std::ranges::find(texts, language, &Writing::language);
    return found == texts.end() ? texts.front() : *found;
}
// The subject must have a row in data.letters; the search takes that for granted.
const Writing& Subject(std::string_view subject, std::string_view language) {
    return InLanguage(std::ranges::find(data.letters, subject, &LetterRow::subject)->texts, language);
}

// The prize is drawn one spin ahead. If the stored index is 3, this call gives slot 3, then draws,
// say, 5 and replies with 5, which is what the next spin will give. SpinsOf reports the same
// stored index.
void Spin(Request& request, size_t number, const std::vector<Wheels::Slot>& table, int hours, std::string_view time,
          std::string_view index) {
    SpinState& spin = request.club.spins[number];
    Require(request.now >= spin.next, NotYet);
    const Wheels::Slot& slot = table.at(spin.index);
    const Gift gift{slot.TYPE, slot.PARAM, slot.NUM};
    Give(request.club, gift, Amount::Announced);
    if (request.form.Text("twiceReward") == "True") Give(request.club, gift, Amount::Announced);
    // The wait counts from now, not from the time the spin became due, so spins don't pile up
    // while a player is away.
    spin = {Luck(int(table.size())), request.now + hours * Moment::hour};
    request.reply[time] = spin.next.Text();
    request.reply[index] = spin.index;
}

void SpinFree(Request& request) {
    Spin(request, 0, data.spins.freeTable, data.rules.hours.spinFree, "getFreeRewardTime", "freeIndex");
    Count(request.club, deeds::spin);
}
void SpinAdvert(Request& request) {
    Spin(request, 1, data.spins.gemTable, data.rules.hours.spinAdvert, "getGemRewardTime", "gemIndex");
}
void GetSpins(Request& request) { request.reply = SpinsOf(request.club); }

/// The lobby sends this when it opens. After a season it does so only once it has shown the season's result, so this
/// marks the result as shown.
void GetGiftCount(Request& request) {
    std::optional<SeasonResult>& season = request.club.seasonResult;
    if (season && season->sent) season->told = true;
    request.reply["count"] = request.club.presents.size();
}

void GetGifts(Request& request) {
    request.reply["list"] = Rows(request.club.presents, [&](const Present& present) {
        JsonBuilder row = WriteJson(present);
        row["title"] = Subject(present.title, request.form.Text("language")).title;
        // The list shows what the present is worth to this club, while the present itself keeps
        // its plain number.
        row["num"] = Worth(request.club, {present.type, present.param, present.num});
        return row;
    });
}

void GetGift(Request& request) {
    auto& presents = request.club.presents;
    const auto present = std::ranges::find(presents, request.form.Int("seq"), &Present::seq);
    Require(present != presents.end(), NotFound);
    // Copied first, because erasing makes the iterator invalid.
    const Present opened = *present;
    presents.erase(present);
    Hand(request, {opened.type, opened.param, opened.num});
    request.reply["giftId"] = opened.seq;
}

/// Each code is good once; its gift comes by post.
void GetCodeGift(Request& request) {
    std::string word = request.form.Text("code");
    // Codes in the data have to be in capitals to be found. The club remembers this form too, so
    // "abc" and "Abc" count as the same code. The parameter is unsigned because toupper isn't
    // defined for negative characters.
    std::ranges::transform(word, word.begin(), [](unsigned char c) { return char(std::toupper(c)); });
    const auto code = std::ranges::find(data.codes, word, &GiftCode::code);
    Require(code != data.codes.end() && !std::ranges::count(request.club.codes, word), NotFound);
    request.club.codes.push_back(word);
    SendPresent(request.club, "code", code->gift);
}

void GetLetters(Request& request) {
    request.reply = LettersOf(request.club, request.form.Text("language"));
    // lastSeq may be the number of a present rather than a letter. That does no harm where numbers
    // are compared by order, as in LettersOf.
    request.club.lastRead = request.club.lastSeq;
}

void DeleteLetter(Request& request) {
    const int seq = request.form.Int("seq");
    std::erase_if(request.club.letters, [&](const Letter& letter) { return letter.seq == seq; });
    request.reply["seq"] = seq;
}

void GetNotice(Request& request) {
    const std::string day = request.now.Text().substr(5, 5);
    // Days are compared as text, both ends included, and the first match wins. A period from
    // "12-20" to "01-05" would match no day, so one across the new year needs two entries.
    const auto notice =
        std::ranges::find_if(data.notices, [&](const Notice& n) { return n.from <= day && day <= n.to; });
    Require(notice != data.notices.end(), NotFound);
    const Writing& text = InLanguage(notice->texts, request.form.Text("language"));
    request.reply["popupid"] = notice->popupid;
    request.reply["title"] = text.title;
    request.reply["msg"] = text.text;
}

constexpr std::array<int, 5> items = {AdTicket, Cure, Pill, PlayCoin, TacticCoin};

void ListInventory(Request& request) {
    request.reply = Rows(items, [&](int item) { return Row(item, Held(request.club, item), 0); });
}

void UseItem(Request& request) {
    const int item = request.form.Int("itemId"), count = request.form.Int("count");
    // Without the check on count, a negative one would reach Pay.
    Require(std::ranges::count(items, item) && count > 0, ItemsShort);
    Pay(request.club, item, 0, count);
    if (item == AdTicket) Count(request.club, deeds::advertTicket, count);
    request.reply["id"] = item;
    request.reply["count"] = count;
}

constexpr Operation operations[] = {
    {"/spin/getFreeReward", Asks::Queue, SpinFree},
    {"/spin/getGemReward", Asks::Queue, SpinAdvert},
    {"/spin/getInfo", Asks::Queue, GetSpins},
    {"/spin/getPVPSpin", Asks::Queue, GetSpins},
    {"/giftbox/getGiftCount", Asks::Queue, GetGiftCount},
    {"/giftbox/getList", Asks::Queue, GetGifts},
    {"/giftbox/getGift", Asks::Queue, GetGift},
    {"/giftbox/getCodeGift", Asks::Queue, GetCodeGift},
    {"/notice/getMailBox", Asks::Queue, GetLetters},
    {"/notice/deleteMailBox", Asks::Queue, DeleteLetter},
    {"/notice/getFrontPopup", Asks::Anyone, GetNotice},
    {"/inventory/list", Asks::Queue, ListInventory},
    {"/inventory/use", Asks::Queue, UseItem},
};

}  // namespace

const Operations giftOperations = operations;

void SendPresent(Club& club, std::string_view subject, const Gift& gift) {
    // For days that passed before this request, only the date is known.
    const Moment time = club.day == club.seen.Day() ? club.seen : Moment::OfDay(club.day);
    // Present takes num before param, the other way round from Gift.
    club.presents.push_back({++club.lastSeq, std::string(subject), gift.type, gift.num, gift.param, time});
}

// Gifts of the same type and param are added up: {1, 0, 5}, {1, 0, 7} and {2, 3, 1} become two
// presents, of 12 and 1. An empty list sends nothing.
void SendLeftovers(Club& club, std::string_view subject, std::span<const Gift> gifts) {
    std::map<std::pair<int, int>, int> parcels;  // by type and param
    for (const Gift& gift : gifts) parcels[{gift.type, gift.param}] += gift.num;
    for (const auto& [kind, num] : parcels) SendPresent(club, subject, {kind.first, kind.second, num});
}

void SendLetter(Club& club, std::string_view subject) {
    club.letters.push_back({++club.lastSeq, std::string(subject), club.seen});
}

JsonBuilder LettersOf(const Club& club, std::string_view language, int after) {
    JsonBuilder reply;
    // The binary search needs letters in ascending order of seq. SendLetter appends rising numbers
    // and DeleteLetter keeps the order. With letters 2, 5 and 9, `after` = 5 leaves only 9.
    const auto first = std::ranges::upper_bound(club.letters, after, {}, &Letter::seq);
    reply["list"] = Rows(std::span(first, club.letters.end()), [&](const Letter& letter) {
        const Writing& text = Subject(letter.subject, language);
        JsonBuilder row;
        row["seq"] = letter.seq;
        row["title"] = text.title;
        row["msg"] = text.text;
        row["link"] = "";
        row["time"] = letter.time.Text();
        return row;
    });
    return reply;
}

JsonBuilder SpinsOf(const Club& club) {
    const auto table = [&](const std::vector<Wheels::Slot>& slots) {
        // The slot is taken by value, since its NUM is changed for this club and the table is
        // shared by all.
        return Rows(slots, [&](Wheels::Slot slot) {
            slot.NUM = Announced(club, slot.TYPE, slot.NUM);
            return WriteJson(slot);
        });
    };
    JsonBuilder reply;
    reply["freeTable"] = table(data.spins.freeTable);
    reply["gemTable"] = table(data.spins.gemTable);
    reply["freeIndex"] = club.spins[0].index;
    reply["gemIndex"] = club.spins[1].index;
    reply["getFreeRewardTime"] = club.spins[0].next.Text();
    reply["getGemRewardTime"] = club.spins[1].next.Text();
    return reply;
}
