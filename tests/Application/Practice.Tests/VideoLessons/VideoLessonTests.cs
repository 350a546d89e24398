/*
 * Runs video lessons inside the whole application and checks navigation, completion, notes,
 * subtitles, keyboard use and full screen. A test opens an address with OpenLesson, which returns
 * once the player can play, then calls Play to make sure that the video runs, and SeekTo to skip
 * most of it. Content and Player search the scenes anew at each access, because navigation may
 * replace the page. Completed lessons are read from the shared core model, so they can be checked
 * after the page is left.
 */
using Orvo.Music.Instrument;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Shell;
using Tirro.VideoLessons;

namespace Practice.Tests;

public sealed class VideoLessonTests : ApplicationTest
{
    /// <summary>
    /// Some tests replace "p=1" by "p=2" to reach the other video, so this text must occur just
    /// once in the address.
    /// </summary>
    private const string First =
        "video/lesson/module_1_2.json?p=1&lesson_number=1&module_number=2&collection=module_1_2";

    /// <summary>
    /// Throws if no video page is loaded, so use it only after such an address has been opened.
    /// </summary>
    private TirroVideoViewContent Content => Host.Stage.Scenes.Find<TirroVideoViewContent>()!;

    private MediaPlayer Player => Content.Object.GetBelow<VideoControls>(withInactive: true)!.Player;

    private static IReadOnlyCollection<int> CompletedLessons =>
        CoreModelLocator.CoreModel.Value.ContentVisits.GetCompletedLessons("module_1_2").ToArray();

    private void OpenLesson(string address = First)
    {
        Open(address);
        Host.WaitUntil(() => Player.CanPlay);
        Host.Step(5);
    }

    /// <summary>Presses the button that starts and pauses the video. Lessons start automatically. A router has the same
    /// name, so the button is found on the page.</summary>
    private void Play()
    {
        // Waits for the automatic start, so call this only for a lesson that starts by itself. The
        // first click then pauses and the second resumes, which leaves the video playing.
        Host.StepUntil(() => Player.IsPlaying);
        foreach (var isPlaying in new[] { false, true })
        {
            var corners = Content.Object.GetBelow<VideoControls>(withInactive: true)!.PlayButton.Rect.WorldCorners();
            Host.Click((corners[0] + corners[2]) / 2);
            Host.StepUntil(() => Player.IsPlaying == isPlaying);
        }
    }

    /// <summary>
    /// Calls the controls directly instead of clicking the slider, so it also works while they are
    /// hidden. The part runs from 0 at the start to 1 at the end.
    /// </summary>
    private void SeekTo(float part)
    {
        Content.Object.GetBelow<VideoControls>(withInactive: true)!.Rewind01(part);
        Host.WaitUntil(() => !Player.IsSeeking);
        Host.Step(3);
    }

    /// <summary>
    /// A left-handed learner in standard tuning is told about the mirrored picture, one in D tuning
    /// about the tuning of the video, and a right-handed one in standard tuning gets no note.
    /// </summary>
    [Theory]
    [InlineData(TuningType.Standard, true, "Filmed the other way round. Your diagrams fit.")]
    [InlineData(TuningType.D, false, "Filmed in G C E A")]
    [InlineData(TuningType.Standard, false, null)]
    public void TellsIfTheVideoShowsAnotherTuningOrHand(TuningType tuning, bool isLeft, string? words)
    {
        Open(First, model => model with
        {
            InstrumentDefinitionData = new(tuning),
            ProfileData = model.ProfileData with { IsLeftHanded = isLeft },
        });
        // Without a note the chain of lookups ends in null, which is what the last case expects.
        Assert.Equal(words, Host.Stage.Scenes.Find("Note")?.GetBelow<TextLabel>()?.Text);
    }

    [Fact]
    public void ExplainsWhyALessonIsSilent()
    {
        // Must be set before the lesson opens, because the lesson starts by itself and explains
        // the silence then.
        Host.HasSoundOutput = false;
        OpenLesson();
        Host.WaitFor("Toast");
        Host.Step(6 * 60);
        Assert.Null(Host.Stage.Scenes.Find("Toast"));
        // Pausing needs no explanation, continuing does.
        Host.PressKey(Key.Space);
        Host.Step(30);
        Assert.Null(Host.Stage.Scenes.Find("Toast"));
        Host.PressKey(Key.Space);
        Host.WaitFor("Toast");
    }

    [Fact]
    public void ADoubleClickOnTheNextLessonSkipsNone()
    {
        OpenLesson();
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Step(60);
        var card = Host.FindMiddle("Next lesson");
        Host.Click(card);
        Host.Step(8);
        // The second press follows 8 steps after the first at the same place, marked as a
        // repetition. If it counted as another click, the address would move on past lesson 2-3.
        Host.Stage.Pointers.Post(new(PointerPhase.Pressed, card) { IsRepeated = true });
        Host.Step();
        Host.Release(card);
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("lesson/"));
        // A second navigation would come late, so the address is checked only after these steps.
        Host.Step(60);
        Assert.StartsWith("lesson/2-3?", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void AMissingLessonShowsAnError()
    {
        Open("video/lesson/module_1_1.json?p=99");
        Host.WaitFor("Failure");
    }

    [Fact]
    public void ALessonIsCompletedOnceMostOfItWasWatched()
    {
        OpenLesson();
        Play();
        Assert.True(Host.IsKeptAwake);
        // Leaving after half of the video must not complete the lesson, while 0.95 further below
        // does.
        SeekTo(0.5f);
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.Empty(CompletedLessons);
        RouterSingleton.PushUrl(First);
        Host.Step(60);
        Host.WaitUntil(() => Player.CanPlay);
        Play();
        SeekTo(0.95f);
        Host.Click("Next lesson");
        Host.Step(60);
        Assert.Equal([1], CompletedLessons);
        Assert.StartsWith("lesson/2-3?", RouterSingleton.CurrentUrl);
        // The finished lesson is not in the history.
        Assert.Equal("home/", RouterSingleton.PreviousUrl);
        // The lesson page leads on to its own video without a click, so the test waits for the new
        // title and for playback.
        Host.WaitUntil(() => Content.Value.Current.Text == "From Am to C" && Player.IsPlaying);
        SeekTo(0.95f);
        // Nobody leaves the page this time: reaching 0.95 while playing is enough.
        Assert.Equal([1, 3], CompletedLessons.Order());
        // One event for each completed lesson. The first visit, left halfway, adds none.
        Assert.Equal(2, Progression.GetProgressionEventsForToday(
            CoreModelLocator.CoreModel.Value.ProgressionData.ProgressionEvents));
    }

    [Fact]
    public void ALessonCanBeWatchedAgain()
    {
        OpenLesson();
        Play();
        // The second round shows that the end screen also returns after a replay.
        for (var i = 0; i < 2; i++)
        {
            SeekTo(0.99f);
            Host.WaitFor("Watch it again");
            // A skipped video is not praised.
            Assert.Equal("That's the end", Host.Find("End of activity").GetAllBelow<TextLabel>().First().Text);
            Host.Click("Watch it again");
            Host.StepUntil(() => Player.IsPlaying);
            Assert.InRange(Player.Time, 0, 1);
        }
    }

    [Fact]
    public void PlayingAPausedLessonAtItsEndStartsOver()
    {
        OpenLesson();
        Play();
        Host.PressKey(Key.Space);
        // The video is paused here, so it is moved to its end without playing up to it. The next
        // Space has to start from zero, as there is nothing left to play.
        SeekTo(1);
        Host.PressKey(Key.Space);
        Host.StepUntil(() => Player.IsPlaying);
        Host.Step(60);
        Assert.InRange(Player.Time, 0, 3);
        // Jumping to the end of a paused video doesn't count as watching it.
        Assert.Empty(CompletedLessons);
    }

    [Fact]
    public void NeverShowsThePreviousVideo()
    {
        OpenLesson();
        Assert.Equal("Meet A minor", Content.Value.Current.Text);
        RouterSingleton.PushUrl("home/");
        Host.Step(60);
        RouterSingleton.PushUrl("video/lesson/module_1_1.json?p=3");
        // Checked without a step in between: the old title must be gone at once, not only when the
        // new lesson has loaded.
        Assert.Equal("", Content.Value.Current.Text);
        Host.WaitUntil(() => Content.Value.Current.Text == "Meet C major");
    }

    [Fact]
    public void GoingBackByKeyCompletesAWatchedLesson()
    {
        OpenLesson();
        Play();
        SeekTo(0.95f);
        Host.PressKey(Key.Escape);
        // After two steps the page may still be on its way out, but its sound must already be off.
        Host.Step(2);
        Assert.True(Player.IsMuted);
        Host.Step(60);
        Assert.Equal(("home/", 1), (RouterSingleton.CurrentUrl, CompletedLessons.Count));
    }

    [Fact]
    public void ClosingTheProgramCompletesAWatchedLesson()
    {
        OpenLesson();
        Play();
        SeekTo(0.95f);
        // Quits while the page is still open, so the lesson has to be completed by closing alone.
        Host.Stage.Quit();
        Host.Step();
        Assert.Equal([1], CompletedLessons);
    }

    [Fact]
    public void TheLastVideoLeadsToTheNextLesson()
    {
        // The same button leads to lesson 2-3 from p=1, but to 2-2 from p=2. The collection has to
        // stay in the address.
        OpenLesson(First.Replace("p=1", "p=2"));
        Host.Click("Next lesson");
        Host.StepUntil(() => RouterSingleton.CurrentUrl.StartsWith("lesson/2-2?"));
        Assert.Contains("collection=module_1_2", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheControlsHideInAWideWindow()
    {
        OpenLesson();
        Play();
        Host.Resize(892, 412);
        Host.Step(30);
        Assert.Equal(892, Host.Find("Screen").Rect.Width);
        var controls = Host.Find("Controls").Get<Group>()!;
        // With no input for 240 steps the controls hide. A tap, a moved pointer or the Tab key
        // brings them back, and each time the wait starts again.
        Host.Step(60 * 4);
        Assert.Equal((0, false), (controls.Alpha, controls.IsHitTestVisible));
        Host.Click(new Vector2(446, 200));
        Host.Step(30);
        Assert.Equal((1, true), (controls.Alpha, controls.IsHitTestVisible));
        Host.Step(60 * 4);
        Assert.Equal(0, controls.Alpha);
        Host.MoveTo(new(400, 180));
        Host.Step(30);
        Assert.Equal(1, controls.Alpha);
        Host.Step(60 * 4);
        // With the keyboard only.
        for (var i = 0; i < 2; i++)
        {
            Host.PressKey(Key.Tab);
            Host.Step(30);
        }

        Assert.Equal((1, true), (controls.Alpha, Host.Stage.Keys.Focused is Button));
        Host.Step(60 * 4);
        // The focus goes together with the controls. Otherwise the Space key below could press a
        // hidden button instead of pausing the video.
        Assert.Equal((0, null), (controls.Alpha, Host.Stage.Keys.Focused));
        Host.PressKey(Key.Space);
        // They stay while the video is paused.
        Host.Step(60 * 10);
        Assert.Equal((1, false), (controls.Alpha, Player.IsPlaying));
        var time = Player.Time;
        Host.PressKey(Key.Right);
        // The video is paused, so only the key can have moved the time by more than 5 seconds.
        Host.StepUntil(() => Player.Time > time + 5);
        Host.PressKey(Key.Space);
        Host.Step(60 * 4);
        Assert.Equal((0, true), (controls.Alpha, Player.IsPlaying));
        // They also return if the video pauses by itself.
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(30);
        Assert.Equal((1, false), (controls.Alpha, Player.IsPlaying));
        Host.Resize(412, 892);
        Host.Step(30);
        Assert.Equal((412, 1), (Host.Find("Screen").Rect.Width, controls.Alpha));
    }

    [Fact]
    public void LeavingThePageEndsFullScreen()
    {
        OpenLesson();
        Host.Click("Turn");
        Assert.True(Host.IsFullScreen);
        // In full screen the first Escape only ends that mode, and the page stays open.
        Host.PressKey(Key.Escape);
        Host.Step();
        Assert.False(Host.IsFullScreen);
        Assert.StartsWith("video/", RouterSingleton.CurrentUrl);
        Host.Click("Turn");
        // The page turned full screen on itself through its button, so it also has to end it when
        // it is left by navigation.
        RouterSingleton.PushUrl("home/");
        Host.StepUntil(() => !Host.IsFullScreen);
        // A window that was already in full-screen mode stays in it.
        Host.IsFullScreen = true;
        RouterSingleton.GoBack();
        Host.StepUntil(() => RouterSingleton.CurrentUrl.StartsWith("video/"));
        RouterSingleton.GoBack();
        Host.Step(60);
        Assert.True(Host.IsFullScreen);
    }

    [Fact]
    public void SubtitlesFadeInAFittingBox()
    {
        OpenLesson();
        var subtitles = Host.Stage.Scenes.Find<Subtitles>()!;
        subtitles.SetText("Sit up and rest the ukulele in your lap.", isAnimated: true);
        // Remembered while the text is there: the box must keep this width as it fades out, rather
        // than shrink around the empty text.
        var width = subtitles.Panel.Width;
        subtitles.SetText("", isAnimated: true);
        Host.Step(5);
        Assert.Equal(width, subtitles.Panel.Width);
        // Five steps are partway through the fade, and after 20 in all it is over.
        Assert.InRange(subtitles.Background.Alpha, 0.1f, 0.9f);
        Host.Step(15);
        Assert.Equal(0, subtitles.Background.Alpha);
    }

    [Fact]
    public void SubtitlesStayOffOnceDisabled()
    {
        OpenLesson();
        Play();
        Host.StepUntil(() => Player.Subtitle.Length > 0);
        Assert.Equal(1, Content.Object.Find("Captions/Box")!.Get<Group>()!.Alpha);
        Host.Click("Subtitles");
        Host.Step(30);
        var first = Player.Duration;
        RouterSingleton.PushUrl(First.Replace("p=1", "p=2"));
        // After the change of address, CanPlay may still be true for the old video. A different
        // duration proves that the new one is loaded, so the two videos need different lengths.
        Host.StepUntil(() => Player.CanPlay && Player.Duration != first);
        Play();
        Host.StepUntil(() => Player.Subtitle.Length > 0);
        // The player does have a subtitle at this moment, so only the learner's choice keeps the
        // box hidden.
        Assert.Equal(0, Content.Object.Find("Captions/Box")!.Get<Group>()!.Alpha);
    }

    /// <summary>
    /// Covers a missing lesson file, a missing video, and a name with an encoded slash that would
    /// lead up a folder. Each must end at the same error.
    /// </summary>
    [Theory]
    [InlineData("video/lesson/nowhere.json?p=1")]
    [InlineData("video/vimeo/nowhere.avi")]
    [InlineData("video/vimeo/..%2Fsongs")]
    public void AMissingVideoShowsAnErrorAndLeadsBack(string address)
    {
        Open(address);
        Host.WaitUntil(() => Content.Object.Find("Failure") is { Active: true });
        // The play button needs its icon even though no video ever loaded to set its state.
        Assert.NotNull(Content.Object.GetBelow<VideoControls>(withInactive: true)!.PlayButton.Shape);
        Host.Step(5);
        Host.Click(FromTopLeft(30, 30));
        Host.Step(60);
        Assert.NotEqual(address, RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void ShowsChordsOfASongAsVideosOrDiagrams()
    {
        Open("video/?id=101");
        Host.WaitUntil(() => Player.CanPlay);
        Assert.True(Content.Object.GetBelow<TirroChordButtonHandler>()!.ButtonCount > 1);
        // There is no video for this chord, so the diagram takes its place and the player has
        // nothing left to play.
        Content.OnChordButtonPressed("F#m");
        Host.Step(10);
        Assert.Equal((true, false), (Host.Find("Diagram").Active, Player.CanPlay));
    }
}
