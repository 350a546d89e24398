/*
 * Plays the backing tracks of a jam in the simulated host and checks sound, buttons, chord display
 * and recorded progress. Tap starts or pauses a track through its button, PeakLevel measures what
 * reaches the loudspeaker, and the SoundSource of the page tells position and clip. A jam is
 * recorded only after it has played long enough, which the tests reach with 31 seconds, and each
 * repetition or newly opened jam starts counting afresh.
 */
using Tirro.DailyPractice;
using Tirro.Model;
using Tirro.Practice;
using Tirro.Shell;

namespace Practice.Tests;

public sealed class JamTests : ApplicationTest
{
    private void OpenPage(string address)
    {
        Open(address);
        Host.Step(60);
    }

    /// <summary>Returns the level of the loudspeaker, by default over a second.</summary>
    private float PeakLevel(int frames = 60)
    {
        // Empties the collected samples first, so that only sound from the following steps counts.
        // If none arrive, the level is 0.
        Host.PlayedSamples = [];
        Host.Step(frames);
        return Host.PlayedSamples.Select(Math.Abs).DefaultIfEmpty().Max();
    }

    /// <summary>Starts or pauses a track.</summary>
    private void Tap(string track)
    {
        // Clicks by position, as the button is named "play" or "pause" depending on its state and
        // each track has one.
        Host.Click(ButtonOf(track).Rect.WorldMiddle);
        Host.Step(2);
    }

    /// <summary>
    /// Single makes the test fail if a track ever gets a second button.
    /// </summary>
    private Button ButtonOf(string track) => Host.Find(track).GetAllBelow<Button>().Single();

    [Fact]
    public void PlaysOneTrackAtATimeAndRecordsTheJam()
    {
        OpenPage("practice/jam/On%20the%20porch");
        var source = Host.Stage.Scenes.Find<JamExerciseViewContent>()!.Object.Get<SoundSource>()!;
        Tap("Rocking chair");
        // Starting the second track has to stop the first, which the clip and both button names
        // show below.
        Tap("Neighbours drop by");
        Host.WaitUntil(() => source.IsPlaying);
        Assert.EndsWith("neighbours-drop-by.ogg", source.Clip!.Name);
        Assert.InRange(PeakLevel(), 0.05f, 1);
        Assert.Equal(("play", "pause"), (ButtonOf("Rocking chair").Name, ButtonOf("Neighbours drop by").Name));
        Tap("Neighbours drop by");
        Host.Step(10);
        Assert.Equal(0, PeakLevel());
        var position = source.Time;
        Tap("Neighbours drop by");
        // Continues where it was paused. The two steps in Tap take about 0.03 s, well within the
        // 0.2 s allowed.
        Assert.InRange(source.Time, position, position + 0.2);
        // Losing the output pauses the track instead of letting it go on elsewhere, and the button
        // has to show it.
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(2);
        Assert.Equal((false, "play"), (source.IsPlaying, ButtonOf("Neighbours drop by").Name));
        Host.Click("Done");
        Host.WaitFor("End of activity");
        Host.Step(60);
        // The track has played for little more than a second, which is too short to be recorded.
        Assert.Empty(Jams());
        // Repeated long enough to count as a jam.
        Host.Click("Play it again");
        // A position within the first second shows that the repetition starts from the beginning
        // and not from where the track was paused.
        Host.StepUntil(() => source.IsPlaying && source.Time is > 0 and < 1);
        Host.Step(31 * 60);
        // The jam must be saved even if the program is closed here.
        Assert.Single(Jams());
        Host.Click("Done");
        Host.WaitFor("End of activity");
        Host.Step(60);
        Assert.False(source.IsPlaying);
        // Each repetition counts.
        Host.Click("Play it again");
        Host.StepUntil(() => source.IsPlaying && source.Time is > 0 and < 1);
        Host.Step(31 * 60);
        Assert.Equal(2, Jams().Count());
        Host.Click("Done");
        Host.WaitFor("End of activity");
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        // Leaving the end screen must not record the second jam again.
        Assert.Equal(2, Jams().Count());

        static IEnumerable<ProgressionEvent> Jams() => Progression.ProgressionData.Value.ProgressionEvents.Values
            .Where(static done => done.progressionSubtype == ProgressionSubtype.Jam);
    }

    /// <summary>The sound hole and the name belong to the track as well, and not only the small button.</summary>
    [Theory]
    [InlineData(20, 80)]
    [InlineData(90, 186)]
    public void AClickAnywhereOnATrackPlaysIt(float x, float y)
    {
        OpenPage("practice/jam/On%20the%20porch");
        var corners = Host.Find("Rocking chair").Find("Content")!.Rect.WorldCorners();
        // The offsets count from the top left corner of the track: corner 0 gives the left edge
        // and corner 2 the top, and Y grows upwards, so y is subtracted.
        Host.Click(new Vector2(corners[0].X + x, corners[2].Y - y));
        Host.Step(2);
        Assert.Equal("pause", ButtonOf("Rocking chair").Name);
    }

    [Theory]
    [InlineData(1366, 768)]
    [InlineData(844, 390)]
    public void InAWideWindowATrackStaysBelowThePointer(int width, int height)
    {
        // The window gets its size before the page opens, so the wide layout is there from the
        // start.
        Host.Stage.ResizeSurface(width, height, 1);
        OpenPage("practice/jam/On%20the%20porch");
        var position = ButtonOf("Rocking chair").Rect.WorldMiddle;
        Tap("Rocking chair");
        Host.WaitFor("Lead");
        Host.Step(60);
        // The display of the lead has appeared by now, and it must not push the button away, or a
        // second click at the same place would miss it.
        Assert.Equal(position, ButtonOf("Rocking chair").Rect.WorldMiddle);
    }

    [Fact]
    public void TheSpaceBarPausesAndContinuesATrack()
    {
        OpenPage("practice/jam/On%20the%20porch");
        var source = Host.Stage.Scenes.Find<JamExerciseViewContent>()!.Object.Get<SoundSource>()!;
        Tap("Neighbours drop by");
        Host.StepUntil(() => source.Time > 1);
        Host.PressKey(Key.Space);
        Host.Step(30);
        var position = source.Time;
        Assert.False(source.IsPlaying);
        Host.PressKey(Key.Space);
        Host.Step(30);
        // Thirty steps are half a second, with 0.2 s allowed on either side.
        Assert.InRange(source.Time, position + 0.3, position + 0.7);
    }

    [Fact]
    public void CountsInATrackAndShowsEachChord()
    {
        // One beat at 66 beats a minute lasts about 0.91 s.
        const double beat = 60.0 / 66;
        OpenPage("practice/jam/On%20the%20porch");
        Assert.Null(Host.Stage.Scenes.Find("Lead"));
        Tap("Rocking chair");
        Host.WaitFor("Lead");
        Host.Step(10);
        var (source, chord) = (
            Host.Stage.Scenes.Find<JamExerciseViewContent>()!.Object.Get<SoundSource>()!,
            Host.Stage.Scenes.Find<HeldChord>()!);
        Assert.Equal("C", chord.Chord);
        // Three beats are 163 steps. The count-in is still running, so the track stays at 0 while
        // its first chord is already shown.
        Host.Step((int)(3 * beat * 60));
        Assert.Equal(0, source.Time);
        // Pausing during the count-in starts it again.
        Tap("Rocking chair");
        Tap("Rocking chair");
        Host.StepUntil(() => source.IsPlaying);
        // The source already counts as playing during the count-in, but its position stays at 0.
        // After 3.5 beats a count-in that had gone on from before the pause would be over.
        Host.Step((int)(3.5 * beat * 60));
        Assert.Equal(0, source.Time);
        // The chord changes on beat 8, about 7.27 s into the track: at 7.5 beats it is still C, at
        // 8.1 beats it is Am.
        Host.StepUntil(() => source.Time > 7.5 * beat);
        Assert.Equal("C", chord.Chord);
        Host.StepUntil(() => source.Time > 8.1 * beat);
        Assert.Equal("Am", chord.Chord);
    }

    /// <summary>The sound ends when the page is left, not when the next one is open.</summary>
    [Fact]
    public void LeavingThePageStopsTheTrack()
    {
        OpenPage("practice/jam/On%20the%20porch");
        Tap("Rocking chair");
        // Each check runs six steps and measures them, so this waits through the count-in until
        // there is real sound.
        Host.StepUntil(() => PeakLevel(6) > 0.05f);
        RouterSingleton.GoBack();
        // Two steps are too few for the next page to settle, so the silence has to come from
        // leaving.
        Host.Step(2);
        Assert.Equal(0, PeakLevel(6));
        // Opening the page again shows that stopping the sound doesn't keep a later track from
        // playing.
        RouterSingleton.PushUrl("practice/jam/On%20the%20porch");
        Host.Step(30);
        Tap("Rocking chair");
        Host.StepUntil(() => PeakLevel(6) > 0.05f);
    }

    [Fact]
    public void AnotherJamStartsFromZero()
    {
        OpenPage("practice/jam/");
        Host.Click("By the fire");
        Host.Step(60);
        Tap("Embers");
        Host.StepUntil(() => PeakLevel(6) > 0.05f);
        // Long enough for the first jam to be recorded, so time carried over to the next one would
        // show at its end.
        Host.Step(31 * 60);
        RouterSingleton.PushUrl("practice/jam/On%20the%20porch");
        Host.Step(60);
        Assert.Equal(0, PeakLevel());
        // Waits until the first popup has closed.
        Host.Step(300);
        Host.Click("Done");
        Host.WaitFor("End of activity");
        Host.Step(60);
        // Nothing was played in the second jam, so its end screen has no praise to give.
        Assert.Null(Host.Stage.Scenes.Find("Achievement"));
    }

    [Fact]
    public void LeavingWithoutATrackCompletesNoTask()
    {
        const string jam = "practice/jam/On%20the%20porch";
        OpenPage("home/");
        var session = CoreModelLocator.CoreModel.CursorPracticeSessionData().CursorCurrentPracticeSession();
        // Makes a session of one task whose link is this jam, not completed yet.
        session.Swap(_ => new(Host.Stage.Clock.LocalNow.DateTime, [new() { link = jam }], default, false, false));
        Host.Step(5);
        // Follows the link that the session itself offers, so the page is opened as a task and
        // could complete it.
        RouterSingleton.PushUrl(PracticeTaskCards.FindNextLink(session.Value)!);
        Host.Step(60);
        Host.Click("Done");
        Host.WaitFor("End of activity");
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
        // Done was pressed without playing a track, which must leave the task open.
        Assert.False(session.Value.Tasks![0].Completed);
    }

    /// <summary>
    /// One address has no name and the other an unknown one. Both show the list, from which a jam
    /// can be opened as usual.
    /// </summary>
    [Theory]
    [InlineData("practice/jam/")]
    [InlineData("practice/jam/nowhere?id=1")]
    public void AnUnknownJamLeadsToTheList(string address)
    {
        OpenPage(address);
        Host.Click("By the fire");
        Host.Step(60);
        Assert.NotNull(Host.Find("Embers"));
    }
}
