/*
 * Checks the conversion between seconds and measures, the extension of the bar list to a
 * recording's length, and the clicks of the count-in. The first two tests need only a BarClock,
 * while the last runs a player and a generator on the test stage until the count-in completes.
 */
using Modules.Audio.Player;
using Modules.Content.Music;
using Orvo.Music;

namespace Audio.Tests;

public sealed class BarClockTests : StageTest
{
    private static BarClock Clock(params float[] bars) => new(new(bars, [], 0, 1));

    [Theory]
    [InlineData(0.5f, 0)]
    [InlineData(1, 0)]
    [InlineData(2, 0.5f)]
    [InlineData(3, 1)]
    [InlineData(6, 1.75f)]
    [InlineData(9, 2)]
    public void ConvertsBetweenSecondsAndMeasures(float seconds, float measures)
    {
        // The bars start at 1, 3 and 7 seconds, so 6 seconds is three quarters through the second
        // bar: 1 + 3/4 = 1.75.
        var clock = Clock(1, 3, 7);
        Assert.Equal(measures, clock.SecondsToMeasures(seconds));
        // Times outside the bars are clamped to 0 or 2 measures, so only those within can be
        // converted back.
        if (seconds is >= 1 and <= 7)
            Assert.Equal(seconds, clock.MeasuresToSeconds(measures));
        Assert.Equal((0, 7), (clock.MeasuresToSeconds(-1), clock.MeasuresToSeconds(5)));
    }

    [Fact]
    public void ALongerRecordingGetsMoreBarsOfTheLastLength()
    {
        // Bars last 2 seconds. For 14 seconds the last index is 6, which starts at 12; for 5 it is
        // 2, which starts at 4. The second call shows that a shorter length drops the bars added
        // before.
        var clock = Clock(0, 2, 4);
        clock.InitClockArray(14);
        Assert.Equal(6, clock.End);
        clock.InitClockArray(5);
        Assert.Equal(2, clock.End);
    }

    [Theory]
    [InlineData("4/4", "1 2 3 4")]
    [InlineData("6/8", "1 4 (5) (6)")]
    [InlineData("7/8", "1 (4) 5 (6) (7)")]
    public void TheCountInClicksTheGroupsOfLongBars(string metre, string expected)
    {
        TimeSignature signature = new(metre);
        SoundSource click = new();
        MetronomePlayer player = new() { Metronome1 = click, Metronome2 = click };
        Show(new SceneObject("Player") { click, player });
        SongStructure bars = new([0, 2, 4], [], 0, 1);
        BarClock clock = new(bars);
        player.InitClock(2, signature, bars, bars.Clock, 0, 1, clock.MeasuresToSeconds, clock.SecondsToMeasures, 0, 1);
        List<string> beats = [];
        var isComplete = false;
        // Bracketed numbers come from the secondary sound. Beats absent from the expected text
        // must call neither handler.
        CountInGenerator countIn = new(signature, bars.Clock, 0, 1, clock.SecondsToMeasures, 0, 1)
        {
            OnPlayBeatSound = beat => beats.Add($"{beat}"), OnPlayBeatSecondarySound = beat => beats.Add($"({beat})"),
            OnComplete = () => isComplete = true,
        };
        countIn.Start(player);
        Host.StepUntil(() => isComplete);
        Assert.Equal(expected, string.Join(' ', beats));
        // The count-in has to end where the song begins, give or take a small overshoot from the
        // last step.
        Assert.InRange(countIn.Position, 0, 0.02);
    }
}
