/*
 * Finds clicks in the recorded output and compares their place with the position that the
 * transport reports. A test opens a song, brings it into the state of interest, calls
 * StartRecording, plays on, and then calls AssertClicksAt. That check must follow the playing
 * directly, because it relates the transport's present position to the mixer's present frame and
 * works out from there where earlier clicks should be. _transport and _firstFrame carry the state
 * between these steps.
 */
using Modules.Content.Music;
using Support.Sounds;

namespace Audio.Tests;

/// <summary>Compares the position of a song with the samples that the loudspeaker plays.</summary>
public sealed class SongTimingTests : SongTest
{
    private const int FrameSamples = Mixer.Rate / 60;
    private const int Millisecond = Mixer.Rate / 1000;

    private static readonly float[] CountIn = Clicks.Load("count-in"), Accent = Clicks.Load("accent");

    private ITransportControl? _transport;
    private long _firstFrame;

    private ITransportControl Transport => _transport ?? throw new InvalidOperationException("No song is open.");

    private ISongStream Stream => Assert.IsType<AudioSession>(Transport).CurrentStream;

    /// <summary>The index of the sample that is heard in the current frame.</summary>
    private double Now =>
        Host.Stage.Mixer.NextFrame - FrameSamples - _firstFrame - Host.Stage.Mixer.LatencySeconds * Mixer.Rate;

    /// <summary>Converts a bar to seconds at the song's normal speed.</summary>
    private double SecondOf(double bar) =>
        Structure.Clock[(int)bar] + bar % 1 * (Structure.Clock[(int)bar + 1] - Structure.Clock[(int)bar]);

    /// <summary>
    /// Both lines belong together, since index 0 of the new list has to be the mixer's frame
    /// _firstFrame.
    /// </summary>
    private void StartRecording()
    {
        Host.PlayedSamples = [];
        _firstFrame = Host.Stage.Mixer.NextFrame;
    }

    /// <summary>Checks that the clicks of these bars are heard at the song's position.</summary>
    private void AssertClicksAt(float[] click, IEnumerable<double> bars)
    {
        var start = Structure.SongStartBarIndex;
        // Position counts from the song's first bar, the clock from the start of the recording, so
        // the start bar is added. This also keeps the count-in, at bars below 0, within the clock.
        var (at, second) = (Now, SecondOf(start + Transport.Position));
        foreach (var bar in bars)
        {
            // The distance is in seconds at normal speed, so it is divided by the speed: a click 2
            // seconds back is 2.35 seconds back at 0.85. The sound found there may be off by one
            // millisecond.
            var expected = at + (SecondOf(start + bar) - second) / Stream.Speed * Mixer.Rate;
            Assert.Equal(
                expected, Clicks.Find(click, Host.PlayedSamples ?? [], (int)expected, 25 * Millisecond), (double)Millisecond);
        }
    }

    [Theory]
    [InlineData("101", SongStreamVersion.PracticeFull, 1)]
    [InlineData("101", SongStreamVersion.PracticeFull, 0.85)]
    [InlineData("101", SongStreamVersion.PracticeFull, 0.7)]
    [InlineData("102", SongStreamVersion.PracticeFull, 1)]
    [InlineData("103", SongStreamVersion.PracticeFull, 0.7)]
    [InlineData("102", SongStreamVersion.Metronome, 0.85)]
    [InlineData("103", SongStreamVersion.Metronome, 1)]
    [InlineData("101", SongStreamVersion.PracticeFull, 1, 0.25)]
    [InlineData("102", SongStreamVersion.Metronome, 0.85, 0.25)]
    public void TheCountInAndEachBarSoundOnTime(string song, SongStreamVersion version, double speed, double delay = 0)
    {
        // Wireless headphones have a long latency.
        Host.Stage.Mixer.LatencySeconds = delay;
        _transport = Open(version, song);
        ChangeTempo(_transport, (float)(_transport.Tempo * speed));
        // The tempo change loads another recording, so the speed can be checked and the recording
        // started only after that.
        Host.StepUntil(() => !_transport.IsLoading);
        Assert.Equal(speed, Stream.Speed, 0.001);
        StartRecording();
        _transport.Counting = true;
        Host.PlayUntil(_transport, 4.2f);
        var beats = Metre.Beats;
        // Spreads the count-in over the bar before the song: four beats give -1, -0.75, -0.5 and
        // -0.25, three give -1, -2/3 and -1/3.
        AssertClicksAt(CountIn, Enumerable.Range(0, beats).Select(beat => (double)beat / beats - 1));
        AssertClicksAt(Accent, [0, 1, 2, 3, 4]);
    }

    [Theory]
    [InlineData(SongStreamVersion.BandFull, SongStreamVersion.PracticeFull, 1)]
    [InlineData(SongStreamVersion.PracticeFull, SongStreamVersion.PracticeFull, 0.7)]
    [InlineData(SongStreamVersion.PracticeFull, SongStreamVersion.Metronome, 0.85)]
    [InlineData(SongStreamVersion.Metronome, SongStreamVersion.PracticeFull, 1)]
    public void AnotherRecordingContinuesAtTheSamePosition(
        SongStreamVersion before, SongStreamVersion after, double speed)
    {
        _transport = Open(before);
        _transport.Transporting = true;
        Host.PlayUntil(_transport, 2.4f);
        var position = _transport.Position;
        if (after != before)
            _transport.ChangeVersion(after);
        ChangeTempo(_transport, (float)(88 * speed));
        // The position must be exactly the same while the new recording loads, and may shift by
        // 0.02 bars once it has taken over.
        Assert.Equal(position, _transport.Position);
        Host.StepUntil(() => !_transport.IsLoading);
        Assert.Equal(position, _transport.Position, 0.02);
        StartRecording();
        Host.PlayUntil(_transport, 5.2f);
        Assert.Equal(((int)after, speed), (_transport.Version, Math.Round(Stream.Speed, 2)));
        // Recording began after bar 2.4, so bar 3 is the first whose accent can be found.
        AssertClicksAt(Accent, [3, 4, 5]);
    }

    [Fact]
    public void ChangingTheTempoDuringTheCountInRestartsIt()
    {
        _transport = Open(SongStreamVersion.PracticeFull);
        _transport.Counting = true;
        // 70 frames are about 1.2 seconds, less than half of a bar at 88 beats per minute. The
        // four clicks expected below therefore prove that the count-in began anew.
        Host.Step(70);
        ChangeTempo(_transport, 62);
        Host.StepUntil(() => !_transport.IsLoading);
        Assert.True(_transport.Counting);
        StartRecording();
        Host.PlayUntil(_transport, 1.2f);
        AssertClicksAt(CountIn, [-1, -0.75, -0.5, -0.25]);
        AssertClicksAt(Accent, [0, 1]);
    }

    /// <summary>Covers a window that was minimised, and a frame that took long.</summary>
    [Theory]
    [InlineData(SongStreamVersion.PracticeFull, false)]
    [InlineData(SongStreamVersion.Metronome, true)]
    public void PositionAndSoundStayInSyncAfterAnInterruption(SongStreamVersion version, bool isAway)
    {
        _transport = Open(version);
        _transport.Transporting = true;
        Host.PlayUntil(_transport, 1.3f);
        if (isAway)
        {
            Host.Pause();
            Host.Step(40);
            Assert.True(Host.Stage.IsPaused && !Host.IsOutputRunning);
            Host.Resume();
        }
        else
        {
            Host.Time.Advance(TimeSpan.FromSeconds(0.7));
        }

        // Neither interruption may move the song on. The 0.7 seconds alone would be 0.26 bars,
        // which would bring the position to about 1.56.
        Assert.InRange(_transport.Position, 1.3f, 1.4f);
        Host.Step(2);
        StartRecording();
        Host.PlayUntil(_transport, 4.2f);
        AssertClicksAt(Accent, [2, 3, 4]);
    }
}
