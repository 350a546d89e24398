/*
 * Plays made-up sound files through a MediaPlayer and checks its clock, its events and the samples
 * that reach the output. The constructor replaces OpenWebMedia, so no network is used, and a test
 * may replace it again before it calls Open. Opening finishes in the background, which is why the
 * tests wait for an event or a state before they count steps. The main sound is a ramp, whose
 * sample values tell the position they came from.
 */
namespace Engine.Tests;

public sealed class MediaPlayerTests : StageTest
{
    private readonly MediaPlayer _player = new();
    private readonly List<MediaEvent> _events = [];

    public MediaPlayerTests()
    {
        _player.EventRaised.AddListener(_events.Add);
        Host.PlayedSamples = [];
        // The ramp lasts 4 seconds and rises from 0 towards 1, so a sample's value is its time
        // divided by 4. At 3.5 seconds it is 0.875.
        Host.Stage.OpenWebMedia = address => address.EndsWith("song", StringComparison.Ordinal)
            ? Task.FromResult<Stream>(new MemoryStream(Wave.File(Wave.Ramp(4 * Mixer.Rate))))
            : Task.FromException<Stream>(new IOException("No network."));
        Show(new SceneObject("Player") { _player });
    }

    [Fact]
    public void PlaysFromTheExactPositionToTheEnd()
    {
        Assert.True(double.IsNaN(_player.Duration));
        _player.Open("https://music.example/song");
        Host.WaitUntil(() => _events.Contains(MediaEvent.ReadyToPlay));
        Assert.Equal(4, _player.Duration);
        // Time reports the target at once, while the seek itself is still under way.
        _player.Seek(3.5);
        Assert.Equal((true, 3.5), (_player.IsSeeking, _player.Time));
        Host.WaitUntil(() => !_player.IsSeeking);
        _player.Play();
        Host.Step(11);
        // Playback that starts within a wave fades in.
        Assert.Equal(0, Host.PlayedSamples![0], 5);
        // Samples of the two channels alternate, so index 2 * 600 is the left sample of frame 600.
        // By then the fade-in is over and the value gives the exact position.
        Assert.Equal((3.5f + 600f / Mixer.Rate) / 4, Host.PlayedSamples[2 * 600], 5);
        // The clock trails the steps: after 11 of them it has advanced by 9 sixtieths, to 3.65.
        Assert.Equal(3.5 + 9 / 60.0, _player.Time, 4);
        _player.Pause();
        Host.Step(10);
        // Read after ten paused steps. Had the clock kept running, it would be past 3.8 and
        // outside the range checked below.
        var paused = _player.Time;
        _player.Play();
        Host.Step(30);
        Assert.Equal((false, 4.0), (_player.IsPlaying, _player.Time));
        Assert.InRange(paused, 3.65, 3.7);
        // Resuming raises Started a second time, while pausing raises nothing.
        Assert.Equal(
            [
                MediaEvent.ReadyToPlay, MediaEvent.SeekingStarted, MediaEvent.SeekingFinished, MediaEvent.Started,
                MediaEvent.Started, MediaEvent.Finished,
            ],
            _events);
    }

    /// <summary>
    /// The second address ends in "song", which the replaced OpenWebMedia would serve, so its
    /// failure comes from the player's refusal of plain http. Failures arrive later as a single
    /// event and not as an exception from Open.
    /// </summary>
    [Theory]
    [InlineData("https://music.example/missing")]
    [InlineData("http://music.example/song")]
    [InlineData("file:///etc/hostname")]
    [InlineData("missing.ogg")]
    [InlineData("../outside.ogg")]
    public void ReportsFilesThatCannotBeOpened(string address)
    {
        _player.Open(address);
        Assert.Empty(_events);
        Host.WaitUntil(() => _events.Count > 0);
        Assert.Equal([MediaEvent.LoadFailed], _events);
    }

    [Fact]
    public void ClosesAFileThatCannotBeReadFurther()
    {
        Host.Stage.OpenWebMedia = _ =>
            Task.FromResult<Stream>(new BreakingStream(Wave.File(Wave.Ramp(4 * Mixer.Rate))));
        _player.Open("https://music.example/breaks", plays: true);
        Host.WaitUntil(() => _events.Contains(MediaEvent.ReadyToPlay));
        // The file opens and starts well, and fails once decoding reaches the unreadable half. The
        // player then closes the file, so the Seek and Play below have no effect.
        Host.StepUntil(() => !_player.CanPlay);
        Assert.Equal([MediaEvent.ReadyToPlay, MediaEvent.Started, MediaEvent.DecodeFailed], _events);
        Assert.Equal((false, false, 0.0), (_player.CanPlay, _player.IsPlaying, _player.Time));
        _player.Seek(1);
        _player.Play();
        Host.Step(5);
        Assert.False(_player.IsSeeking || _player.IsPlaying);
    }

    [Theory]
    [InlineData(0.5f)]
    [InlineData(1.5f)]
    public void TheRateChangesOnlyTheSpeed(float rate)
    {
        const double pitch = 440;
        const double step = 2 * Math.PI * pitch / Mixer.Rate;
        var tone = Wave.File([.. Enumerable.Range(0, 4 * Mixer.Rate).Select(i => (float)Math.Sin(i * step))]);
        Host.Stage.OpenWebMedia = _ => Task.FromResult<Stream>(new MemoryStream(tone));
        _player.Rate = rate;
        _player.Open("https://music.example/tone", plays: true);
        Host.WaitUntil(() => _player.IsPlaying);
        // These 120 steps are 2 seconds of output, which move the file's clock by 1 second at rate
        // 0.5 and by 3 at rate 1.5. Both stay within the 4-second tone.
        Host.Step(120);
        Assert.Equal(2 * rate, _player.Time, 0.05);
        var left = Host.PlayedSamples!.Where((_, i) => i % 2 == 0).Skip(Mixer.Rate / 2).Take(Mixer.Rate).ToArray();
        // Counts upward zero crossings in one second of the left channel, which is the pitch in
        // hertz. Plain resampling at rate 0.5 would give about 220 and not 440.
        Assert.Equal(pitch, left.Zip(left.Skip(1)).Count(p => p.First < 0 && p.Second >= 0), 2.0);
        // A window of 200 samples holds a full period of the tone at rates up to 88000, so a low
        // maximum means a dip in loudness where pieces were joined.
        for (var i = 0; i < left.Length - 200; i += 200)
            Assert.InRange(left.AsSpan(i, 200).ToArray().Max(), 0.9f, 1.01f);
    }

    [Fact]
    public void LoopsWithoutAGap()
    {
        _player.IsLooping = true;
        _player.Open("https://music.example/song", plays: true);
        Host.WaitUntil(() => _player.IsPlaying);
        Host.Step(60 * 9);
        var left = Host.PlayedSamples!.Where((_, i) => i % 2 == 0).ToArray();
        // Covers two whole passes in strides of 997 samples. The expected value drops back to 0 at
        // 4 seconds, so a gap or a lost sample at the seam would shift what follows.
        for (var i = 0; i < 8 * Mixer.Rate; i += 997)
            Assert.Equal(i % (4 * Mixer.Rate) / (4f * Mixer.Rate), left[i], 4);
        Assert.True(_player.IsPlaying);
        // The start of the next loop is usually decoded by now.
        Host.Step(60 * 2 + 50);
        // About 11.8 seconds have been played, shortly before the third pass ends. The player has
        // to drop what it decoded ahead and stop at 4.0.
        _player.IsLooping = false;
        Host.Step(15);
        Assert.Equal((false, 4.0), (_player.IsPlaying, _player.Time));
    }

    [Fact]
    public void EndsTheLoopThoughTheSoundWasRewoundAlready()
    {
        using RewoundStream song = new(Wave.File(Wave.Ramp(Mixer.Rate)));
        Host.Stage.OpenWebMedia = _ => Task.FromResult<Stream>(song);
        _player.IsLooping = true;
        _player.Open("https://music.example/short", plays: true);
        // Once IsRewound is set, the decoder has gone back to the start and is held there. Looping
        // must be switched off before Continues lets it go on, or the case under test wouldn't
        // arise.
        Host.WaitUntil(() => _player.IsPlaying && song.IsRewound.IsSet);
        _player.IsLooping = false;
        song.Continues.Set();
        Host.Step(90);
        Assert.Equal((false, 1.0), (_player.IsPlaying, _player.Time));
    }

    /// <summary>A WAV file that waits before its sound is read for the second time.</summary>
    private sealed class RewoundStream(byte[] content) : MemoryStream(content)
    {
        /// <summary>
        /// The length of the header that Wave.File writes before the samples.
        /// </summary>
        private const int SoundStart = 44;

        private int _startCount;

        public ManualResetEventSlim IsRewound { get; } = new();

        public ManualResetEventSlim Continues { get; } = new();

        public override int Read(Span<byte> buffer)
        {
            // The count rises only for reads that begin at the first sample, so the second one
            // marks the start of another pass. The wait blocks the reading thread until the test
            // sets Continues.
            if (Position == SoundStart && ++_startCount == 2)
            {
                IsRewound.Set();
                Continues.Wait();
            }

            return base.Read(buffer);
        }
    }

    /// <summary>A stream whose second half can't be read.</summary>
    private sealed class BreakingStream(byte[] content) : MemoryStream(content)
    {
        /// <summary>
        /// Only the position where a read begins counts, so a read may start before the middle and
        /// run past it.
        /// </summary>
        public override int Read(Span<byte> buffer) =>
            Position < Length / 2 ? base.Read(buffer) : throw new IOException("The disk is gone.");
    }
}
