/*
 * Plays clips through two SoundSource components and checks the samples at the output, the
 * sources' clocks and when the output device runs. The constructor sets up PlayedSamples, which
 * the host fills as it is stepped, and shows both sources on one object. Tests clear that list to
 * look only at what follows. Host.Step stands for a sixtieth of a second, so step counts convert
 * directly into times.
 */
namespace Engine.Tests;

public sealed class SoundSourceTests : StageTest
{
    private const int FrameSamples = Mixer.Rate / 60;

    private readonly SoundSource _source = new();
    private readonly SoundSource _other = new();

    public SoundSourceTests()
    {
        Host.PlayedSamples = [];
        Show(new SceneObject("Sounds") { _source, _other });
    }

    /// <summary>
    /// Picks the even indices, since left and right samples alternate. Each use builds a new array
    /// from what has been played so far.
    /// </summary>
    private float[] Left => [.. Host.PlayedSamples!.Where((_, i) => i % 2 == 0)];

    [Fact]
    public void SourcesStartedTogetherStayInSync()
    {
        const int length = 1000;
        // The two ramps are each other's negative and cancel out only when aligned to the sample.
        // An offset of one sample would leave 0.0005, which the five decimals below reveal.
        _source.Clip = new SoundClip([.. Wave.Ramp(length).Select(s => s / 2)], 1, Mixer.Rate);
        _other.Clip = new SoundClip([.. Wave.Ramp(length).Select(s => -s / 2)], 1, Mixer.Rate);
        _source.IsLooping = _other.IsLooping = true;
        _source.Play();
        // A few milliseconds between the two calls must not separate the sources.
        Host.Time.Advance(TimeSpan.FromMilliseconds(3));
        _other.Play();
        Host.Step(10);
        Assert.All(Left, s => Assert.Equal(0, s, 5));
        _other.IsMuted = true;
        Host.Step(5);
        Assert.Contains(Left, s => s > 0.4f);
        // A muted source keeps advancing, so both cancel out again. The two steps let the change
        // of volume pass before the list is cleared.
        _other.IsMuted = false;
        Host.Step(2);
        Host.PlayedSamples!.Clear();
        Host.Step(5);
        Assert.All(Left, s => Assert.Equal(0, s, 5));
    }

    [Fact]
    public void TheTimeAdvancesEvenlyAndWrapsWithTheLoop()
    {
        _source.Clip = new SoundClip(Mixer.Rate / 4, 1, Mixer.Rate);
        _source.IsLooping = true;
        _source.Pitch = 0.5f;
        _source.Play();
        Host.Step(2);
        var falls = 0;
        for (var i = 0; i < 60; i++)
        {
            var before = _source.Time;
            Host.Step();
            var step = _source.Time - before;
            // A fall means that the loop wrapped, so its length of 0.25 seconds is added back. At
            // half pitch a step advances the clock by 1/120 second, and 60 steps cover 0.5
            // seconds, hence two falls.
            if (step < 0)
            {
                falls++;
                step += 0.25;
            }

            Assert.Equal(1 / 120.0, step, 6);
        }

        Assert.Equal(2, falls);
    }

    [Fact]
    public void PlaysAtAScheduledMoment()
    {
        _source.Clip = new SoundClip([1, 1, 1, 1], 1, Mixer.Rate);
        // Gets the output running first, so that the measurement below doesn't include the opening
        // of the device.
        _source.Play();
        Host.Step(20);
        Host.PlayedSamples!.Clear();
        _source.PlayIn(0.08);
        Host.Step(10);
        // The call was made one block before the next frame.
        Assert.Equal((int)(0.08 * Mixer.Rate) - FrameSamples, Array.FindIndex(Left, s => s > 0), 1.0);
    }

    [Fact]
    public void PausesResumesAndEnds()
    {
        _source.Clip = new SoundClip(Mixer.Rate / 10, 1, Mixer.Rate);
        _source.Play();
        Host.Step(4);
        _source.Pause();
        // The clip lasts 6 steps, so after 4 it is paused midway. The time must hold while paused,
        // and return to 0 once the clip has ended.
        var paused = _source.Time;
        Assert.InRange(paused, 0.01, 0.09);
        Host.Step(10);
        Assert.Equal((false, paused), (_source.IsPlaying, _source.Time));
        _source.Play();
        Assert.True(_source.IsPlaying);
        Host.Step(8);
        Assert.Equal((false, 0.0), (_source.IsPlaying, _source.Time));
        _source.Play();
        // A new clip stops the source, and so does deactivating its object below.
        _source.Clip = new SoundClip(5, 1, Mixer.Rate);
        Assert.False(_source.IsPlaying);
        _source.Play();
        _source.Object.Active = false;
        Assert.False(_source.IsPlaying);
    }

    [Fact]
    public void ReportsUnpluggedHeadphonesAndKeepsPlaying()
    {
        List<string> events = [];
        Host.Stage.SoundOutputLost += name => events.Add($"{name} lost");
        Host.Stage.SoundDevicesChanged += () => events.Add(Host.SoundOutputName);
        _source.PlayOnce(new SoundClip(Mixer.Rate, 1, Mixer.Rate));
        Host.ChangeOutput("Headphones");
        Host.ChangeOutput("Speakers", isLoss: true);
        // A loss is announced before the change of device. An ordinary switch raises only the
        // change.
        Assert.Equal(["Headphones", "Headphones lost", "Speakers"], events);
        Assert.True(Host.IsOutputRunning);
    }

    [Fact]
    public void ClosesTheDeviceWhenPausedOrSilent()
    {
        Assert.False(Host.IsOutputRunning);
        _source.PlayOnce(new SoundClip(Mixer.Rate, 1, Mixer.Rate));
        Host.Step();
        Assert.True(Host.IsOutputRunning);
        Host.Pause();
        Assert.False(Host.IsOutputRunning);
        Host.Resume();
        Assert.True(Host.IsOutputRunning);
        // The one-second clip is long over, and after enough silence the device closes.
        Host.Step(60 * 25);
        Assert.False(Host.IsOutputRunning);
        Host.Step(60 * 60);
        _source.Clip = new SoundClip(Mixer.Rate, 1, Mixer.Rate);
        _source.Play();
        Host.Step(31);
        // The silent minute before Play doesn't count: 31 steps give about 0.5 seconds.
        Assert.Equal(0.5, _source.Time, 0.02);
        Host.Pause();
        Host.Step(60 * 60);
        Host.Resume();
        Host.Step(10);
        // The minute spent paused is left out as well: 31 + 10 steps make 0.68 seconds, within the
        // tolerance.
        Assert.Equal(0.67, _source.Time, 0.04);
    }
}
