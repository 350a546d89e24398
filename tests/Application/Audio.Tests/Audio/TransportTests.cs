/*
 * Drives songs through the transport and checks its position, tempo, events and sound. Play opens
 * a version and notes the transport's events in _events, and Onsets finds the beginnings of sounds
 * in what the host recorded. Tests that listen replace Host.PlayedSamples right before the part of
 * interest, so earlier sound isn't measured. Some tests open a second transport by OpenAgain to
 * check that the first one no longer has an effect on it. Positions are in bars, and the song has
 * 88 beats per minute with four beats to a bar, so 60 frames make 88/240 of a bar.
 */
using Modules.Audio.Player;
using Modules.Content.Music;

namespace Audio.Tests;

/// <summary>Plays songs, and checks the position, the tempo and the sound.</summary>
public sealed class TransportTests : SongTest
{
    private readonly List<string> _events = [];

    private ITransportControl Play(SongStreamVersion version)
    {
        var transport = Open(version);
        // The listeners are added before the transport starts, so the list begins with the first
        // event.
        transport.OnBeginCounting += _ => _events.Add("count");
        transport.OnEndCounting += _ => _events.Add("counted");
        transport.OnWillBeginTransport += () => _events.Add("will begin");
        transport.OnDidBeginTransport += () => _events.Add("began");
        transport.OnDidEndTransport += () => _events.Add("ended");
        return transport;
    }

    /// <summary>Returns the seconds at which sound begins after silence.</summary>
    private static List<double> Onsets(List<float> samples)
    {
        // A window is 5 milliseconds long. It takes twice as many samples because the two channels
        // are interleaved, which is also why the start is halved below.
        const int step = Mixer.Rate / 200;
        List<double> onsets = [];
        var level = 0f;
        for (var start = 0; start + 2 * step <= samples.Count; start += 2 * step)
        {
            var loudest = samples.Skip(start).Take(2 * step).Max(Math.Abs);
            // A sound counts as new if it exceeds 0.05 and four times the fading level. After a
            // peak of 0.8, a sound of 0.4 counts once the level is below 0.1, which takes 13
            // windows or 65 milliseconds.
            if (loudest > 0.05f && loudest > 4 * level)
                onsets.Add(start / 2 / (double)Mixer.Rate);
            // The level rises at once but falls by only 15 percent per window, so a note that
            // rings on isn't counted again.
            level = Math.Max(loudest, 0.85f * level);
        }

        return onsets;
    }

    [Fact]
    public void TheCountInLeadsIntoTheSongOnTheBeat()
    {
        var transport = Play(SongStreamVersion.BandFull);
        Host.PlayedSamples = [];
        transport.Counting = true;
        Host.StepUntil(() => transport.Transporting);
        // The song begins before the count-in reports its end.
        Assert.Equal(["count", "will begin", "began", "counted"], _events);
        // 20 frames are a third of a second, less than a beat of 0.68 seconds, so the band's first
        // note is heard but not its second beat.
        Host.Step(20);
        var onsets = Onsets(Host.PlayedSamples);
        Assert.Equal(5, onsets.Count);
        // Four count-in clicks and the band's first note, one beat apart.
        Assert.All(onsets.Zip(onsets.Skip(1)),
            static pair => Assert.Equal(60 / 88.0, pair.Second - pair.First, 0.025));
    }

    [Fact]
    public void ChangingTempoOrVersionKeepsThePosition()
    {
        var transport = Play(SongStreamVersion.PracticeFull);
        transport.Transporting = true;
        Host.PlayUntil(transport, 1.5f);
        ChangeTempo(transport, 60);
        Assert.InRange(transport.Position, 1.5f, 1.55f);
        Host.WaitUntil(() => !transport.IsLoading);
        // 60 was requested, but the recording at 70 percent is used: 0.7 * 88 = 61.6, shown as 62.
        // The clicks below are measured against the unrounded 61.6.
        Assert.Equal(62, transport.Tempo);
        Host.Step(30);
        Assert.InRange(transport.Position, 1.55f, 1.8f);
        transport.ChangeVersion(SongStreamVersion.Metronome);
        Host.StepUntil(() => !transport.IsLoading);
        Host.PlayedSamples = [];
        Host.PlayUntil(transport, 3.1f);
        Assert.Equal((int)SongStreamVersion.Metronome, transport.Version);
        var clicks = Onsets(Host.PlayedSamples);
        Assert.True(clicks.Count > 3);
        // The distance proves that the changed tempo also applies to the version chosen
        // afterwards.
        Assert.All(clicks.Zip(clicks.Skip(1)), static pair => Assert.Equal(60 / 61.6, pair.Second - pair.First, 0.03));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(9.3f)]
    public void TheMetronomeKeepsItsBeatAfterAJump(float position)
    {
        var transport = Play(SongStreamVersion.Metronome);
        transport.Transporting = true;
        Host.PlayUntil(transport, 6.1f);
        MoveTo(transport, position);
        Host.PlayedSamples = [];
        Host.Step(150);
        var clicks = Onsets(Host.PlayedSamples);
        // The first onset is left out of the measurement, as it is closest to the jump. 150 frames
        // are 2.5 seconds or 3.7 beats, hence three or four clicks.
        Assert.Equal(60 / 88.0, clicks[2] - clicks[1], 0.03);
        Assert.InRange(clicks.Count, 3, 4);
    }

    [Fact]
    public void StopsAtTheEndOfTheSongAndWhenCancelled()
    {
        var transport = Play(SongStreamVersion.BandNoVocals);
        transport.Transporting = true;
        // Starts shortly before the end, so that the song stops by itself.
        MoveTo(transport, transport.Duration - 0.2f);
        Host.StepQuicklyUntil(() => !transport.Transporting);
        Assert.Equal(["will begin", "began", "ended"], _events);
        MoveTo(transport, 3);
        transport.Transporting = true;
        Host.PlayUntil(transport, 3.1f);
        Token.Cancel();
        Host.PlayedSamples = [];
        Host.Step(30);
        // A fifth of the rate is 0.1 seconds of interleaved stereo. The sound may take that long
        // to end, and must be exactly silent afterwards.
        Assert.All(Host.PlayedSamples.Skip(Mixer.Rate / 5), static sample => Assert.Equal(0, sample));
    }

    [Fact]
    public void TheLastOfSeveralQuickVersionChangesWins()
    {
        var transport = Play(SongStreamVersion.BandFull);
        transport.Transporting = true;
        Host.PlayUntil(transport, 1.5f);
        transport.ChangeVersion(SongStreamVersion.Metronome);
        // Two frames later the first change has been requested, and the second must replace it.
        Host.Step(2);
        transport.ChangeVersion(SongStreamVersion.PracticeFull);
        Host.StepUntil(() => Position() > 1.9f);
        Assert.Equal((int)SongStreamVersion.PracticeFull, transport.Version);

        // Checks the range at each poll, so a jump in the position while loading is noticed, not
        // only a wrong position at the end.
        float Position()
        {
            Assert.InRange(transport.Position, 1.5f, 2.1f);
            return transport.Position;
        }
    }

    [Fact]
    public void ReleasingTheOldTransportDoesNotStopTheNewOne()
    {
        var former = Play(SongStreamVersion.BandFull);
        former.Transporting = true;
        Host.Step(20);
        var next = OpenAgain(SongStreamVersion.PracticeFull, Structure);
        MoveTo(next, 2);
        next.Transporting = true;
        Host.StepUntil(() => next.Position > 2.1f);
        var position = next.Position;
        // The former transport is both stopped and released while the next one plays, which must
        // advance by a whole second's worth of bars.
        former.Transporting = false;
        Engine.ReleaseTransport(former);
        Host.Step(60);
        Assert.Equal(position + 88 / 240.0, next.Position, 0.02);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void StopsWhenTheNewRecordingCannotBeDecoded(bool isCounting)
    {
        var transport = Play(SongStreamVersion.BandFull);
        // Served before the tempo change, so that the recording for 70 percent is the one that
        // can't be decoded.
        Serve("songs/101/BandFull-70.ogg", "no sound");
        transport.Counting = isCounting;
        transport.Transporting = !isCounting;
        Host.Step(20);
        // Taken before the change: the failure must leave the position where it was and be
        // reported once.
        var position = transport.Position;
        var missing = 0;
        ((AudioSession)transport).OnRecordingMissing = () => missing++;
        ChangeTempo(transport, 62);
        Host.StepUntil(() => !transport.IsLoading);
        Assert.False(transport.Transporting || transport.Counting);
        Assert.Equal(isCounting ? "counted" : "ended", _events[^1]);
        Assert.Equal((1, position), (missing, transport.Position));
        // The recording becomes available.
        Serve("songs/101/BandFull-70.ogg", File.ReadAllBytes(
            Path.Combine(Folders.Packaged, "songs", "101", "BandFull-70.ogg")));
        // The same transport plays again without another tempo change. The count of 1 and the
        // tempo of 62 show that the wanted tempo was kept and the good recording loaded.
        MoveTo(transport, 3);
        transport.Transporting = true;
        Host.PlayUntil(transport, 3.1f);
        Assert.Equal((1, 62), (missing, transport.Tempo));
    }

    [Fact]
    public void ADamagedSongDoesNotAffectTheNextOne()
    {
        Play(SongStreamVersion.BandFull);
        // The structure with a single clock entry and no bars makes opening fail, after which a
        // proper one must open and play.
        Assert.ThrowsAny<Exception>(() => OpenAgain(SongStreamVersion.BandFull, new([0], [], 0, 0)));
        var next = OpenAgain(SongStreamVersion.BandFull, Structure);
        next.Transporting = true;
        Host.PlayUntil(next, 0.5f);
    }

    [Fact]
    public void AJumpWhileAnotherTempoLoadsIsKept()
    {
        var transport = Play(SongStreamVersion.BandFull);
        transport.Transporting = true;
        Host.PlayUntil(transport, 1.5f);
        ChangeTempo(transport, 62);
        // The jump comes while the recording loads. Position must show it at once, and loading
        // must not return to the old place near 1.5.
        MoveTo(transport, 5);
        Assert.Equal(5, transport.Position);
        Host.StepUntil(() => !transport.IsLoading);
        Host.Step(10);
        Assert.InRange(transport.Position, 5, 5.2f);
    }

    [Fact]
    public void AnOldTempoChangeDoesNotStartTheNextSong()
    {
        var former = Play(SongStreamVersion.BandFull);
        former.Transporting = true;
        Host.PlayUntil(former, 1.5f);
        ChangeTempo(former, 62);
        // The next song opens when the former one's recording is ready but may not have been taken
        // over yet. During 30 frames it must neither start nor move.
        Host.WaitUntil(() => !former.IsLoading);
        var next = OpenAgain(SongStreamVersion.BandFull, Structure);
        Host.Step(30);
        Assert.Equal((false, 0), (next.Transporting, next.Position));
    }

    [Theory]
    [InlineData("http://content.tirro.example/songs/101/BandFull-100.ogg")]
    [InlineData("https://content.tirro.example/songs/none.ogg")]
    public void AnUnavailableRecordingIsReportedAsAFailure(string address)
    {
        // Opening a song provides the one AudioPlayer in the scene, which is then asked directly
        // for the recording. Both addresses must fail with the same message and leave the player
        // in the error state.
        Play(SongStreamVersion.BandFull);
        var player = Assert.Single(Host.Stage.Scenes.FindAll<AudioPlayer>());
        Assert.Equal("Error loading audio.",
            Assert.IsType<AudioPlayerLoadException>(WaitForError(player.LoadSong(address, new()))).Message);
        Assert.Equal(StateValue.Error, player.State);
    }
}
