/*
 * Runs songs through the chord tracker with computed sound in place of a microphone, and compares
 * the chords it counted with the chords that were due. Each test hands Play a function that makes
 * the learner's sound, from synthetic strums, a packaged recording or mere noise. Play opens the
 * song, connects scheduler and tracker, plays a lead of room noise up to position 0 and then the
 * learner's sound over the first bars. The strums are laid out by the same Structure that the song
 * is played by, so sound and song have to begin at the same bar.
 */
using Modules.Content.Music;
using Orvo.Music.Instrument;
using Support.Sounds;
using Tirro.Model;
using Tirro.PlayAlong;

namespace Playing.Tests;

/// <summary>Plays along with songs, by a synthetic ukulele.</summary>
public sealed class PlayAlongTests : SongTest
{
    private const int Bars = 12;

    /// <summary>A time in seconds that is longer than any sound in these tests.</summary>
    private const double LongestSound = 40;

    /// <summary>Room noise, shared by all tests.</summary>
    private static readonly float[] RoomNoise = Noise.Pink(LongestSound, 1);

    /// <summary>The decoded recordings, shared by all tests.</summary>
    private static readonly Dictionary<string, float[]> Recordings = [];

    /// <summary>
    /// This tracker is both the object under test and the source of the pitches that are strummed.
    /// </summary>
    private readonly KaraokeChordTracker _tracker = new() { LowNoteLimit = 60, HighNoteLimit = 76 };
    private readonly StringInstrumentDefinition _ukulele = new();
    /// <summary>
    /// Strums by chord name. The name is the only key, so a chord keeps the length of the first bar
    /// it was strummed in. xUnit makes a new instance for each test case, so nothing is carried
    /// from one song to another.
    /// </summary>
    private readonly Dictionary<string, float[]> _strums = [];

    /// <summary>
    /// The ukulele reads its chords before the tracker receives it, because the tracker is asked
    /// for the pitches of a chord as soon as strums are made.
    /// </summary>
    public PlayAlongTests()
    {
        Modules.Audio.Cairnel.Begin();
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        _ukulele.Init(File.ReadAllText(Path.Combine(Folders.Packaged, "music", "chords-standard.xml")));
        _tracker.SetInstrumentDefinition(_ukulele);
    }

    /// <summary>Plays the first bars of a song, while the microphone hears the learner.</summary>
    private ChordHistoryDatapoint Play(
        string song, Func<float[]> learner, double room = 0.0005,
        SongStreamVersion version = SongStreamVersion.PracticeFull, double loudspeaker = 0, double late = 0.05,
        bool countsIn = false)
    {
        // The song is opened before learner is called, since the functions passed in read
        // Structure to find bars and times.
        var transport = Open(version, song);
        Show(new SceneObject("Tracker") { _tracker });
        _tracker.Begin(song);
        // The callback is in place before Content is set, so that a chord entered at once would
        // also become the tracker's target.
        KaraokeChordScheduler scheduler = new() { OnDidEnterChord = chord => _tracker.SetTargetChord(chord.Id) };
        scheduler.Content = new KaraokeContent(
            song, new SongStructureProvider(Structure, Metre).Sections, transport, transport.Tempo, Metre);
        var sound = learner();
        transport.Counting = countsIn;
        transport.Transporting = !countsIn;
        // The lead ends at position 0, wherever the ten seconds of noise have got to, and the
        // learner's sound then starts from its first sample. Taking a range of an array copies it,
        // so a loudspeaker mixed into the lead doesn't change the shared RoomNoise.
        PlayUntil(transport, 0, RoomNoise[..(10 * Sound.Rate)].WithGain(room), loudspeaker, late);
        // Plays until the last chord is recorded.
        PlayUntil(transport, Bars - 0.05f, sound, loudspeaker, late);
        return _tracker.CurrentChordDatapoint;
    }

    /// <summary>Plays the song up to a position. The microphone hears the learner and, without headphones, the
    /// loudspeaker.</summary>
    private void PlayUntil(
        ITransportControl transport, float position, float[] learner, double loudspeaker, double late)
    {
        Host.PlayIntoMicrophone(learner);
        if (loudspeaker == 0)
        {
            Host.PlayUntil(transport, position);
            return;
        }

        List<float> played = Host.PlayedSamples = [];
        // The index in the learner's sound at which the loudspeaker is first heard. It goes on
        // from pass to pass, but starts anew with each call.
        var at = (int)(late * Sound.Rate);
        // Each pass asks only for the position already reached, so it relies on the host moving on
        // a little. What was played in that time is then mixed into the array the microphone was
        // given, ahead of the part still to be heard.
        while (transport.Position <= position)
        {
            Host.PlayUntil(transport, transport.Position);
            // The samples alternate between two channels, whose mean is added. With a loudspeaker
            // of 0.3, the pair 0.4 and 0.2 adds 0.09. What would fall behind the end of the
            // learner's sound is dropped.
            for (var i = 0; i < played.Count && at < learner.Length; i += 2)
                learner[at++] += (float)(loudspeaker * (played[i] + played[i + 1]) / 2);
            played.Clear();
        }
    }

    /// <summary>
    /// Makes one sound for all bars, with faint room noise beneath, and adds a strum wherever the
    /// song has a chord. The function may replace the chord by another to let the learner play
    /// wrongly.
    /// </summary>
    private float[] RecordStrumming(Func<string, string> choose)
    {
        var start = Structure.SongStartBarIndex;
        var seconds = Structure.Clock[start + Bars] - Structure.Clock[start];
        var sound = RoomNoise[..(int)(seconds * Sound.Rate)].WithGain(0.0005);
        for (var bar = start; bar < start + Bars; bar++)
        {
            foreach (var chord in Structure.Structure[bar].Elements)
            {
                if (chord is { Type: SongStructure.ElementType.Chord, Content: { } name })
                {
                    var length = Structure.Clock[bar + 1] - Structure.Clock[bar];
                    // Start is a share of the bar. If the song starts at 2 s, a chord at 0.5 in a
                    // bar from 6 s to 8 s is strummed at 6 + 0.5 * 2 - 2 = 5 s.
                    var second = Structure.Clock[bar] + chord.Start * length - Structure.Clock[start];
                    sound.Add(RecordStrumming(choose(name), length), second);
                }
            }
        }

        return sound;
    }

    private float[] RecordStrumming(string chord, double seconds)
    {
        if (_strums.TryGetValue(chord, out var known))
            return known;
        int[] notes = [.. _tracker.GetPitchesForChord(chord)];
        // The loop below fades the last twentieth of a second to zero: the last sample is
        // multiplied by 0, the one 10 ms before it by 0.2. A strum must therefore last at least
        // that long.
        var strum = Strum.Play(notes, new NylonStrings(1).Play, seconds, _strums.Count);
        // The hand damps the strings before the next chord.
        for (var i = 0; i < Sound.Rate / 20; i++)
            strum[^(i + 1)] *= i / (Sound.Rate / 20f);
        return _strums[chord] = strum;
    }

    /// <summary>Returns the recording from the first bar on.</summary>
    private float[] Recording(string song, string version)
    {
        var path = $"songs/{song}/{version}-100.ogg";
        if (!Recordings.TryGetValue(path, out var known))
        {
            Recordings[path] = known =
                PackagedRecording.ReadLeftChannel(
                    path, 0.25 + Structure.Clock[Structure.SongStartBarIndex], LongestSound);
        }

        return known;
    }

    /// <summary>
    /// Scales the recording to the given RMS level and adds it to the sound in place. A recording
    /// with an RMS of 0.1 gets a gain of 0.04 for a level of 0.004.
    /// </summary>
    private float[] WithLeak(float[] sound, string song, double level)
    {
        var recording = Recording(song, "BandFull");
        sound.Add(recording, gain: level / Sound.Rms(recording));
        return sound;
    }

    /// <summary>Uses the song's recording as the learner's ukulele. The application doesn't play it meanwhile, or it
    /// would cancel the learner as its own echo.</summary>
    [Fact]
    public void CountsTheChordsOfThePracticeRecording()
    {
        var played = Play(
            "101", () => Recording("101", "PracticeFull"), version: SongStreamVersion.Metronome);
        // The arrays of a datapoint belong together by index, so equal arrays mean that each chord
        // was heard as often as it was due.
        Assert.Equal(["C", "G7"], played.labels);
        Assert.Equal(played.totalChords, played.repetitions);
    }

    [Theory]
    [InlineData("101")]
    [InlineData("102")]
    [InlineData("103")]
    public void CountsEveryStrummedChord(string song)
    {
        var played = Play(song, () => RecordStrumming(static chord => chord));
        Assert.Equal(played.totalChords, played.repetitions);
        // Without this, a song in which no chord was due would pass as well.
        Assert.InRange(played.totalChords.Sum(), Bars, 2 * Bars);
    }

    /// <summary>The song leaks out of the headphones. For comparison, a strum has a level of 0.07.</summary>
    [Theory]
    [InlineData("101", 0.0005)]
    [InlineData("102", 0.001)]
    [InlineData("103", 0.002)]
    [InlineData("101", 0.004)]
    [InlineData("102", 0.004)]
    [InlineData("103", 0.004)]
    [InlineData("101", 0.001, 0.00005)]
    [InlineData("102", 0.002, 0.00005)]
    [InlineData("103", 0.002, 0.00005)]
    [InlineData("101", 0.004, 0.00005)]
    public void CountsNoChordFromALeakingSong(string song, double leak, double room = 0.0005)
    {
        var played = Play(
            song, () => WithLeak(RoomNoise.WithGain(room), song, leak), room, SongStreamVersion.BandFull);
        Assert.All(played.repetitions, static count => Assert.Equal(0, count));
    }

    [Theory]
    [InlineData("101", 0.004)]
    [InlineData("102", 0.008)]
    [InlineData("103", 0.004)]
    public void CountsEveryStrummedChordOverALeakingSong(string song, double leak)
    {
        // Unlike the other tests, this one starts the song by its count-in.
        var played = Play(
            song, () => WithLeak(RecordStrumming(static chord => chord), song, leak),
            version: SongStreamVersion.BandFull, countsIn: true);
        Assert.Equal(played.totalChords, played.repetitions);
    }

    [Theory]
    [InlineData("101")]
    [InlineData("102")]
    [InlineData("103")]
    [InlineData("101", 1.2)]
    [InlineData("103", 0.6, 2)]
    public void CountsHardlyAnyChordFromALoudspeaker(string song, double late = 0.05, int most = 1)
    {
        // The learner is silent here, so whatever is counted comes from the loudspeaker. The limit
        // applies to the sum over all chords.
        var played = Play(
            song, () => RoomNoise.WithGain(0.0005), version: SongStreamVersion.BandFull, loudspeaker: 0.3, late: late);
        Assert.InRange(played.repetitions.Sum(), 0, most);
    }

    [Theory]
    [InlineData("101")]
    [InlineData("103")]
    public void CountsStrummedChordsBesideALoudspeaker(string song)
    {
        var played = Play(
            song, () => RecordStrumming(static chord => chord), version: SongStreamVersion.BandFull, loudspeaker: 0.3);
        // One strum may be missed, but none may be counted beyond those that were due.
        Assert.InRange(played.repetitions.Sum(), played.totalChords.Sum() - 1, played.totalChords.Sum());
    }

    [Theory]
    [InlineData("101")]
    [InlineData("102")]
    [InlineData("103")]
    public void CountsNoChordIfAnotherIsStrummed(string song)
    {
        // This holds only for songs that have no Bb in their first bars.
        var played = Play(song, () => RecordStrumming(static _ => "Bb"));
        Assert.All(played.repetitions, static count => Assert.Equal(0, count));
    }
}
