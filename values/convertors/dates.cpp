/*
 * Converts between text and seconds counted from the start of 1970, and does the same for times of
 * day and timezone offsets. The calendar arithmetic works on whole days, with tables of the days
 * before each month. Each convertor relies on the free functions at the end, which check ranges
 * and store a result only on success. Two of the convertors edit the date and the time of one
 * shared number, so each has to preserve the other's part. Sums are checked against the 32-bit
 * limit before they are made.
 */
#include "values/convertors/dates.h"

#include <utility>

#include "values/kit/reader.h"
#include "values/kit/valueconvertor.h"
#include "values/kit/writer.h"

namespace {

constexpr unsigned lastSecond = 0xFFFFFFFF;
constexpr std::string_view months[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                       "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};

// The days of a year before each month, and before the next year.
using Calendar = unsigned short[13];
constexpr Calendar usualYear = {0, 31, 59, 90, 120, 151, 181, 212, 243, 273, 304, 334, 365};
constexpr Calendar leapYear = {0, 31, 60, 91, 121, 152, 182, 213, 244, 274, 305, 335, 366};
constexpr const Calendar& calendarOf(unsigned year) {
    return year % 4 == 0 && (year % 100 != 0 || year % 400 == 0) ? leapYear : usualYear;
}
// The days from the first day of 1970 to the first day of `year`.
constexpr unsigned daysBefore(unsigned year) {
    const unsigned past = year - 1;
    // The constant is what the other terms give for 1970: 1969 * 365 + 492 - 19 + 4 = 719162.
    return past * 365 + past / 4 - past / 100 + past / 400 - 719162;
}

void addDate(ShortText& text, unsigned seconds) {
    // Dividing by 366 never gives a year that is too late, so the loop only has to move forward.
    // Day 365 starts at 1970 and moves on to 1971.
    unsigned day = seconds / secondsOfDay, year = 1970 + day / 366;
    while (daysBefore(year + 1) <= day) ++year;
    day -= daysBefore(year);
    const Calendar& calendar = calendarOf(year);
    // No month is longer than 31 days, so this guess is never too late, and it is at most one
    // month early. Day 60 of a usual year gives 1; March starts at day 59, so the month becomes 2
    // and the text Mar/02.
    unsigned month = day / 31;
    if (calendar[month + 1] <= day) ++month;
    text << months[month] << '/';
    text.padded(day - calendar[month] + 1, 2) << '/' << year;
}

void addTime(ShortText& text, unsigned seconds) {
    // The remainder drops whole days, so a full moment can be passed as well as a time of day.
    text.padded(seconds / 3600 % 24, 2) << ':';
    text.padded(seconds / 60 % 60, 2) << ':';
    text.padded(seconds % 60, 2);
}

// Packs three letters into one number, ignoring their case.
constexpr unsigned lettersOf(std::string_view name) {
    // Setting bit 0x20 turns an ASCII capital into its small letter. The name must have at least
    // three characters.
    return (name[0] | 0x20) << 16 | (name[1] | 0x20) << 8 | (name[2] | 0x20);
}

bool readMonth(TextReader& reader, unsigned& month) {
    reader.skipBlanks();
    // Only three letters are consumed, so a month written in full fails at the '/' that
    // string2date expects next.
    const auto name = reader.rest().substr(0, 3);
    if (name.size() != 3) return false;
    reader.skip(3);
    const unsigned letters = lettersOf(name);
    for (month = 0; month < 12; ++month)
        if (lettersOf(months[month]) == letters) return true;
    return false;
}

class DateConvertor : public ValueConvertor<unsigned> {
public:
    string describe() override { return "date"; }

protected:
    string print(const unsigned& value) override { return date2string(value, false); }
    bool read(const string& text, unsigned& value) override {
        NumberPair moment;
        const bool taken = string2dateTime(text, &moment);
        // The sum can't overflow, as string2dateTime refuses a pair that would.
        value = moment.first + moment.second;
        return taken;
    }
};

class DateAndTimeConvertor : public ValueConvertor<NumberPair> {
public:
    string describe() override { return "date and time"; }

protected:
    string print(const NumberPair& value) override { return date2string(value.first + value.second, true); }
    bool read(const string& text, NumberPair& value) override { return string2dateTime(text, &value); }
};

// Shows either the date or the time of day of one moment; changing or clearing the one keeps the other.
class ClockConvertor : public ValueConvertor<unsigned> {
public:
    bool isSet(const void*) override { return true; }

protected:
    static bool join(unsigned& value, unsigned day, unsigned time) {
        // Compared by subtraction, because day + time could wrap. On the last day, 49710, times
        // after 06:28:15 are refused.
        if (time > lastSecond - day) return false;
        value = day + time;
        return true;
    }
    // noMoment has neither a date nor a time, so both parts count as 0 when the other one is set.
    static unsigned timeOf(unsigned value) { return value == noMoment ? 0 : value % secondsOfDay; }
    static unsigned dayOf(unsigned value) { return value == noMoment ? 0 : value - timeOf(value); }
};

class ClockDateConvertor : public ClockConvertor {
public:
    explicit ClockDateConvertor(bool mayBeNone) : mayBeNone(mayBeNone) {}

    void clear(void* value) override {
        // Where a date may be missing, clearing gives up the time too. Otherwise the time stays,
        // on the first day of 1970.
        setValueAt(value, mayBeNone ? noMoment : timeOf(valueAt<unsigned>(value)));
    }
    string describe() override { return "date"; }

protected:
    string print(const unsigned& value) override {
        // The time is taken off because date2string adds any time other than midnight.
        return mayBeNone && value == noMoment ? string() : date2string(value - value % secondsOfDay, false);
    }
    bool read(const string& text, unsigned& value) override {
        if (mayBeNone && text.empty()) {
            value = noMoment;
            return true;
        }
        unsigned day = 0;
        const bool taken = string2date(text, &day);
        // The old time is taken before join overwrites the value: 90000 is 01:00:00 on the second
        // day, and Jan/03/1970 makes it 172800 + 3600 = 176400. A bad date leaves `day` at 0, so
        // the time survives but the result is false.
        return join(value, day, timeOf(value)) && taken;
    }

private:
    const bool mayBeNone;
};

class ClockTimeConvertor : public ClockConvertor {
public:
    void clear(void* value) override { setValueAt(value, dayOf(valueAt<unsigned>(value))); }
    string describe() override { return "time"; }

protected:
    string print(const unsigned& value) override {
        ShortText text;
        addTime(text, value);
        return text;
    }
    bool read(const string& text, unsigned& value) override {
        unsigned time;
        // A bad time leaves the value unchanged, since join isn't reached.
        return string2time(text, &time) && join(value, dayOf(value), time);
    }
};

class TimezoneConvertor : public ValueConvertor<int> {
public:
    string describe() override { return "timezone"; }

protected:
    string print(const int& value) override { return timezone2string(value); }
    bool read(const string& text, int& value) override {
        value = 0;
        return string2timezone(text, &value);
    }
};

} // namespace

IConvertor* dateConvertor() { return new DateConvertor; }
IConvertor* dateAndTimeConvertor() { return new DateAndTimeConvertor; }
IConvertor* clockDateConvertor(bool mayBeNone) { return new ClockDateConvertor(mayBeNone); }
IConvertor* clockTimeConvertor() { return new ClockTimeConvertor; }
IConvertor* timezoneConvertor() { return new TimezoneConvertor; }

string date2string(unsigned seconds, bool withTime) {
    ShortText text;
    addDate(text, seconds);
    // A time other than midnight is shown even if the caller didn't ask for it, so that it isn't
    // lost from the text.
    if (withTime || seconds % secondsOfDay) {
        text << ' ';
        addTime(text, seconds);
    }
    return text;
}

string timezone2string(int offset) {
    // The sign is taken from the total minutes, because the hours alone would lose it: -1800 is
    // -30 minutes and shows as -00:30. Dividing first also means that the lowest int can be
    // negated.
    const int minutes = offset / 60;
    const auto magnitude = static_cast<unsigned>(minutes < 0 ? -minutes : minutes);
    ShortText text;
    text << (minutes < 0 ? '-' : '+');
    text.padded(magnitude / 60, 2) << ':';
    return text.padded(magnitude % 60, 2);
}

bool string2date(std::string_view text, unsigned* seconds) {
    TextReader reader(text);
    unsigned month, day, year;
    if (!readMonth(reader, month) || !reader.take('/') || !reader.read(day) || !reader.take('/') ||
        !reader.read(year) || !reader.atEnd())
        return false;
    // These limits also keep daysBefore in range; the last year is only partly covered, which the
    // test on `days` settles.
    if (year < 1970 || year > 2106) return false;

    const Calendar& calendar = calendarOf(year);
    // The month's length is the distance to the next entry, so February 29 passes only in a leap
    // year.
    if (day < 1 || day > static_cast<unsigned>(calendar[month + 1] - calendar[month])) return false;
    const unsigned days = daysBefore(year) + calendar[month] + day - 1;
    if (days > lastSecond / secondsOfDay) return false;
    *seconds = days * secondsOfDay;
    return true;
}

bool string2time(std::string_view text, unsigned* seconds) {
    TextReader reader(text);
    unsigned hour, minute, second;
    if (!reader.read(hour) || !reader.take(':') || !reader.read(minute) || !reader.take(':') ||
        !reader.read(second) || !reader.atEnd())
        return false;
    if (hour > 23 || minute > 59 || second > 59) return false;
    *seconds = hour * 3600 + minute * 60 + second;
    return true;
}

bool string2dateTime(std::string_view text, NumberPair* dateAndTime) {
    // Without a blank both positions are npos, so the whole text is the date and the time stays 0.
    // Several blanks may separate the parts, and blanks at the end count as no time.
    const auto blank = text.find(' '), time = text.find_first_not_of(' ', blank);
    NumberPair moment;
    if (time != text.npos && !string2time(text.substr(time), &moment.second)) return false;
    if (!string2date(text.substr(0, blank), &moment.first) || moment.second > lastSecond - moment.first)
        return false;
    *dateAndTime = moment;
    return true;
}

bool string2timezone(std::string_view text, int* offset) {
    TextReader reader(text);
    const bool west = reader.take('-');
    if (!west) reader.take('+');
    unsigned hours, minutes;
    if (!reader.read(hours) || !reader.take(':') || !reader.read(minutes) || !reader.atEnd()) return false;
    // Calculated in 64 bits, so large hours can't wrap before the range test. "-01:30" gives 90 *
    // -60 = -5400.
    const long long seconds = (hours * 60ll + minutes) * (west ? -60 : 60);
    if (!std::in_range<int>(seconds)) return false;
    *offset = static_cast<int>(seconds);
    return true;
}
