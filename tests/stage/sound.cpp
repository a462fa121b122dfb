/*
 * Tests how sounds are decoded, played, timed, kept in memory and released. Helper functions build
 * WAV, MP3 and Ogg files byte by byte, valid or broken, and the tests either decode them directly
 * with readSound or load them into a Sound. Loading reports by events that arrive while the event
 * loop is polled, so a listener that counts them is attached before the load and waitFor polls
 * until one has come. Tests of playing time make the clock virtual and move it by hand; the last
 * test reads back the samples that the audio device was given.
 */
#include "stage/sound/Sound.h"

#include <gtest/gtest.h>
#include <ogg/ogg.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <functional>
#include <numbers>

#include "stage/base/Error.h"
#include "stage/files/Files.h"
#include "stage/loop/Clock.h"
#include "stage/sound/SoundFile.h"
#include "support/Folders.h"
#include "support/describe.h"

using namespace stage;

namespace {

// Writes the lowest byte first, as WAV and Ogg headers want it: 44100 (0xAC44) in 4 bytes becomes
// 44 AC 00 00. The size may be at most 4, since a 32-bit value can't be shifted further.
void put(Bytes& bytes, uint32_t value, int size) {
    for (int i = 0; i < size; ++i) bytes.push_back(static_cast<uint8_t>(value >> (8 * i)));
}

// A plain literal ends at its first zero byte here, so text that contains zeros has to be passed
// together with its length.
void put(Bytes& bytes, std::string_view text) { bytes.insert(bytes.end(), text.begin(), text.end()); }

// One channel of 16 bits, each sample as the function of its number says.
Bytes wav(int samples, const std::function<int16_t(int)>& sample, int rate = 44100) {
    // The header takes 44 bytes, and other tests patch it by position: channels at 22, rate at 24,
    // bits at 34. Changing the order or size of a field here breaks them.
    Bytes bytes;
    put(bytes, "RIFF");
    // Counts all that follows the first 8 bytes: 44 - 8 = 36 bytes of header, then 2 bytes for
    // each sample.
    put(bytes, 36 + samples * 2, 4);
    put(bytes, "WAVEfmt ");
    put(bytes, 16, 4);
    put(bytes, 1, 2);
    put(bytes, 1, 2);
    put(bytes, rate, 4);
    put(bytes, rate * 2, 4);
    put(bytes, 2, 2);
    put(bytes, 16, 2);
    put(bytes, "data");
    put(bytes, samples * 2, 4);
    for (int i = 0; i < samples; ++i) put(bytes, static_cast<uint16_t>(sample(i)), 2);
    return bytes;
}

Bytes silence(int samples, int rate = 44100) {
    return wav(
        samples, [](int) { return int16_t(0); }, rate);
}

// Frames of silence, 1152 samples each: MPEG 1 layer 3, 128 kbit/s, 44100 Hz, stereo.
Bytes mp3(int frames) {
    // A frame at this rate has 144 * 128000 / 44100 = 417 whole bytes. All behind its 4 header
    // bytes stays zero, which decodes to silence.
    Bytes bytes(417 * frames);
    for (int i = 0; i < frames; ++i) std::copy_n("\xff\xfb\x90\x00", 4, bytes.begin() + 417 * i);
    return bytes;
}

// The same with so many notes before them, each with a name of its own.
Bytes notedMp3(int frames, int notes) {
    // ID3 sizes carry 7 bits in each byte, so that no byte of them looks like the start of an MP3
    // frame: 300 becomes 0, 0, 2, 44. Four bytes hold sizes below 2^28.
    auto sized = [](size_t size) {
        return std::string{char(size >> 21 & 127), char(size >> 14 & 127), char(size >> 7 & 127), char(size & 127)};
    };
    std::string all;
    for (int i = 0; i < notes; ++i) {
        // A zero for the text encoding, the number as the name, a zero that ends the name, and the
        // value "a".
        const std::string note = '\0' + std::to_string(i) + '\0' + 'a';
        all += "TXXX" + sized(note.size()) + std::string(2, '\0') + note;
    }
    Bytes bytes;
    put(bytes, "ID3\4" + std::string(2, '\0') + sized(all.size()) + all);
    const Bytes sound = mp3(frames);
    bytes.insert(bytes.end(), sound.begin(), sound.end());
    return bytes;
}

// 5 minutes and more in frames of 72 bytes: MPEG 2.5 layer 3, 8 kbit/s, 8000 Hz. The first says that there are 16.
Bytes endlessMp3() {
    // A frame lasts 576 samples at 8000 Hz, or 72 ms, so 4500 of them make 324 seconds.
    constexpr int frames = 4500, size = 72;
    Bytes bytes(frames * size);
    for (int i = 0; i < frames; ++i) std::copy_n("\xff\xe3\x18\xc0", 4, bytes.begin() + size * i);
    // Byte 13 lies behind the 4 header bytes and the 9 bytes of side information of a mono frame,
    // where decoders look for this tag. The flag 1 says that a frame count follows, here 16, far
    // below the real 4500.
    std::copy_n("Xing\0\0\0\1\0\0\0\x10", 12, bytes.begin() + 13);
    return bytes;
}

// Its one code book says in a few bits that it has 8 million codes.
Bytes crowdedOgg() {
    return test::bytes(
        "4f67675300020000000000000000070000000000000093cd8b37011e01766f72626973000000000144ac00000000000000000000000000"
        "00"
        "dd014f6767530000000000000000000007000000010000007e5ad9b802103603766f7262697300000000000000000105766f7262697300"
        "42"
        "435601000000802d000020000000400000800001000000000000000000000000000000000000000000000000044f6767530004ffffffff"
        "ff"
        "ffffff0700000002000000ac688019010100");
}

// Streams with such a setup, each with so many blocks of silence: a byte for 8192 values in each channel.
Bytes silentOgg(std::string_view setup, int channels, int blocks, int streams = 1) {
    // A Vorbis stream needs three header packets in this order, about, notes and setup, before its
    // first block of sound.
    Bytes about;
    put(about, {"\1vorbis\0\0\0\0", 11});
    put(about, channels, 1);
    put(about, 192000, 4);
    // Fills the three bit rate fields with zeros, so that the block sizes land at byte 28.
    about.resize(28);
    put(about, 0x1d6, 2);  // blocks of 64 and 8192 values
    Bytes notes;
    put(notes, "\3vorbis");
    // Leaves zeros for the length of the vendor's name and for the number of notes; the 1 behind
    // them is the closing bit that Vorbis requires.
    notes.resize(15);
    put(notes, 1, 1);
    std::vector<Bytes> packets{about, notes, test::bytes(setup)};
    packets.insert(packets.end(), static_cast<size_t>(blocks), {0x0e});

    Bytes bytes;
    for (int number = 0; number < streams; ++number) {
        // Each stream gets a serial number of its own and repeats all the headers, so many short
        // streams mean much setup for little sound.
        ogg_stream_state stream;
        ogg_stream_init(&stream, number);
        for (size_t i = 0; i < packets.size(); ++i) {
            ogg_packet packet{packets[i].data(), long(packets[i].size()), i == 0, 0, 0, int64_t(i)};
            ogg_stream_packetin(&stream, &packet);
            // The first packet must have a page to itself, and the last must not stay behind in
            // the buffer; both are flushed. Between them, pages come out only once libogg finds
            // them full enough.
            const bool last = i == 0 || i + 1 == packets.size();
            for (ogg_page page; (last ? ogg_stream_flush(&stream, &page) : ogg_stream_pageout(&stream, &page)) != 0;) {
                // A page points into memory of the stream, so it is copied before the next call to
                // libogg.
                bytes.insert(bytes.end(), page.header, page.header + page.header_len);
                bytes.insert(bytes.end(), page.body, page.body + page.body_len);
            }
        }
        ogg_stream_clear(&stream);
    }
    return bytes;
}

Bytes ogg() { return files::read(test::source() + "/tests/stage/data/bell.ogg"); }

// Counts the events of one dispatcher, so that a test can tell one report from two or none. It has
// to be made before the call that is to be observed.
struct Heard : Object {
    int complete = 0, error = 0;
    std::string text;

    explicit Heard(EventDispatcher* from) : from_(from) {}
    void onMade() override {
        from_->listen(Event::COMPLETE, {this, &Heard::onComplete});
        from_->listen(Event::ERROR, {this, &Heard::onError});
    }
    void onComplete() { ++complete; }
    void onError(ErrorEvent& event) {
        ++error;
        text = event.text;
    }

private:
    // Used only in onMade, to attach the listeners.
    EventDispatcher* from_;
};

// Polls the loop at most 1000 times, then asks once more for the result. The condition is called
// many times, also after it has come true, so it must bear being repeated.
template <class F>
bool waitFor(F&& done) {
    for (int i = 0; i < 1000 && !done(); ++i) Loop::inst().poll(10);
    return done();
}

// Also waits for an error, so that a failed load ends the wait at once and shows its text. The
// sound is returned even then, as EXPECT does not leave the function.
Ref<Sound> loaded(Bytes bytes) {
    auto sound = make<Sound>();
    auto heard = make<Heard>(sound.get());
    sound->load(std::move(bytes));
    EXPECT_EQ(heard->complete, 0) << "nothing is reported inside the call";
    EXPECT_TRUE(waitFor([&] { return heard->complete + heard->error > 0; }));
    EXPECT_EQ(heard->complete, 1) << heard->text;
    return sound;
}

// Moving the clock alone fires nothing; the timers that have become due are run here, within the
// call. Tests call Clock::makeVirtual before they use this.
void pass(double milliseconds) {
    Clock::advance(milliseconds);
    SystemTimer::fireDue();
}

}  // namespace

TEST(Sound, ReadsItsFormats) {
    EXPECT_NEAR(loaded(silence(22050))->length(), 500, 1);
    EXPECT_NEAR(loaded(silence(4000, 8000))->length(), 500, 10);
    // 100 frames last about 2612 ms. The margin of 60 ms is a little more than two frames of 26
    // ms.
    EXPECT_NEAR(loaded(mp3(100))->length(), 100 * 1152 / 44.1, 60);
    EXPECT_NEAR(loaded(notedMp3(100, 130'000))->length(), 100 * 1152 / 44.1, 60);
    EXPECT_NEAR(loaded(ogg())->length(), 500, 10);

    // This one tells of more loops than it has bytes.
    Bytes looped = silence(22050);
    put(looped, "smpl");
    put(looped, 36, 4);
    // Nine fields of 4 bytes make up the 36 announced; the eighth is the number of loops, here
    // about a million with no loop data behind it.
    for (int i = 0; i < 9; ++i) put(looped, i == 7 ? 1 << 20 : 0, 4);
    EXPECT_NEAR(loaded(looped)->length(), 500, 1);
}

TEST(Sound, AToneOfAnotherRateStaysWhole) {
    for (int rate : {32000, 48000, 96000}) {
        // 1000 Hz with a peak of 16000, computed from the sample's number at either rate, so that
        // input and expected output come from the same formula.
        auto tone = [](int sample, int ofRate) { return 16000 * std::sin(2000 * std::numbers::pi * sample / ofRate); };
        auto written = [&](int i) { return static_cast<int16_t>(std::lround(tone(i, rate))); };
        const Bytes heard = readSound(wav(13 * rate, written, rate));
        // The length must match to the frame: converting the rate may neither drop nor add any at
        // the ends.
        ASSERT_EQ(heard.size(), size_t(13 * samples::rate * samples::frameSize)) << rate;
        // Inside samples::rate the name still means the namespace, because a variable is ignored
        // in front of "::".
        const auto* samples = reinterpret_cast<const int16_t*>(heard.data());
        double worst = 0;
        // Leaves out 100 frames at each end, where the sound starts and stops abruptly. In
        // between, the tone changes by up to 2280 from one frame to the next, so the limit of 100
        // already catches a shift of a twentieth of a frame.
        for (int i = 100; i < 13 * samples::rate - 100; ++i)
            worst = std::max(worst, std::abs(samples[2 * i] - tone(i, samples::rate)));
        EXPECT_LT(worst, 100) << rate;
    }
}

TEST(Sound, BrokenBytesEndInOneError) {
    Bytes cutOgg = ogg();
    cutOgg.resize(100);
    Bytes cutHeader = silence(100);
    // Ends inside the format part, before the bits at byte 34.
    cutHeader.resize(30);
    Bytes noise(5000);
    for (size_t i = 0; i < noise.size(); ++i) noise[i] = static_cast<uint8_t>(i * i * 31 + i);
    Bytes badTag = noise;
    std::copy_n("ID3", 3, badTag.begin());
    // Three hours in a few kilobytes.
    Bytes endless = silence(10800, 1);

    // Samples without a channel, a rate, or bits.
    Bytes broken[3] = {silence(100), silence(100), silence(100)};
    std::fill_n(broken[0].begin() + 22, 2, uint8_t(0));
    std::fill_n(broken[1].begin() + 24, 4, uint8_t(0));
    std::fill_n(broken[2].begin() + 34, 2, uint8_t(0));

    // More channels than fit into a byte; a second format part without any, also behind a part of odd length.
    Bytes crowded = silence(100);
    // Together the two bytes say 256 channels, which would become 0 if only the lower byte were
    // kept.
    crowded[23] = 1;
    crowded[22] = 0;
    auto withSecond = [](std::string_view before) {
        Bytes bytes = silence(100);
        // Copies the whole format part, 8 bytes of head and 16 of content. Its byte 10 is byte 22
        // of the file, the number of channels.
        Bytes format(bytes.begin() + 12, bytes.begin() + 36);
        format[10] = 0;
        put(bytes, before);
        bytes.insert(bytes.end(), format.begin(), format.end());
        bytes[4] = static_cast<uint8_t>(bytes.size() - 8);
        return bytes;
    };

    for (Bytes bytes : {Bytes(), Bytes{0xff}, cutOgg, cutHeader, noise, badTag, endless, endlessMp3(), crowdedOgg(),
                        broken[0], broken[1], broken[2], crowded, withSecond(""), withSecond({"LIST\1\0\0\0x", 9}),
                        withSecond({"LIST\1\0\0\0x\0", 10})}) {
        auto sound = make<Sound>();
        auto heard = make<Heard>(sound.get());
        sound->load(bytes);
        // Playing before the load has ended gives a channel that waits. The failure must stop it
        // without an event of its own, and later calls to play still return a channel, only a
        // silent one.
        auto channel = sound->play();
        auto channelHeard = make<Heard>(channel.get());
        ASSERT_TRUE(waitFor([&] { return heard->error > 0; })) << bytes.size();
        // Gives a second error the chance to arrive before the count is checked.
        for (int i = 0; i < 3; ++i) Loop::inst().poll(1);
        EXPECT_EQ(heard->error, 1);
        EXPECT_EQ(heard->complete, 0);
        EXPECT_FALSE(heard->text.empty());
        EXPECT_FALSE(channel->playing());
        EXPECT_EQ(channelHeard->complete + channelHeard->error, 0);
        EXPECT_FALSE(sound->play()->playing());
    }
}

// Each would keep the decoder busy for long if there were a little more of it.
TEST(Sound, RefusesWhatIsMuchWorkForItsSize) {
    // This setup is shared by the stream that must be accepted and by two that must be refused, so
    // those differ only in channels, blocks and streams.
    const std::string plain =
        "05766f726269730042435601000200000000000000100000200000000000000000000000000000000000000000"
        "020000000000010000000002";
    Bytes falsePages;
    for (int i = 0; i < 15000; ++i) put(falsePages, "OggS\xff\xff\xff\xff");
    // An Ogg page has at most 27 + 255 + 255 * 255 = 65307 bytes, so 66000 are enough for any
    // claim. The real sound behind them would be found by a reader that went on searching.
    falsePages.resize(falsePages.size() + 66000);  // what the last of them claim
    const Bytes bell = ogg();
    falsePages.insert(falsePages.end(), bell.begin(), bell.end());

    const std::pair<const char*, Bytes> files[] = {
        {"many blocks", silentOgg(plain, 8, 950)},
        {"many streams", silentOgg(plain, 1, 2, 100)},
        {"what looks like pages", falsePages},
        {"a floor of the first kind",
         silentOgg("05766f726269730142435601000200000000424356010002000000100000000001000060400000000000f82762"
                   "fdff37c8200000000000000000000000000000000000000000800000000000400000000080",
                   1, 2)},
        {"three pairs of two channels",
         silentOgg("05766f726269730042435601000200000000000000100000200000000000000000000000000000000040011500"
                   "00800000000000400000000080",
                   2, 2)},
        {"a large table for each residue",
         silentOgg("05766f72626973004243560f000080001d00200000004000000002000000000000000000008000000000000000"
                   "00000000000020000000000000000000000000000010",
                   1, 50)},
        {"four million codes behind an empty book",
         silentOgg("05766f726269730242435601000200000000424356010000000080d0905500000000d00a000004000000080000"
                   "100000000000000000000000000000000000000000010000000080000000000001",
                   1, 2)},
    };
    // As long as five minutes of silence in stereo.
    EXPECT_FALSE(readSound(silentOgg(plain, 8, 850)).empty());
    for (const auto& [name, bytes] : files) EXPECT_THROW(readSound(bytes), Error) << name;
}

TEST(Sound, ChannelsEndByTheClockAlsoWithoutADevice) {
    for (const char* driver : {"dummy", "no such driver"}) {
        setenv("SDL_AUDIODRIVER", driver, 1);
        Clock::makeVirtual();
        auto sound = loaded(silence(44100));
        // Each run starts at the offset, and repeats count the runs after the first: 3 * (1000 -
        // 400) = 1800 ms. The checks below stand at 1791 and 1801 ms.
        auto twice = sound->play({.offset = 400, .repeats = 2});
        auto twiceHeard = make<Heard>(twice.get());
        auto once = sound->play();
        auto onceHeard = make<Heard>(once.get());
        auto stopped = sound->play();
        auto stoppedHeard = make<Heard>(stopped.get());
        // An offset behind the end leaves nothing to play, so the channel completes at once
        // whatever its repeats.
        auto beyond = sound->play({.offset = 5000, .repeats = 9});
        auto beyondHeard = make<Heard>(beyond.get());

        pass(1);
        EXPECT_EQ(beyondHeard->complete, 1);
        stopped->stop();
        EXPECT_FALSE(stopped->playing());
        pass(990);
        EXPECT_EQ(onceHeard->complete, 0);
        pass(10);
        EXPECT_EQ(onceHeard->complete, 1);
        pass(790);
        EXPECT_EQ(twiceHeard->complete, 0);
        EXPECT_TRUE(twice->playing());
        pass(10);
        EXPECT_EQ(twiceHeard->complete, 1);
        EXPECT_FALSE(twice->playing());
        pass(40000);  // the device is closed by now, and opens again
        EXPECT_TRUE(sound->play()->playing());
        pass(2000);
        pass(40000);
        // None of the channels may report a second time, even after the device was closed and
        // opened again.
        EXPECT_EQ(twiceHeard->complete + onceHeard->complete + beyondHeard->complete, 3);
        EXPECT_EQ(stoppedHeard->complete, 0);
    }
}

TEST(Sound, LivesWhileItLoadsAndPlaysAndNoLonger) {
    Clock::makeVirtual();
    // Static, because the listener is made from a plain function pointer and so can't capture
    // anything.
    static int ended = 0;
    auto playAndForget = [] {
        auto sound = make<Sound>();
        sound->load(silence(4410));
        sound->play()->listen(Event::COMPLETE, Listener(+[](Event&) { ++ended; }));
    };
    size_t before = 0;
    for (int round = 1; round <= 2; ++round) {
        playAndForget();
        // No timer is set until the sound is decoded and the end of its channel is known, so a
        // finite due time shows that playing has begun. The test holds no reference by which it
        // could ask.
        ASSERT_TRUE(waitFor([] { return !std::isinf(SystemTimer::nextDue()); }));
        pass(200);
        EXPECT_EQ(ended, round);
        // The first round may create objects that stay for good, so the count is taken after it,
        // and the second must leave no more.
        if (round == 1) before = Object::living();
    }
    EXPECT_EQ(Object::living(), before);
}

TEST(Sound, LetsGoOfWhatWasPlayedLongestAgo) {
    // Room for two decoded sounds (352,800 bytes) but not for three (529,200).
    Sound::mostMemory = 500'000;
    const Bytes second = silence(44100);  // 176,400 bytes once it is decoded
    auto heard = loaded(second), old = loaded(second);
    // Makes this sound the one played last and keeps it playing, so the next load has to drop the
    // other.
    auto channel = heard->play({.repeats = 99});
    auto next = loaded(second);
    EXPECT_TRUE(old->letGo());
    EXPECT_FALSE(old->play()->playing());
    EXPECT_FALSE(heard->letGo() || next->letGo());
    EXPECT_TRUE(channel->playing());

    // No room while two are heard.
    next->play({.repeats = 99});
    auto refused = make<Sound>();
    auto told = make<Heard>(refused.get());
    refused->load(second);
    ASSERT_TRUE(waitFor([&] { return told->complete + told->error > 0; }));
    EXPECT_EQ(told->error, 1);
    channel->stop();
    // With its channel stopped, the first sound may be dropped, which makes the room that was
    // refused just before.
    old->load(second);
    EXPECT_TRUE(old->play()->playing());
    EXPECT_TRUE(waitFor([&] { return old->length() > 0; }));
    EXPECT_TRUE(heard->letGo());
}

TEST(Sound, ComesFromAnAddress) {
    auto sound = make<Sound>();
    auto heard = make<Heard>(sound.get());
    sound->load(files::addressOf(test::source() + "/tests/stage/data/bell.ogg"));
    auto channel = sound->play();
    ASSERT_TRUE(waitFor([&] { return heard->complete + heard->error > 0; }));
    EXPECT_EQ(heard->text, "");
    EXPECT_NEAR(sound->length(), 500, 10);
    EXPECT_TRUE(channel->playing());

    sound->load("file:///no/such/sound.mp3");
    // The listener still has the completion of the first load, so only the error count can show
    // that the second has ended.
    ASSERT_TRUE(waitFor([&] { return heard->error > 0; }));
    for (int i = 0; i < 3; ++i) Loop::inst().poll(1);
    EXPECT_EQ(heard->error, 1);
    EXPECT_EQ(heard->complete, 1);
    EXPECT_EQ(sound->length(), 0);
}

TEST(Sound, ClosingALoadIsSilent) {
    auto sound = make<Sound>();
    auto heard = make<Heard>(sound.get());
    sound->load(silence(100));
    auto channel = sound->play();
    EXPECT_TRUE(channel->playing());
    sound->close();
    EXPECT_FALSE(channel->playing());
    // Gives the closed load time to finish, so that a late report would be counted.
    for (int i = 0; i < 10; ++i) Loop::inst().poll(5);
    EXPECT_EQ(heard->complete + heard->error, 0);
}

// What reaches the device, written to a file by a driver made for that.
TEST(Sound, OffsetRepeatsVolumeAndPanAreHeard) {
    // The process number keeps test runs at the same time from writing to one file.
    std::string path = testing::TempDir() + "heard." + std::to_string(getpid());
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "2", 1);
    // Four steps of 100 ms: 1000, 2000, 3000, 4000.
    auto sound = loaded(wav(4 * 4410, [](int i) { return static_cast<int16_t>(1000 * (1 + i / 4410)); }));
    // Starts at the third step and plays it and the fourth twice. Half the volume makes 1500 and
    // 2000 of them, and full pan leaves the right side undiminished.
    sound->play({.offset = 200, .repeats = 1, .volume = 0.5, .pan = 1});

    // The value and length of each stretch on the right; the left stays silent.
    std::vector<std::pair<int, int>> steps;
    // Reads the growing file from its start each time, so the list is cleared first. A frame that
    // is only partly written fails the read and is left for the next round.
    auto listen = [&] {
        std::ifstream file(path, std::ios::binary);
        steps.clear();
        for (int16_t frame[2]; file.read(reinterpret_cast<char*>(frame), sizeof frame);) {
            EXPECT_EQ(frame[0], 0);
            if (steps.empty() || steps.back().first != frame[1]) steps.push_back({frame[1], 0});
            ++steps.back().second;
        }
        // Silence, four steps, and the start of what follows: only a sixth stretch proves that the
        // fifth is complete.
        return steps.size() >= 6;
    };
    EXPECT_TRUE(waitFor(listen));
    // Comes before the assertion, which would leave the test and the file behind.
    unlink(path.c_str());
    ASSERT_GE(steps.size(), 6u);
    EXPECT_EQ(steps[0].first, 0);
    for (int i = 1; i <= 4; ++i) {
        EXPECT_NEAR(steps[i].first, i % 2 ? 1500 : 2000, 20);
        // An exact count shows that no frame is lost or doubled where one run passes into the
        // next.
        EXPECT_EQ(steps[i].second, 4410);
    }
}
