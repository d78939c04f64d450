/*
 * Tests the streams from formatting down to the file descriptor. Memory collects characters
 * without a file, so the formatting cases compare plain text. The buffers below the streams are
 * then checked for what they hold back, pass on and put back. The log cases replace the process's
 * standard output by a terminal, a pipe or a file and see what cout does when nobody reads, so
 * their fixture has to put the old output back.
 */
#include "base/stream.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <pty.h>
#include <termios.h>
#include <unistd.h>

#include "base/buffers.h"
#include "base/log.h"
#include "platform/system.h"
#include "tests/print.h"

namespace {

// Takes so many characters, then no more.
class Memory : public streambuf {
public:
    explicit Memory(unsigned room = 1000) : room(room) {}
    int overflow(int c) override {
        // Returning endOfFile is how a buffer refuses a character; the stream turns it into its
        // bad state.
        if (text.size() == room) return endOfFile;
        text.append(static_cast<char>(c));
        return c;
    }
    string text;

private:
    unsigned room;
};

// Manipulators and values pass through one fold from left to right, so a manipulator affects just
// the parts that follow it.
template<class... Parts> string written(const Parts&... parts) {
    Memory memory;
    ostream stream(&memory);
    (stream << ... << parts);
    return memory.text;
}

ios& octal(ios& stream) { return stream.setf(ios::oct), stream; }
ios& words(ios& stream) { return stream.setf(ios::boolalpha), stream; }
ios& exponent(ios& stream) { return stream.setf(ios::scientific), stream; }
ios& toTheLeft(ios& stream) { return stream.setf(ios::left), stream; }
template<unsigned columns> ios& wide(ios& stream) {
    stream.fill('*');
    return stream.width(columns), stream;
}

TEST(Stream, WritesNumbersInTheirForm) {
    // In hex a negative int shows its two's complement, so -1 gives ffffffff. In octal 255 is 3*64
    // + 7*8 + 7, and showbase puts a 0 even before a 0. A pointer appears in hex with its prefix
    // but leaves the base alone, as the 16 after it shows.
    struct {
        string text, expected;
    } cases[] = {
        {written(-1, ' ', 4000000000u, ' ', -5ll, ' ', ~0ull), "-1 4000000000 -5 18446744073709551615"},
        {written(hex, -1, showbase, " ", 255), "ffffffff 0xff"},
        {written(hex, octal, showbase, 255, " ", 0), "0377 00"},
        {written(hex, 255, dec, 255), "ff255"},
        {written(-9223372036854775807ll - 1), "-9223372036854775808"},
        {written(true, words, false), "1false"},
        {written(1.5, " ", exponent, 1500.0), "1.500000 1.500000e+03"},
        {written(static_cast<void*>(nullptr), ' ', reinterpret_cast<void*>(0xABCul), ' ', 16),
         "0x0 0xabc 16"},
        {written(1e308).substr(0, 5), "10000"},
    };
    for (auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

// A width serves one output: five columns put three stars before "ab" and none before "c". Numbers
// are filled before their prefix, as in **0xff. A pointer is filled between prefix and digits, and
// its width counts the digits only, so four columns give 0x**ab, whatever base and adjustment are
// set.
TEST(Stream, FillsOneOutputUpToTheWidth) {
    EXPECT_EQ(written(wide<5>, "ab", "c"), "***abc");
    EXPECT_EQ(written(wide<5>, toTheLeft, "ab", wide<3>, "c"), "ab*****c");
    EXPECT_EQ(written(wide<4>, hex, showbase, 255), "**0xff");
    EXPECT_EQ(written(wide<2>, "abc"), "abc");
    EXPECT_EQ(written(octal, wide<4>, toTheLeft, reinterpret_cast<void*>(0xABul)), "0x**ab");
}

TEST(Stream, StaysSilentAfterAFailure) {
    Memory memory(3);
    ostream stream(&memory);
    stream << "abcdef";
    EXPECT_EQ(stream.rdstate(), ios::bad);
    // Makes room again, so that only the state of the stream can keep the next output away.
    memory.text.clear();
    stream << "g" << endl;
    EXPECT_TRUE(memory.text.empty());
    stream.clear();
    // Memory overrides no seeking, so its position is unknown, and an attempt to move leaves the
    // stream in the fail state.
    EXPECT_EQ(stream.tellp(), -1);
    stream.seekp(5);
    EXPECT_EQ(stream.rdstate(), ios::fail);
    EXPECT_EQ(ostream(nullptr).rdstate(), ios::bad);
}

TEST(OutputBuffer, SendsNothingTwiceAfterAPartialDelivery) {
    struct Slow : OutputBuffer {
        // Accepts at most 4 bytes a call, so 10 bytes leave in portions of 4, 4 and 2. A sync that
        // leaves a rest returns -1, and the next one has to go on behind the bytes already
        // accepted.
        int send(const char* bytes, int n) override {
            sent.append(bytes, std::min(n, 4));
            return std::min(n, 4);
        }
        string sent;
    } slow;
    EXPECT_EQ(slow.xsputn("0123456789", 10), 10);
    EXPECT_EQ(slow.sync(), -1);
    EXPECT_EQ(slow.sync(), -1);
    EXPECT_EQ(slow.sync(), 0);
    EXPECT_EQ(slow.sent, "0123456789");
}

// A file that goes away with the test.
struct File {
    File() : file(std::tmpfile()), descriptor(fileno(file)) {}
    ~File() { std::fclose(file); }
    string content() const {
        // The stream and the descriptor share one file offset. Reading to the end leaves it there,
        // where the next write through the descriptor belongs. At most 1000 bytes are returned.
        std::rewind(file);
        char text[1000];
        return string(text, std::fread(text, 1, sizeof text, file));
    }
    // Has to stay declared before descriptor, which is initialised from it.
    std::FILE* file;
    int descriptor;
};

TEST(FileBuffer, CollectsSmallPiecesAndPassesLargeBlocksOn) {
    File file;
    filebuf_out buffer(file.descriptor);
    ostream stream(&buffer);
    // The 127 bytes wait. With 128 more they would make 255, which still fits, yet a block of 128
    // is passed on at once, behind the waiting ones. Later 100 + 100 + 55 = 255 bytes wait
    // together until one more character sends them off with it.
    stream << string(127, 'a');
    EXPECT_EQ(file.content(), "");
    stream << string(128, 'b');
    EXPECT_EQ(file.content().size(), 255u);
    stream << string(100, 'c') << string(100, 'c') << string(55, 'c');
    EXPECT_EQ(file.content().size(), 255u);
    stream << 'd';
    EXPECT_EQ(file.content(), string(127, 'a') + string(128, 'b') + string(255, 'c') + "d");
    EXPECT_EQ(stream.tellp(), 511);
}

TEST(FileBuffer, ReadsAheadAndPutsBack) {
    File file;
    string text;
    for (int i = 0; i < 600; ++i) text += static_cast<char>('a' + i % 26);
    {
        filebuf_out out(file.descriptor);
        ostream(&out) << text;
    }
    filebuf_in in(file.descriptor);
    // Writing has left the offset of the shared descriptor at 600.
    in.seekpos(0, 0);
    char read[600];
    EXPECT_EQ(in.xsgetn(read, 100), 100);
    // The position counts what the caller has received, not what the buffer may have read ahead
    // from the file.
    EXPECT_EQ(in.seekoff(0, streambuf::fromCurrent, 0), 100);
    EXPECT_EQ(in.sbumpc(), text[100]);
    EXPECT_EQ(in.xsgetn(read, 300), 300);
    EXPECT_EQ(string(read, 300), text.substr(101, 300));
    // 100 + 1 + 300 bytes have been taken, so the last one has index 400, and reading resumes with
    // it.
    EXPECT_EQ(in.sungetc(), text[400]);
    EXPECT_EQ(written(&in), text.substr(400));
    EXPECT_EQ(in.xsgetn(read, 200), 0);

    // At the end, everything that was read last can still be put back.
    in.seekpos(500, 0);
    EXPECT_EQ(in.xsgetn(read, 100), 100);
    EXPECT_EQ(in.sbumpc(), streambuf::endOfFile);
    for (int i = 599; i >= 500; --i) ASSERT_EQ(in.sungetc(), text[i]);
}

// Whoever reads the log of this test may stop reading. A log that waits for the reader fails by the alarm.
class LogReader : public testing::Test {
protected:
    LogReader() { alarm(20); }
    // The output has to be back before the flush, and a state left bad by a closed pipe has to be
    // cleared, or later tests would print nothing.
    ~LogReader() override {
        dup2(before, STDOUT_FILENO);
        cout.clear();
        cout.flush();
        alarm(0);
    }
    static void give(int output) { dup2(output, STDOUT_FILENO); }
    static void writeMuch() {
        for (int i = 0; i < 5000; ++i) cout << "line " << i << " that nobody has taken yet" << endl;
    }
    // Reads until the text comes.
    static bool comes(int reader, std::string_view text) {
        std::string read;
        // Takes single bytes, so that whatever follows the text is left for the next call.
        for (char next; read.find(text) == std::string::npos; read += next)
            if (::read(reader, &next, 1) != 1) return false;
        return true;
    }

private:
    // Duplicated before a test can call give, because dup2 closes the descriptor it replaces.
    const int before = dup(STDOUT_FILENO);
};

TEST_F(LogReader, MayStopTheTerminal) {
    int user, terminal;
    ASSERT_EQ(openpty(&user, &terminal, nullptr, nullptr, nullptr), 0);
    give(terminal);
    ASSERT_EQ(tcflow(terminal, TCOOFF), 0); // as Ctrl+S does
    writeMuch();
    ASSERT_EQ(tcflow(terminal, TCOON), 0);
    cout << "on again" << endl;
    EXPECT_TRUE(comes(user, "on again"));
    writeMuch(); // more than the terminal holds
    // The flag belongs to the open terminal, which other processes may share, so cout must avoid
    // waiting without setting it.
    EXPECT_FALSE(fcntl(terminal, F_GETFL) & O_NONBLOCK) << "the shell's flags have changed";
}

TEST_F(LogReader, MayLeaveAPipeFullAndClose) {
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    give(ends[1]);
    writeMuch();
    // The first thousand lines come to 34,890 bytes, which fit the usual 64 kB of a Linux pipe.
    // They must arrive in full although the whole 178,890 bytes had no room.
    EXPECT_TRUE(comes(ends[0], "line 1000 "));
    cout << "on again" << endl;
    EXPECT_TRUE(comes(ends[0], "on again\n"));
    EXPECT_EQ(cout.rdstate(), ios::good);
    // Writing to a pipe without a reader raises SIGPIPE, which by default ends the process; here a
    // bad stream is expected instead.
    close(ends[0]);
    cout << "nobody" << endl;
    EXPECT_EQ(cout.rdstate(), ios::bad);
}

TEST_F(LogReader, GetsEveryLineInAFile) {
    File file;
    ASSERT_GE(std::fputs("before\n", file.file), 0);
    // Otherwise this line would still wait in stdio's buffer while cout writes to the descriptor.
    std::fflush(file.file);
    give(file.descriptor);
    writeMuch();
    EXPECT_EQ(file.content().substr(0, 14), "before\nline 0 ");
    EXPECT_GT(lseek(file.descriptor, 0, SEEK_END), 100'000);
}

TEST(Log, ReachesTheConsoleAtTheEndOfALine) {
    testing::internal::CaptureStdout();
    cout << "received " << 5 << " bytes";
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
    testing::internal::CaptureStdout();
    cout << endl;
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "received 5 bytes\n");
}

TEST(Log, ShowsControlCharactersInPlaceOfPassingThemOn) {
    testing::internal::CaptureStdout();
    // The length is given because the text contains a zero byte. The byte 9b is a control
    // character of its own and gets escaped, while c2 and e9 pass. The line break inside the text
    // is escaped too, so a logged text can't start a line of its own; only endl does.
    cout << string("a\033]0;b\a\r\nERROR: \0\x7f\xc2\x9b\xe9", 21) << '\b' << endl;
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "a\\x1b]0;b\\x07\\x0d\\x0aERROR: \\x00\\x7f\xc2\\x9b\xe9\\x08\n");
}

} // namespace
