using Support.Measures;

namespace Playing.Tests;

/// <summary>Chords are highlighted when they are heard.</summary>
public sealed class ChordMarkTests : SongPageTest
{
    /// <summary>The maximum delay in milliseconds: a frame, and the inaccuracy of a recording.</summary>
    private const double MaxDelay = 18;

    [Theory]
    [InlineData(100)]
    [InlineData(85)]
    [InlineData(70)]
    public void MarksChordsInTimeWithTheSoundAfterJumps(int speed)
    {
        Host.Stage.MicrophoneConsent.IsGiven = true;
        // The output device is 0.1 s late after a quarter of an hour.
        Host.OutputSpeed = 1.0001;
        Open(Address, static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                TutorialShown = true,
                StreamVersioPreference = SongStreamVersion.PracticeFull,
            },
        });
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        var tempo = Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners();
        // The slowest tempo, 70 %, stands in the middle of the slider.
        var part = 0.5f + (speed - 70) / 60f;
        Host.Click(Vector2.Lerp(tempo[0], tempo[2], part) with { Y = (tempo[0].Y + tempo[2].Y) / 2 });
        Host.StepUntil(() => !Transport.IsLoading);
        Host.Click("Play");
        ChordMarkTiming marks = new(Host);
        List<double> delays = [.. marks.MeasureDelays(2)];
        foreach (var jump in new[] { "forward-10", "forward-10", "back-10" })
        {
            Host.Click(jump);
            Host.StepUntil(() => !Transport.IsLoading);
            delays.AddRange(marks.MeasureDelays(2));
        }

        Assert.Equal(speed, Player.SongTransport.NormalizedTempo);
        Assert.All(delays, static ms => Assert.InRange(ms, -1, MaxDelay));
    }
}
