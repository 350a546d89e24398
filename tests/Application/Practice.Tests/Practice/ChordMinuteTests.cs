/*
 * Runs the one-minute chord changing exercise in a simulated host and checks its clock, its
 * counting and what it leaves behind. OpenPage and Strum come from the base class, which also
 * collects heard chords in Events, while IsOver tells that the end screen is up. Nothing counts
 * before Start is pressed, so each run starts it by click or space bar and then steps the host, 60
 * steps standing for one second. The endings differ by input: chords heard, silence, or no
 * microphone at all.
 */
using Support.Sounds;
using Tirro.Learn;
using Tirro.Levels;
using Tirro.Model;

namespace Practice.Tests;

/// <summary>The chord minute.</summary>
public sealed class ChordMinuteTests : ChordPracticeTest
{
    /// <summary>
    /// The sizes cover two larger windows and a small one, 360 by 640, where the chords and the
    /// button have the least room.
    /// </summary>
    [Theory]
    [InlineData(412, 892)]
    [InlineData(600, 1000)]
    [InlineData(360, 640)]
    public void TheStartButtonOfAChordMinuteIsBelowItsChords(int width, int height)
    {
        OpenPage("practice/chordminute/?chords=C,G7");
        Host.Resize(width, height);
        Host.Step(60);
        // Y grows upwards, so the bottom corner of the chord pair has to be at least as high as
        // the top corner of the button.
        Assert.True(Host.Find("Pair").Rect.WorldCorners()[0].Y >= Host.Find("Start").Rect.WorldCorners()[1].Y);
    }

    [Fact]
    public void AChordMinuteCountsTheChanges()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am");
        Strum("C", 0.5);
        // The minute hasn't started, so even a correct chord raises no event.
        Assert.Empty(Events);
        Assert.Equal("Ready? Tap Start.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        Host.PressKey(Key.Space);
        Host.Step(30);
        foreach (var chord in new[] { "C", "Am", "C" })
            Strum(chord, 1.2);
        Assert.Equal(["C", "Am", "C"], Events);
        // Half a second, three strums of 1.2 s and these 57 s make 61.1 s since the start, just
        // more than the minute. The next line leaves some room for the end screen.
        Host.Step(60 * 57);
        Host.StepUntil(() => IsOver, 120);
        Assert.Equal("end", Events[^1]);
        Host.Step(60);
        // Three chords in turn make two changes, C to Am and Am to C. The first chord is no
        // change.
        Assert.Equal("2 changes between C and Am", Host.Find("Achievement").Find("Text")!.Get<TextLabel>()!.Text);
        Host.Click("Play it again");
        Host.Step(60);
        Host.WaitFor("Start");
    }

    /// <summary>The learner has just earned XP, and looks at the clock now.</summary>
    [Fact]
    public void TheXpBannerWaitsForTheEndOfTheMinute()
    {
        OpenPage("practice/chordminute/?chords=C,Am");
        Host.Find("Progress toast").Get<ProgressionToast>()!.ShowToast(
            new(ProgressionCategory.Songs, new(1, 0, 0, 100), new(1, 10, 10, 100)));
        Host.WaitFor("Earned");
        Host.Click("Start");
        Host.Step(60);
        // The banner was visible a second ago, so this shows that starting the minute hides it,
        // and not that it had never come.
        Assert.Null(Host.Stage.Scenes.Find("Earned"));
        Host.Step(60 * 60);
        Host.Click("Continue");
        Host.WaitFor("Earned");
    }

    [Fact]
    public void ASilentChordMinuteCompletesTheLessonWithoutPraise()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am&lesson_number=4&module_number=2&collection=module_1_2");
        // The lesson belongs to the activity nodes, so they have to be there before the minute
        // runs.
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Click("Start");
        Host.Step(60 * 60);
        Host.StepUntil(() => IsOver, 120);
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Achievement"));
        Host.Click("Continue");
        Host.Step(90);
        // With a microphone but no chord, the minute earns no progress event, yet the lesson named
        // by the link counts as completed.
        Assert.DoesNotContain(ProgressionSubtype.ChordMinute, RecordedSubtypes);
        Assert.True(CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted("module_1_2", 4));
    }

    [Fact]
    public void AChordMinuteWithoutAMicrophoneIsRecorded()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am", hasMicrophone: false);
        // There is nothing to skip yet.
        Assert.Equal("Ready? Tap Start.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        // The button for going on by hand only appears once the minute runs.
        Assert.Null(Host.Stage.Scenes.Find("Next"));
        Host.Click("Start");
        Host.WaitFor("Next");
        Host.Step(60 * 60);
        Host.StepUntil(() => IsOver, 120);
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Achievement"));
        Assert.EndsWith(
            "We couldn't listen this time.", Host.Find("End of activity").Find("Text")!.Get<TextLabel>()!.Text);
        // Unlike a silent minute with a microphone, this one is recorded, as nobody can tell what
        // was played.
        Assert.Contains(ProgressionSubtype.ChordMinute, RecordedSubtypes);
    }

    [Fact]
    public void TheTutorialPausesAChordMinute()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am");
        Host.Click("Start");
        Host.Step(5 * 60);
        Host.Click("help");
        Host.Step(20 * 60);
        // Five seconds ran before the tutorial opened, which leaves 55. The 20 seconds under the
        // tutorial take nothing off.
        Assert.Equal("00:55", Host.Find("Minute").Find("Middle/Time")!.Get<TextLabel>()!.Text);
        Host.PressKey(Key.Enter);
        Host.Step(3 * 60);
        Assert.Equal("00:53", Host.Find("Minute").Find("Middle/Time")!.Get<TextLabel>()!.Text);
    }

    [Fact]
    public void AChordMinuteWaitsForTheLearnerWhenTheWindowIsRestored()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am");
        Host.Click("Start");
        Host.Step(30);
        Strum("C", 1.2);
        Host.Step(200);
        var time = Host.Find("Minute").Find("Middle/Time")!.Get<TextLabel>()!;
        // The label is kept and its text read again later, so the copy taken here is what the
        // pause must not change.
        var before = (time.Text, Content.Checkpoint.Played);
        Host.Pause();
        Host.Resume();
        Host.Step(120);
        Assert.Equal(before, (time.Text, Content.Checkpoint.Played));
        // Resuming alone doesn't restart the clock. The learner has to press Start again.
        Host.Click("Start");
        Host.Step(120);
        Assert.NotEqual(before.Text, time.Text);
        Strum("Am", 1.2);
        // The C from before the pause still counts, and the minute goes on with Am.
        Assert.Equal(["C", "Am"], Events);
    }
}
