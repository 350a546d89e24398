/*
 * Drives a playing song through a simulated host that clicks, presses keys and steps frames, and
 * then compares the transport with what a learner should see and hear. A test opens the song page,
 * starts the song with Play() or a click, acts, steps some frames so that the page can react, and
 * then asserts. Transport.Position counts bars of four beats, so tolerances such as 0.5f are parts
 * of a bar and leave room for the frames played in the meantime. Points on sliders come from
 * WorldCorners(), which runs from the bottom left over the top left and top right to the bottom
 * right, with Y growing upwards.
 */
using Backend;
using Modules.Audio;
using Tirro.Model;
using Tirro.PlayAlong;
using Tirro.Songs;

namespace Playing.Tests;

/// <summary>Uses the controls of a playing song.</summary>
public sealed class SongControlsTests : SongPageTest
{
    [Fact]
    public void PlaysPausesAndJumps()
    {
        // The steps build on each other: the position noted after the first pause is the reference
        // for the stillness, for the jump forwards and for the jump back at the end.
        Open();
        Play();
        Assert.True(Host.IsKeptAwake);
        Assert.Equal("101", CoreModelLocator.CoreModel.Value.MySongs.RecentlyPlayed.First());
        Host.PlayUntil(Transport, 1.5f);
        Assert.Equal((2, 0), Player.Follower.Rows.ActiveChord);
        Host.Click("Play");
        // The pause gets five frames to take effect before the position is noted. The next 30
        // frames must then leave it exactly equal, without a tolerance.
        Host.Step(5);
        var position = Transport.Position;
        Host.Step(30);
        Assert.Equal(position, Transport.Position);
        Host.PressKey(Key.Right);
        Host.Step(10);
        // Ten seconds at 88 beats per minute.
        Assert.Equal(position + 10 * 88 / 240f, Transport.Position, 0.05f);
        // The jump must not start a paused song. At 88 beats per minute it covers 10 × 88 / 60 =
        // 14.7 beats, or about 3.67 bars.
        Assert.False(Transport.Transporting);
        Host.PressKey(Key.Space);
        Host.Step(10);
        Assert.True(Transport.Transporting);
        Host.PressKey(Key.Tab);
        Assert.Equal("Play", (Host.Stage.Keys.Focused as Component)?.Object.Name);
        Host.Click("back-10");
        Host.Step(10);
        // The jump back cancels the jump forwards. The song has been playing again since Space was
        // pressed, hence the wider tolerance of 0.3 bars.
        Assert.Equal(position, Transport.Position, 0.3f);
        // Pausing doesn't count the song again.
        var count = Cloud.Database.Root.Child("v1/song_stats/standard/101/count");
        // The count reaches the database some time after the song has started, so the test steps
        // frames until there is a value at all.
        Host.StepUntil(() => Wait(count.GetValueAsync()).Value is not null);
        Assert.Equal(1L, Wait(count.GetValueAsync()).Value);
        var statistics = Host.Stage.Scenes.Find<SongPlayStatisticsBehaviour>()!;
        // Counting once more by hand must give 2. This shows that the counter does rise, and that
        // the 1 above isn't just a value that stays put.
        Wait(statistics.CountSongPlay("101"));
        Assert.Equal(2, Wait(statistics.GetWeights())["101"]);
    }

    /// <summary>
    /// Closing the menu must restore the state from before it opened: a playing song goes on, and a
    /// song that the learner had paused stays paused.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheSongWaitsForItsMenu(bool isPlaying)
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 1.1f);
        if (!isPlaying)
            Host.PressKey(Key.Space);
        // A hasty learner clicks twice.
        Host.Click("three-dots");
        // The second click goes to a point and not to a name, so it lands on whatever lies there
        // by then. It must neither close the menu nor upset the state to which the song returns.
        Host.Click(Host.Find("three-dots").Rect.WorldMiddle);
        Host.WaitFor("Song actions");
        var position = Transport.Position;
        Host.Step(60);
        Assert.Equal((false, position), (Transport.Transporting, Transport.Position));
        Host.PressKey(Key.Escape);
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Song actions"));
        Assert.Equal(isPlaying, Transport.Transporting);
    }

    /// <summary>Both hands are at the ukulele, and Space is the one large key.</summary>
    [Fact]
    public void SpacePausesAfterAVersionWasChosenByKeys()
    {
        Open();
        Play();
        // With the focus on the version's button, the first Space chooses that version. The second
        // one has to pause the song, although the button was the last thing used by key.
        Host.Stage.Keys.Focus(Host.Find("No tune").Get<Button>());
        Host.PressKey(Key.Space);
        // Until the version has loaded, a spinner covers the page.
        Host.StepUntil(() => !Transport.IsLoading);
        Host.PlayUntil(Transport, Transport.Position + 0.3f);
        Host.PressKey(Key.Space);
        Host.Step(10);
        Assert.False(Transport.Transporting);
    }

    [Fact]
    public void TheScreenMaySleepFiveMinutesAfterTheSongHasPaused()
    {
        Open();
        Play();
        Host.Click("Play");
        // Four minutes lie within the limit, and two more make six, which is past it. The two
        // frames after each advance let the page notice the new time.
        Host.Time.Advance(TimeSpan.FromMinutes(4));
        Host.Step(2);
        Assert.True(Host.IsKeptAwake);
        Host.Time.Advance(TimeSpan.FromMinutes(2));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
        Play();
        Host.Step(2);
        Assert.True(Host.IsKeptAwake);
    }

    [Fact]
    public void HoldingThePositionSliderPausesTheSong()
    {
        Open();
        Play();
        var slider = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners();
        // The mean of two opposite corners is the middle of the slider, which stands for half of
        // the song's duration.
        var middle = (slider[0] + slider[2]) / 2;
        Host.Press(middle);
        Host.Step(20);
        // The song rests as long as the pointer is down. Releasing it resumes the song at the
        // chosen place, without another click on Play.
        Assert.False(Transport.Transporting);
        Host.Release(middle);
        Host.Step(20);
        Assert.True(Transport.Transporting);
        Assert.Equal(Transport.Duration / 2, Transport.Position, 0.5f);
    }

    [Fact]
    public void ASongThatLoadsWhileItsSliderIsHeldPlaysAfterwards()
    {
        Open();
        Play();
        var slider = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldMiddle;
        Host.Press(slider);
        // Loading falls between press and release, so the pause caused by the held slider has to
        // survive it and still end with the release.
        Player.States.Load();
        Host.Step(5);
        Host.Release(slider);
        Host.Step(20);
        Assert.Equal((false, true), (Player.States.IsPausing, Transport.Transporting));
    }

    /// <summary>The progress bar is thin, and learners don't look at their finger.</summary>
    [Fact]
    public void ADragStaysWithItsSlider()
    {
        Open();
        Play();
        var position = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldCorners();
        // The pointer ends 50 units above the middle of the bar, well off the thin slider. The
        // position must follow its X alone and reach half of the duration.
        Host.Drag(position[0] + new Vector2(5, 5), (position[0] + position[2]) / 2 + new Vector2(0, 50));
        Host.Step(20);
        Assert.True(Transport.Transporting);
        Assert.Equal(Transport.Duration / 2, Transport.Position, 0.5f);
        var tempo = Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners();
        // Drags from the right end to the left end in three frames, again leaving the slider
        // upwards. The left end selects 62, the slowest tempo, though the range itself starts at
        // 0.
        Host.Drag(tempo[2] - new Vector2(2, 5), tempo[0] + new Vector2(2, 50), frames: 3);
        Host.StepUntil(() => !Transport.IsLoading);
        Assert.Equal(62, Transport.Tempo);
    }

    [Fact]
    public void ADragOfTheLastSongDoesNotHoldTheNextOne()
    {
        Open();
        Play();
        var position = Host.Find("Position").GetBelow<Slider>()!.Rect.WorldMiddle;
        Host.Press(position);
        RouterSingleton.HandleLink("karaoke/102/player/");
        // The link gets two frames while the pointer is still down, so the release happens after
        // the page has begun to change.
        Host.Step(2);
        Host.Release(position);
        // HasSong alone could still be true for the song before, so the wait also asks for the
        // identifier 102.
        Host.StepUntil(() => HasSong && Player.Content?.SongId == "102");
        Host.Step(20);
        Host.Click("Play");
        // If the hold were carried over from song 101, song 102 would remain paused and this wait
        // would not be fulfilled.
        Host.StepQuicklyUntil(() => Transport.Transporting);
    }

    [Fact]
    public void AClickOnThePositionSliderEndsTheCountIn()
    {
        Open();
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // Clicks Play directly and then the slider at once, so that the jump falls into the
        // count-in.
        Host.Click("Play");
        var slider = Host.Find("Position").GetBelow<Slider>()!;
        Host.Click(slider.Rect.WorldMiddle);
        Host.StepUntil(() => Transport is { Transporting: true, IsLoading: false });
        Host.Step(30);
        Assert.False(Transport.Counting);
        Assert.Equal(Transport.Duration / 2, Transport.Position, 0.5f);
    }

    [Fact]
    public void ChangingTempoOrVersionKeepsThePosition()
    {
        Open();
        Play();
        Host.PlayUntil(Transport, 1.2f);
        // Two units from the left end is the slowest tempo. The new tempo needs another recording,
        // so the test waits for loading to end before it looks at the transport.
        Host.Click(Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners()[0] + new Vector2(2, 20));
        Host.StepUntil(() => !Transport.IsLoading);
        Assert.Equal(62, Transport.Tempo);
        Host.Click(Host.Find("Versions").GetAllBelow<Button>()[^1].Rect.WorldMiddle);
        Host.Step(2);
        Host.StepUntil(() => !Transport.IsLoading);
        Host.Step(30);
        Assert.Equal(((int)SongStreamVersion.Metronome, 62), (Transport.Version, Transport.Tempo));
        Assert.Equal(
            SongStreamVersion.Metronome, CoreModelLocator.CoreModel.Value.TirrookeData.StreamVersioPreference);
        Assert.True(Transport.Transporting);
        // A restart would put the position below 1.2. The upper bound leaves 0.6 bars for the
        // frames that were played between the two changes.
        Assert.InRange(Transport.Position, 1.2f, 1.8f);
        RouterSingleton.PushUrl("karaoke/102/player/");
        // Opening another song shows that the version is kept as a preference and not just for the
        // current song. The 20 frames let the page change first, as HasSong may still hold for the
        // old one.
        Host.Step(20);
        Host.StepUntil(() => HasSong);
        Assert.Equal((int)SongStreamVersion.Metronome, Transport.Version);
    }

    [Fact]
    public void ReportsAMissingSoundOutput()
    {
        Open();
        Host.StepUntil(() => HasSong);
        var info = Host.Find("Versions").GetBelow<SongTypeTooltip>()!.Object.GetOrAdd<TextLabel>();
        Assert.Equal("The whole band with its tune", info.Text);
        // The property sets what the host has, and ChangeOutput tells the page about it. The order
        // matters, because the page looks for an output when it is told.
        Host.HasSoundOutput = false;
        Host.ChangeOutput("");
        Host.Step();
        Assert.StartsWith("No loudspeaker found", info.Text);
        Host.HasSoundOutput = true;
        Host.ChangeOutput("Speakers");
        Host.Step();
        Assert.Equal("The whole band with its tune", info.Text);
    }

    /// <summary>The slider's range begins at a tempo of 0.</summary>
    [Theory]
    [InlineData(0.8f, 75, 0.75f)]
    [InlineData(0.75f, 75, 0.75f)]
    [InlineData(0.2f, 62, 0.5f)]
    public void TheTempoSliderStopsAtTheSlowestTempo(float part, int tempo, float shown)
    {
        Open();
        Play();
        var slider = Host.Find("Tempo bar").GetBelow<Slider>()!;
        var corners = slider.Rect.WorldCorners();
        // Goes along the bottom edge from left to right by the given part, then 20 units up into
        // the slider. At 0.8 the knob snaps back to 0.75 and the tempo is 75. At 0.2 it stops at
        // 0.5 and the tempo is 62.
        Host.Click(Vector2.Lerp(corners[0], corners[3], part) + new Vector2(0, 20));
        Host.StepUntil(() => !Transport.IsLoading);
        Assert.Equal((tempo, shown), ((int)Transport.Tempo, slider.Fraction));
    }

    [Fact]
    public void PausingDuringTheCountInRestartsIt()
    {
        Open();
        Host.StepUntil(() => HasSong);
        Host.Step(20);
        // The second round shows that the count-in starts afresh after a pause: it has to be
        // counting again after 40 frames, and the position has to be still at 0.
        for (var i = 0; i < 2; i++)
        {
            Host.Click("Play");
            Host.Step(40);
            Assert.True(Transport.Counting);
            Host.Click("Play");
            Host.Step(10);
            Assert.Equal((false, false), (Transport.Counting, Transport.Transporting));
            Assert.Equal(0, Transport.Position, 0.001f);
        }
    }

    [Fact]
    public void LoadingAtTheStartAddsNoSecondCountIn()
    {
        Open();
        Play();
        // At the start a song normally counts in. Here it was already playing when it was rewound,
        // so loading must resume it directly.
        Player.SongTransport.RewindToStart();
        Player.States.Load();
        Host.Step(5);
        Assert.Equal((false, true), (Transport.Counting, Transport.Transporting));
    }

    [Theory]
    [InlineData(412, 892)]
    [InlineData(892, 412)]
    [InlineData(1200, 800)]
    [InlineData(892, 557)]
    public void EachBarEntersFromBelowTheVisibleArea(int width, int height)
    {
        Host.Resize(width, height);
        Open();
        Host.StepUntil(() => HasSong);
        Host.Step(60);
        Assert.True(IsBelow("Bar 2"));
        Play();
        Host.PlayUntil(Transport, 1.5f);
        // Steps until the bar has just been created, near position 2. It has to lie out of sight
        // at that moment, or it would pop up in front of the learner.
        Host.StepQuicklyUntil(() => Host.Stage.Scenes.Find("Bar 4") is not null);
        Assert.InRange(Transport.Position, 1.9f, 2.1f);
        Assert.True(IsBelow("Bar 4"));

        // The ring around the first chord is the highest element.
        bool IsBelow(string bar) =>
            Host.Find(bar).GetAllBelow<RectNode>().First(static p => p.Object.Name == "Edge").WorldCorners()[1].Y
            < Host.Find("Scroll").Rect.WorldCorners()[0].Y;
    }

    [Fact]
    public void ShowsTheTutorialBeforeTheFirstSong()
    {
        Open(isFirstSong: true);
        Host.WaitFor("I'm wearing headphones");
        Host.Click("I'm wearing headphones");
        Host.StepUntil(() => HasSong);
        Host.Step(60);
        // The microphone has to be hearing before the tutorial is read, not just once the song
        // plays.
        Assert.True(Player.Follower.Microphone.IsHearing);
        ReadTutorial();
        Assert.True(CoreModelLocator.CoreModel.Value.TirrookeData.TutorialShown);
        Play();
        Host.Resize(1366, 768);
        Host.Step(60);
        Assert.True(LayoutManager.IsLandscape);
        Assert.True(Transport.Transporting);
    }

    [Fact]
    public void TheSongPausesDuringTheTutorial()
    {
        AudioRouting.IsWearingHeadphones = true;
        Open();
        Play();
        // The task isn't awaited, because the tutorial lasts until its buttons are clicked further
        // below.
        Player.KaraokeTutorial.Activate().LogErrors();
        Host.WaitFor("Bubble");
        Host.Step(60);
        Assert.False(Transport.Transporting || Transport.Counting);
        ReadTutorial();
        Host.StepQuicklyUntil(() => Transport.Transporting);
    }

    [Fact]
    public void TheBeatsFillTheRowInEachWindowSize()
    {
        Open();
        Play();
        // The sizes follow each other in one playing song, so every layout has to replace the one
        // before without stopping the music.
        foreach (var (width, height) in new[] { (412, 892), (1366, 768), (1100, 768), (900, 400) })
        {
            Host.Resize(width, height);
            Host.Step(10);
            Assert.InRange(LastBeat(), 0.8f, 1);
        }

        Assert.True(Transport.Transporting);

        // Returns the position as a fraction of the row's width.
        float LastBeat()
        {
            var row = Host.Find("Bar 1").Rect.WorldCorners();
            var last = Host.Find("Bar 1").GetAllBelow<RectNode>().Where(static part => part.Object.Name == "Beat")
                .Max(static beat => beat.WorldMiddle.X);
            // In a row from 100 to 500, a last beat at 460 gives 360 / 400 = 0.9, which is within
            // the bounds.
            return (last - row[0].X) / (row[2].X - row[0].X);
        }
    }

    [Fact]
    public void OpeningTheSongTwiceShowsOneTutorial()
    {
        Open("learn/", isFirstSong: true);
        Host.OpenLink("tirro://" + Address);
        Host.WaitFor("I'm wearing headphones");
        Host.Step(300);
        // The same song is linked in a second form, with its address escaped behind "to/", while
        // the first opening is still asking about headphones.
        Host.OpenLink("tirro://to/" + Uri.EscapeDataString(Address));
        Host.StepUntil(() => Player is { KaraokeTutorial.IsRunning: true });
        Host.Step(60);
        ReadTutorial();
        Host.Step(60);
        // One reading has to be enough. A second tutorial, started by the second link, would still
        // be running here.
        Assert.False(Player.KaraokeTutorial.IsRunning);
    }

    /// <summary>
    /// Clicks through the two steps of the tutorial, which must be on the screen already. The
    /// button is looked up again in each round, as the first click may have replaced it, and 60
    /// frames let the change settle.
    /// </summary>
    private void ReadTutorial()
    {
        for (var i = 0; i < 2; i++)
        {
            Host.Click(Player.KaraokeTutorial.Body.GetAllBelow<Button>()[0].Rect.WorldMiddle);
            Host.Step(60);
        }
    }
}
