/*
 * Drives the pages for strumming patterns with simulated clicks, keys and frames, and compares
 * what is shown with what is heard. Most tests call OpenPage, press "Play" for free strumming or
 * "Start" for a practice with a count-in, step some frames, and then read the state through
 * Content. Sixty frames make one second, so the frame counts follow from the tempo in the address.
 * Sound is examined by assigning an empty list to Host.PlayedSamples just before the part of
 * interest.
 */
using Orvo.Music.Instrument;
using Orvo.UI.Visual;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Practice;
using Tirro.Shell;

namespace Practice.Tests;

/// <summary>The page of a strumming pattern.</summary>
public sealed class StrumPageTests : ApplicationTest
{
    /// <summary>
    /// Length of one frame in samples of a single channel, 735 at 44,100 samples per second.
    /// </summary>
    private const int Frame = Mixer.Rate / 60;

    /// <summary>
    /// Searched again on each access, so it follows a page that was left and reopened. It must be
    /// read only while such a page is shown.
    /// </summary>
    private StrumPageViewContent Content => Host.Stage.Scenes.Find<StrumPageViewContent>()!;

    private string Title => Host.Find("Name").Get<TextLabel>()!.Text;

    /// <summary>
    /// Opens a page with the tutorial marked as shown, so that no help covers the buttons. The
    /// sounds replace the stored selection, and with none given the selection is empty. The title
    /// is filled in late, so its text tells when the page is ready.
    /// </summary>
    private void OpenPage(string address, params StrumSoundType[] sounds)
    {
        Open(address, model => model with
        {
            TirrookeData = model.TirrookeData with { StrummingTutorialShown = true },
            StrumPracticeData = new() { StrumSoundType = [.. sounds] },
        });
        Host.StepUntil(() => Title.Length > 0);
        Host.Step(60);
    }

    /// <summary>Compares the clicks with the picture at the same time, also after a change of the tempo.</summary>
    [Theory]
    [InlineData(40, 0.75f)]
    [InlineData(66, 1)]
    [InlineData(113, 0.6f)]
    [InlineData(200, 0.7f)]
    public void StrokesAreShownInTimeWithTheSound(int tempo, float newTempo)
    {
        OpenPage($"practice/strum/8-1?bpm={tempo}&tempo={tempo}", StrumSoundType.Metronome);
        List<(int Sample, int Stroke)> strokes = [];
        var stroke = -1;
        // The samples of both channels alternate in this list, so half its count is the position
        // in time. The listener is added before the click, which gives the first stroke the number
        // 0 and makes each number equal to its index in the list.
        Host.PlayedSamples = [];
        // The sound of a frame is written before the frame begins.
        Content.Strumming.OnStroke.AddListener(_ => strokes.Add((Host.PlayedSamples.Count / 2 - Frame, ++stroke)));
        Host.Click("Play");
        Host.Step(600);
        // The last stroke at the old tempo. Since its number is its index, the one after it is
        // found below at change.Stroke + 1.
        var change = strokes[^1];
        Content.Strumming.SetTempo(newTempo);
        Host.Step(600);
        Assert.Equal(tempo * newTempo, Content.Strumming.Tempo, 1.0f);
        // Keeps one of the two channels, so that indexes match the positions stored with the
        // strokes.
        float[] samples = [.. Host.PlayedSamples.Where(static (_, i) => i % 2 == 0)];
        // Two strokes make a beat here, so the even ones fall on beats. The last is left out
        // because its sound may not be recorded completely yet.
        var beats = strokes.Where(static at => at.Stroke % 2 == 0 && at.Stroke > 0).SkipLast(1).ToArray();
        // Assert.All would pass on an empty array, hence the lower bound. In the slowest case, 10
        // s at 40 and 10 s at 30 beats per minute give about 11.7 beats, from which the first and
        // the last are dropped.
        Assert.InRange(beats.Length, 10, 100);
        // There are 44.1 samples in a millisecond, so a click may be 10 ms early or late.
        Assert.All(beats, beat => Assert.InRange((Onset(samples, beat.Sample) - beat.Sample) / 44.1, -10, 10));
        // The tempo changes within one stroke, so that none is skipped or repeated.
        var next = strokes[change.Stroke + 1];
        // Half a beat lasts 30 / tempo seconds: for 40 * 0.75 = 30 beats per minute that is 1 s,
        // with 0.1 s of tolerance.
        Assert.InRange((next.Sample - change.Sample) / (double)Mixer.Rate, 0, 30.0 / (tempo * newTempo) + 0.1);
    }

    /// <summary>Against another metronome, even a fraction of a beat would soon be audible.</summary>
    [Theory]
    [InlineData(0.77f)]
    [InlineData(0.2f)]
    public void ShowsTheTempoThatIsPlayed(float part)
    {
        OpenPage("practice/tempotrainer/8-1?bpm=80", StrumSoundType.Metronome);
        Host.PressKey(Key.Space);
        Host.Step(180);
        var slider = Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners();
        // Corners 0 and 2 lie diagonally opposite, so the point is at this part of the width and
        // still inside the slider.
        Host.Click(Vector2.Lerp(slider[0], slider[2], part));
        Host.Step(60);
        // Compares the text with the unrounded number. A label of 62 for a played tempo of 61.6
        // would fail.
        Assert.Equal(Host.Find("Beats").GetBelow<TextLabel>()!.Text, $"{Content.Strumming.Tempo}");
    }

    /// <summary>The hand is vertical on each beat, also while the tempo is changed.</summary>
    [Theory]
    [InlineData("8-2")]
    [InlineData("3-1")]
    public void TheMetronomeHandSwingsOnTheBeat(string pattern)
    {
        OpenPage($"practice/tempotrainer/{pattern}?bpm=80&chords=F,C", StrumSoundType.Metronome);
        Host.Click("Start");
        Host.Step(150);
        var hand = Content.Strumming.Metronome!.HandTransform;
        List<(float Beat, float Angle)> swings = [];
        for (var frame = 0; frame < 600; frame++)
        {
            // From frame 101 to 159 the tempo falls in small steps, from about 0.99 to 0.61 of its
            // first value, as if a slider were dragged.
            if (frame is > 100 and < 160)
                Content.Strumming.SetTempo(1 - (frame - 100) / 150f);
            Host.Step();
            // Seconds / 60 * tempo gives beats, and the remainder is the position within the beat.
            // At a tempo of 80, 3 s are 4 beats, so the remainder is 0.
            swings.Add((Content.Strumming.Strumminator.Time / 60 * Content.Strumming.Tempo % 1, hand.Rotation));
        }

        // The expected angle is 0 on the beat and 45 degrees halfway to the next. The hand swings
        // to the other side on every second beat, so only the size of the angle is compared.
        Assert.All(swings, static at => Assert.Equal(45 * Math.Sin(Math.PI * at.Beat), Math.Abs(at.Angle), 5.0));
        // The sign was ignored above, so this makes sure that the hand really reaches both sides.
        Assert.True(swings.Max(static at => at.Angle) > 40 && swings.Min(static at => at.Angle) < -40);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.25)]
    public void TheVideoStaysInTimeWithTheSound(double delay)
    {
        // Wireless headphones have a long latency.
        Host.Stage.Mixer.LatencySeconds = delay;
        OpenPage("practice/strum/8-2?bpm=100", StrumSoundType.ExampleUke);
        Host.Click("Play");
        foreach (var tempo in new[] { 1, 0.7f })
        {
            Content.Strumming.SetTempo(tempo);
            Host.StepUntil(() => Content.Strumming.Video!.Beat > 1);
            Host.Step(60);
            var heard = Content.Strumming.Strumminator.Time / 60 * Content.Strumming.Tempo;
            // The video repeats, so whole multiples of 4 beats are ignored: beat 1.5 of the video
            // fits beat 9.5 of the sound. The tolerance of 0.05 beats is 30 ms at a tempo of 100.
            Assert.Equal(0, Math.IEEERemainder(Content.Strumming.Video!.Beat - heard, 4), 0.05);
        }
    }

    [Theory]
    [InlineData(TuningType.LowG, true)]
    [InlineData(TuningType.Baritone, false)]
    public void OffersTheVideoOnlyForMatchingTunings(TuningType tuning, bool isOffered)
    {
        // OpenPage can't set the tuning, so the tutorial has to be marked as shown here as well.
        Open("practice/strum/8-2?bpm=100", model => model with
        {
            TirrookeData = model.TirrookeData with { StrummingTutorialShown = true },
            InstrumentDefinitionData = new(tuning),
        });
        Host.WaitFor("Play");
        Host.StepUntil(() => Title.Length > 0);
        Host.Step(60);
        Assert.Equal(isOffered, Host.Stage.Scenes.Find("Segments") is not null);
    }

    /// <summary>Also covers a hand that is hidden at first.</summary>
    [Theory]
    [InlineData(StrumPageState.Diagram)]
    [InlineData(StrumPageState.Video)]
    public void TheStrummingHandCrossesAllStrings(StrumPageState first)
    {
        OpenPage("practice/strum/8-2?bpm=100", StrumSoundType.ExampleUke);
        var sections = Host.Find("Segments").GetOrAdd<MultiToggle>();
        // The value of the state is used as the index of its toggle, so both have to keep the same
        // order.
        Host.Click(sections.Toggles[(int)first].Object.Rect.WorldMiddle);
        Host.Step(30);
        Host.Click("Play");
        Host.Step(100);
        // Only the diagram is measured. When the page began with the video, the hand first becomes
        // visible here, in the middle of the strumming.
        Host.Click(sections.Toggles[(int)StrumPageState.Diagram].Object.Rect.WorldMiddle);
        Host.Step(30);
        var hand = Host.Stage.Scenes.Find<StrummingHand>()!;
        List<float> tips = [];
        // A beat takes 36 frames at a tempo of 100, so 80 frames contain more than two full beats
        // and with them both ends of the movement.
        for (var i = 0; i < 80; i++)
        {
            Host.Step();
            tips.Add(hand.Tip!.WorldMiddle.Y);
        }

        var strings = hand.Strings.Select(static shaker => shaker.Object.Rect.WorldMiddle.Y).ToArray();
        Assert.True(tips.Max() > strings.Max() && tips.Min() < strings.Min());
        // The movement also has to be centred on the strings, as a hand that is shifted could
        // still cross them all.
        Assert.Equal(strings.Average(), (tips.Max() + tips.Min()) / 2, 15f);
    }

    [Fact]
    public void ShowsTheChordOfEachRound()
    {
        OpenPage("practice/strum/8-1?bpm=120&chords=C,F,G7", StrumSoundType.ExampleUke);
        var held = Host.Stage.Scenes.Find<HeldChord>()!;
        Host.Click("Play");
        List<string> seen = [];
        // Four beats at a tempo of 120 take 2 s, or 120 frames. The fifth round begins near frame
        // 480, so 500 frames show five chords, and the list starts again after G7.
        for (var i = 0; i < 500; i++)
        {
            Host.Step();
            if (seen.Count == 0 || seen[^1] != held.Chord)
                seen.Add(held.Chord);
        }

        Assert.Equal(["C", "F", "G7", "C", "F"], seen);
    }

    [Theory]
    [InlineData("practice/strum/8-1?bpm=60&lesson=x", true)]
    [InlineData("practice/strum/8-1?bpm=60", false)]
    public void TheTutorialPausesTheStrumming(string address, bool goesOn)
    {
        OpenPage(address, StrumSoundType.ExampleUke);
        // The lesson in the address turns the page into a practice with a count-in of 4 s. Its
        // help is opened after half a second, before the first stroke, while free strumming is
        // already running when it is interrupted.
        Host.Click(goesOn ? "Start" : "Play");
        // The count-in continues after the help is closed.
        Host.Step(goesOn ? 30 : 180);
        Host.Click("help");
        Host.Step(180);
        Assert.False(Content.Strumming.IsPlaying);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Assert.Equal(goesOn, Content.Strumming.IsPlaying);
    }

    /// <summary>The task of a chest leads to the list of patterns, and needs a completed exercise.</summary>
    [Fact]
    public void APatternFromTheListOpensAsAPractice()
    {
        Open("learn/strum_patterns.json");
        Host.WaitFor("LearnCard").Get<LearnCardRenderer>()!.Select();
        // On this page, free strumming has a "Play" button at first. Waiting for "Start" shows
        // that the pattern was opened as a practice.
        Host.WaitFor("Start");
        Assert.StartsWith("practice/strum/4-1", RouterSingleton.CurrentUrl);
    }

    /// <summary>Resizes the window while the page is open.</summary>
    [Theory]
    [InlineData("practice/strum/8-1?bpm=60&lesson=x")]
    [InlineData("practice/strum/8-5?bpm=60")]
    [InlineData("practice/tempotrainer/8-1?bpm=84&chords=C,F")]
    [InlineData("karaoke/102/strum/")]
    public void PartsNeverOverlapInAnyWindowSize(string address)
    {
        OpenPage(address);
        foreach (var (width, height) in new[] { (360, 640), (892, 412), (900, 600), (1920, 1080), (412, 892) })
        {
            Host.Resize(width, height);
            Host.Step(10);
            // Parts that the page doesn't have are null and dropped by OfType. A part without an
            // active child shows nothing, so its rectangle may lie anywhere.
            var parts = new[] { "Top", "Picture", "Row", "Time", "Panel" }.Select(Host.Stage.Scenes.Find)
                .OfType<SceneObject>().Where(static part => part.Children.Any(static shown => shown.Active))
                .Select(static part => (part.Name, Corners: part.Rect.WorldCorners())).ToArray();
            // With too few parts found, the checks below would pass without comparing anything.
            Assert.InRange(parts.Length, 4, 5);
            Assert.All(parts, part => Assert.True(
                part.Corners[0].X > -1 && part.Corners[0].Y > -1 && part.Corners[2].X < width + 1
                && part.Corners[2].Y < height + 1, $"{part.Name} leaves {width}x{height}"));
            foreach (var (i, (name, one)) in parts.Index())
            {
                // Skipping the parts up to this one compares each pair once, which makes 6 pairs
                // for four parts and 10 for five.
                foreach (var (other, two) in parts.Skip(i + 1))
                {
                    // Two rectangles are apart if one ends before the other begins on at least one
                    // axis. Up to one unit of overlap is accepted for rounding.
                    Assert.True(
                        one[2].X < two[0].X + 1 || two[2].X < one[0].X + 1 || one[2].Y < two[0].Y + 1
                        || two[2].Y < one[0].Y + 1, $"{name} and {other} meet in {width}x{height}");
                }
            }
        }
    }

    [Fact]
    public void TheProgressLineGrowsWithThePattern()
    {
        OpenPage("practice/strum/8-1?bpm=60", StrumSoundType.ExampleUke);
        var line = Host.Stage.Scenes.Find<StrummingSliderMover>()!.SliderMover;
        Host.Click("Play");
        // Four beats take four seconds.
        Host.Step(3 * 60);
        // Three of four seconds are 0.75 of the line. The tolerance of 0.05 is 0.2 s, or 12
        // frames.
        Assert.Equal(0.75f, line.Scale.X, 0.05f);
        // The same button pauses, and the line has to return to its start instead of staying where
        // it was.
        Host.Click("Play");
        Host.Step(2);
        Assert.Equal(0, line.Scale.X);
    }

    [Theory]
    [InlineData("", "Play")]
    [InlineData("&lesson_number=1", "Start")]
    public void UnpluggingHeadphonesPausesTheStrumming(string lesson, string begin)
    {
        OpenPage("practice/strum/8-1?bpm=60" + lesson, StrumSoundType.ExampleUke);
        Host.Click(begin);
        // The count-in of the lesson takes 240 frames at this tempo, so after 300 both cases are
        // strumming.
        Host.Step(300);
        Assert.True(Content.Strumming.IsPlaying);
        Host.ChangeOutput("Speakers", isLoss: true);
        Host.Step(2);
        // The strumming and the practice keep separate states, and both have to stop. Otherwise
        // the next press of "Play" could act on the wrong one.
        Assert.Equal((false, false), (Content.Strumming.IsPlaying, Content.Practice.IsStrumming));
        Host.Click("Play");
        Host.Step(2);
        Assert.True(Content.Strumming.IsPlaying);
    }

    /// <summary>During the count-in, it has to be started again.</summary>
    [Theory]
    [InlineData("", "Play", 180, "Play")]
    [InlineData("&lesson_number=1", "Start", 300, "Play")]
    [InlineData("&lesson_number=1", "Start", 60, "Start")]
    public void StrummingStaysPausedWhenTheWindowIsRestored(string lesson, string begin, int frames, string resume)
    {
        OpenPage("practice/strum/8-1?bpm=60" + lesson, StrumSoundType.ExampleUke);
        Host.Click(begin);
        // The count-in ends after 240 frames: 60 lies within it and 300 after it, which decides
        // the button needed to go on.
        Host.Step(frames);
        Host.Pause();
        Host.Resume();
        Host.Step(180);
        Assert.False(Content.Strumming.IsPlaying);
        Host.Click(resume);
        // The limit of 300 frames leaves room for a whole new count-in of 240.
        Host.StepUntil(() => Content.Strumming.IsPlaying, 300);
    }

    [Fact]
    public void TheScreenMaySleepFiveMinutesAfterTheLastStroke()
    {
        OpenPage("practice/strum/8-1?bpm=60", StrumSoundType.ExampleUke);
        Host.Click("Play");
        // Moves the clock without drawing the frames between. The two steps after it let the page
        // notice the new time.
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.True(Host.IsKeptAwake);
        // This press pauses. From here on no stroke renews the wait, so six minutes are more than
        // the five allowed.
        Host.Click("Play");
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
    }

    [Fact]
    public void ExplainsAMissingLoudspeakerBelowThePattern()
    {
        OpenPage("practice/tempotrainer/8-2?bpm=80&lesson=tempo_trainer&chords=F,C", StrumSoundType.ExampleUke);
        // The output disappears only after the page was opened, so the message has to come from
        // starting the practice.
        Host.HasSoundOutput = false;
        Host.Click("Start");
        Host.StepUntil(() => Content.Strumming.IsPlaying);
        Host.WaitFor("Toast");
        Host.Step(30);
        // Y grows upwards: the upper edge of the message has to be below the lower edge of the
        // row.
        Assert.True(Host.Find("Toast").Rect.WorldCorners()[1].Y < Host.Find("Row").Rect.WorldCorners()[0].Y);
    }

    [Fact]
    public void APracticeCountsInAndEndsAfterItsTime()
    {
        OpenPage("practice/tempotrainer/8-2?bpm=80&lesson=tempo_trainer&chords=F,C", StrumSoundType.BackingTrack);
        Assert.Equal("Tempo trainer", Title);
        // The clip is null until the recording is loaded. Without this wait, the check for audible
        // samples below could meet silence.
        Host.WaitUntil(() => Content.Strumming.StrumBackingTrackPlayer.AudioSource.Clip is not null);
        Host.Click("30 s");
        Host.Click("Start");
        // Four beats at a tempo of 80 take 3 s, or 180 frames. Frame 60 is within the count-in,
        // and 60 + 130 = 190 is just after it.
        Host.Step(60);
        Assert.False(Content.Strumming.IsPlaying);
        // Another press doesn't cancel the count-in.
        Host.Click("Play");
        Host.Step(130);
        Assert.True(Content.Strumming.IsPlaying);
        Host.Click("Play");
        // Ten seconds of pause must not count towards the 30 s of the practice.
        Host.Step(600);
        Assert.False(Content.Strumming.IsPlaying);
        Host.Click("Play");
        Host.PlayedSamples = [];
        Host.Step(60);
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.02f);
        // Ends the recording, so that the samples of the next 25 s aren't collected.
        Host.PlayedSamples = null;
        Host.Step(25 * 60);
        // About 26 s have been strummed by now, so the wait covers the last 4 s or so.
        Host.WaitFor("End of activity");
        Assert.False(Content.Strumming.IsPlaying);
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
        Assert.Equal("home/", RouterSingleton.CurrentUrl);
        Assert.Contains(
            Progression.ProgressionData.Value.ProgressionEvents.Values,
            static done => done.progressionSubtype == ProgressionSubtype.TempoTrainer);
    }

    /// <summary>Who counts along begins on the first beat.</summary>
    [Theory]
    [InlineData("8-1?bpm=60", 4)]
    [InlineData("3-1?bpm=90", 2)]
    [InlineData("6-2?bpm=150", 2.4)]
    public void TheCountInLastsOneBarOfThePattern(string pattern, double seconds)
    {
        OpenPage($"practice/strum/{pattern}&lesson=strum");
        Host.Click("Start");
        // Looks 0.1 s before and 0.1 s after the expected end. One bar is 4 beats at 60, 3 at 90
        // or 6 at 150 per minute; the last takes 2.4 s, so frames 138 and 150 are checked.
        Host.Step((int)(60 * seconds) - 6);
        Assert.False(Content.Strumming.IsPlaying);
        Host.Step(12);
        Assert.True(Content.Strumming.IsPlaying);
    }

    /// <summary>
    /// A usable bpm wins over tempo, while 0, 1e-30 and NaN lead to the tempo of the pattern
    /// itself, 60 for 8-1 and 150 for 6-2. A null tempo stands for an address without a known
    /// pattern, which shows the list to choose from.
    /// </summary>
    [Theory]
    [InlineData("practice/strum/8-1?bpm=0", "Island strum", 60)]
    [InlineData("practice/strum/strum-8-1?bpm=1e-30&tempo=NaN", "Island strum", 60)]
    [InlineData("practice/strum/8-1?tempo=100&bpm=80&chord=Zz", "Island strum", 80)]
    [InlineData("practice/strum/8-1?tempo=100&bpm=140", "Island strum", 140)]
    [InlineData("practice/strum/3-1?bpm=58", "Waltz", 58)]
    [InlineData("practice/strum/6-2", "Rolling six", 150)]
    [InlineData("practice/strum/no-such?bpm=80", "Strumming", null)]
    [InlineData("practice/strum/", "Strumming", null)]
    [InlineData("practice/tempotrainer/none", "Strumming", null)]
    [InlineData("karaoke/102/strum/", "Waltz with ups", 88)]
    [InlineData("karaoke/99999/strum/", "Strumming", null)]
    public void OpensLinksWithInvalidPatterns(string address, string title, int? tempo)
    {
        OpenPage(address, StrumSoundType.ExampleUke);
        Host.Step(30);
        Assert.Equal(title, Title);
        if (tempo is null)
        {
            Host.Click("Island strum");
            Host.Step(60);
        }

        // The pattern chosen from the list has no tempo in its address, so its own tempo of 60 is
        // expected.
        Assert.Equal(tempo ?? 60, Content.Strumming.Tempo, 0.6f);
        Host.Click("Play");
        Host.PlayedSamples = [];
        Host.Step(30);
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.02f);
    }

    [Theory]
    [InlineData("practice/strum/", false)]
    [InlineData("practice/strum/?chords=C", true)]
    public void LogsALinkWithChordsButNoPattern(string link, bool isStrange)
    {
        // The app is already running when the link arrives. Both links end at the list of
        // patterns, and only the log tells them apart.
        Open();
        Host.OpenLink(link);
        Host.WaitFor("Island strum");
        Assert.Equal(isStrange, Host.Log.Any(static line => line.Text.Contains("Unknown Url type")));
    }

    [Fact]
    public void TheListOfPatternsShowsNoTutorial()
    {
        // OpenPage would mark the tutorial as shown, and then this test could not fail.
        Open("practice/strum/");
        Host.WaitFor("Island strum");
        Host.Step(60);
        Assert.False(PopupManager.Instance!.IsPopupOpen);
    }

    [Fact]
    public void LoadsTheDrumsOnDemandAndPlaysThemInTime()
    {
        OpenPage("practice/strum/8-1?bpm=60", StrumSoundType.ExampleUke);
        Host.Click("Play");
        Host.Step(90);
        var drums = Content.Strumming.StrumBackingTrackPlayer.AudioSource;
        // Strumming has run for 1.5 s without the drums being selected, so nothing may have been
        // loaded for them.
        Assert.Null(drums.Clip);
        Host.Click("Drums");
        Host.StepUntil(() => drums.IsPlaying);
        Host.Step(60);
        // A beat takes one second at this tempo, and the first one comes 0.05 s after the recording begins.
        var beat = (drums.Time - 0.05) / drums.Pitch;
        // Dividing by the pitch turns time in the recording into time as heard. Whole beats of
        // difference are ignored, since the drums may join at any beat, and 0.03 s is allowed.
        Assert.Equal(0, Math.IEEERemainder(beat - Content.Strumming.Strumminator.Time, 1), 0.03);
    }

    /// <summary>A learner may want to hear only themselves.</summary>
    [Fact]
    public void AllSoundsCanBeSwitchedOff()
    {
        OpenPage("practice/strum/8-1?bpm=60", StrumSoundType.ExampleUke);
        Host.Click("Play");
        Host.Step(60);
        Host.Click("Ukulele");
        // Notes that are still sounding get half a second to end before the recording begins.
        Host.Step(30);
        Host.PlayedSamples = [];
        Host.Step(120);
        // Max throws on an empty list, so this also requires that silent samples are still
        // delivered.
        Assert.Equal((true, 0), (Content.Strumming.IsPlaying, Host.PlayedSamples.Max(Math.Abs)));
        Host.Click("Metronome");
        Host.Step(120);
        Assert.Contains(Host.PlayedSamples, static sample => Math.Abs(sample) > 0.02f);
    }

    [Fact]
    public void APracticeContinuesAfterTheVideoOfItsPattern()
    {
        OpenPage("practice/strum/8-1?bpm=60&tempo=120&lesson_number=1", StrumSoundType.ExampleUke);
        Host.Click("2 min");
        Host.Click("Start");
        Host.StepUntil(() => Content.Strumming.IsPlaying);
        var slider = Host.Find("Tempo bar").GetBelow<Slider>()!.Rect.WorldCorners();
        Host.Click(Vector2.Lerp(slider[0], slider[2], 0.75f));
        // Twenty of the 120 s are used up, which leaves the 01:40 expected after the video.
        Host.Step(20 * 60);
        var tempo = Content.Strumming.Tempo;
        // Makes sure that the slider had an effect, as otherwise the later comparison would not
        // show that a chosen tempo is kept.
        Assert.NotEqual(60, tempo);
        Host.Click("Watch Tutorial");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl.StartsWith("video/"));
        Host.Step(60);
        RouterSingleton.GoBack();
        Host.Step(90);
        // The time spent on the video page must not be counted.
        Assert.Equal("01:40", Host.Find("Left").Get<TextLabel>()!.Text);
        Assert.Equal((tempo, false), (Content.Strumming.Tempo, Content.Strumming.IsPlaying));
        Host.Click("Play");
        Host.Step(10 * 60);
        Assert.Equal("01:30", Host.Find("Left").Get<TextLabel>()!.Text);
    }

    /// <summary>The navigation bar lies below the pages.</summary>
    [Fact]
    public void ADoubleClickOnTheVideoOpensNoTab()
    {
        OpenPage("practice/strum/8-1?bpm=60");
        // The position is taken once, because the second click has to hit the same place even if
        // the button is gone by then.
        var button = Host.FindMiddle("Watch Tutorial");
        Host.Click(button);
        Host.Click(button);
        Host.Step(60);
        Assert.StartsWith("video/", RouterSingleton.CurrentUrl);
    }

    [Fact]
    public void TheTempoTrainerPlaysTheNewestChords()
    {
        OpenPage("practice/tempotrainer/8-2?bpm=80&lesson=x&chords=C,Am,F,C7,G7,G,Dm,A7,D,Em");
        // Ten chords are given and the last eight are kept in their order, so C and Am are
        // dropped.
        Assert.Equal(["F", "C7", "G7", "G", "Dm", "A7", "D", "Em"], Content.Strumming.Strumminator.PlayedChords);
    }

    /// <summary>Finds the steepest rise of the level around a sample.</summary>
    private static int Onset(float[] samples, int around)
    {
        // One step is a millisecond, 44 whole samples at 44,100 per second. The search covers 60
        // steps before and after the given sample.
        const int step = Mixer.Rate / 1000, reach = 60;
        var levels = Enumerable.Range(-reach, 2 * reach).Select(i => Level(around + i * step)).ToArray();
        // Compares levels two steps apart, so the first index is 2. If the best index is 63, the
        // result is 3 steps, or 132 samples, after the given one.
        var best = Enumerable.Range(2, levels.Length - 2).MaxBy(i => levels[i] - levels[i - 2]);
        return around + (best - reach) * step;

        // The level is the loudest sample within one step. Steps that reach beyond the recording
        // count as silent, so strokes near its ends can be examined too.
        float Level(int from) =>
            from < 0 || from + step > samples.Length ? 0 : samples[from..(from + step)].Max(Math.Abs);
    }
}
