using Modules.Audio.Chords;
using Support.Sounds;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Practice;
using Tirro.Shell;
using Tirro.UI;
using static Tirro.Practice.ChordPracticeViewContent;
using Ukulele = Support.Sounds.Strum;

namespace Practice.Tests;

/// <summary>The chord exercises in the running application, with a synthetic ukulele at the microphone.</summary>
public sealed class ChordPracticeTests : ApplicationTest
{
    private readonly List<string> _events = [];

    private ChordPracticeViewContent Content => Host.Stage.Scenes.Find<ChordPracticeViewContent>()!;

    private string Instructions => Host.Find("Instructions").Get<TextLabel>()!.Text;

    private bool IsOver => Host.Stage.Scenes.Find("End of activity") is not null;

    private static IEnumerable<ProgressionSubtype> RecordedSubtypes =>
        Progression.ProgressionData.Value.ProgressionEvents.Values.Select(static done => done.progressionSubtype);

    private void OpenPage(string address, bool hasMicrophone = true)
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.HasMicrophone = hasMicrophone;
        Open(address, static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                ChordPracticeTutorialShown = true,
                ChordMinuteTutorialShown = true,
                ChordQuizTutorialShown = true,
            },
        });
        Host.StepUntil(() =>
            Host.Stage.Scenes.Find<ChordPracticeViewContent>() is { Value.InstrumentDefinition: not null });
        Host.Step(60);
        Content.OnChordEvent.AddListener(
            (kind, chord) => _events.Add(kind == ChordEventType.CorrectChord ? chord : "end"));
    }

    private void Strum(string chord, double seconds)
    {
        var frets = Ukulele.Chords.First(known => known.Name == chord).Frets;
        Host.PlayIntoMicrophone(
            Ukulele.Play(Ukulele.Notes(Ukulele.Standard, frets), AdditiveString.Play, seconds, _events.Count));
        Host.Step((int)(seconds * 60));
    }

    /// <summary>Waits until the page shows the next chord.</summary>
    private void WaitForNextChord() => Host.StepQuicklyUntil(() =>
        Content.Object.GetBelow<ChordAcceptanceEvaluator>() is { } evaluator && Enumerable.Range(0, 128).Any(evaluator.IsInChord));

    [Theory]
    [InlineData(412, 892)]
    [InlineData(600, 1000)]
    [InlineData(360, 640)]
    public void TheStartButtonOfAChordMinuteIsBelowItsChords(int width, int height)
    {
        OpenPage("practice/chordminute/?chords=C,G7");
        Host.Resize(width, height);
        Host.Step(60);
        Assert.True(Host.Find("Pair").Rect.WorldCorners()[0].Y >= Host.Find("Start").Rect.WorldCorners()[1].Y);
    }

    /// <summary>Anybody can send such a link.</summary>
    [Fact]
    public void LimitsTheNumberOfChordsOfALink()
    {
        var many = string.Join(',', Enumerable.Repeat("F", 6000));
        var groups = ChordPracticeView.ParseChordList(Url.Parse($"practice/chord/m1?chords=C,Am&chords={many}"));
        Assert.Equal(["C", "Am"], groups[0]);
        Assert.InRange(groups[1].Count, 50, 200);
    }

    /// <summary>Another chord in between doesn't count, nor does a strum.</summary>
    [Theory]
    [InlineData("C", "Am")]
    [InlineData("Am", "F")]
    [InlineData("F", "C")]
    [InlineData("G", "C")]
    public void AcceptsAPickedChord(string chord, string other)
    {
        OpenPage($"practice/chord/15-2?picked=true&chords={chord},G7");
        Assert.Equal($"Let's pick <b>{chord}</b>!", Instructions);
        Strum(chord, 1);
        Assert.Empty(_events);
        Pick(other);
        Assert.Empty(_events);
        Host.Step(60);
        Pick(chord);
        Assert.Equal([chord], _events);
    }

    [Fact]
    public void APickingLessonAsksForPickedChords()
    {
        OpenPage("lesson/15-2?collection=module_4_15&lesson_number=2&module_number=15");
        Assert.Equal("Let's pick <b>C</b> three times!", Instructions);
        Pick("C");
        Assert.Equal(["C"], _events);
    }

    /// <summary>Plucks the strings one by one, while the earlier ones ring on.</summary>
    private void Pick(string chord)
    {
        const double interval = 0.5;
        var notes = Ukulele.Notes(Ukulele.Standard, Ukulele.Chords.First(known => known.Name == chord).Frets);
        NylonStrings strings = new(seed: 21);
        var sound = Sound.Silence(notes.Length * interval + 0.5);
        for (var i = 0; i < notes.Length; i++)
        {
            sound.Add(
                strings.Play(new() { Note = notes[i], Ring = 2.5, Seed = 21 + i }).WithStruckLevel(0.04), i * interval);
        }

        Host.PlayIntoMicrophone(sound);
        Host.Step((int)(60.0 * sound.Length / Sound.Rate));
    }

    [Theory]
    [InlineData("Bb", "Let's play <b>B♭</b>!")]
    [InlineData("Bb,Bb", "Let's play <b>B♭</b> two times!")]
    [InlineData("F#m,C", "Let's play <b>F♯m</b>!")]
    public void WritesChordNamesWithMusicalSigns(string chords, string words)
    {
        OpenPage($"practice/chord/2-2?chords={chords.Replace("#", "%23")}");
        Assert.Equal(words, Instructions);
    }

    [Fact]
    public void ClosingTheProgramAfterTheLastChordRecordsThePractice()
    {
        OpenPage("practice/chord/2-2?chords=C");
        Content.CompleteChord();
        Host.Quit();
        Host.Step();
        Assert.Contains(ProgressionSubtype.ChordPractice, RecordedSubtypes);
    }

    [Fact]
    public void AcceptsEachChordUntilTheEndOfTheExercise()
    {
        OpenPage("practice/chord/2-2?chords=C,C&chords=F,C,G7");
        Assert.Equal("Let's play <b>C</b> two times!", Instructions);
        // Another chord doesn't count.
        Strum("F", 1.5);
        Assert.Empty(_events);
        Host.Step(30);
        string[] chords = ["C", "C", "F", "C", "G7"];
        for (var i = 0; i < chords.Length; i++)
        {
            // Changing a setting doesn't restart the exercise.
            CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded().Swap(static isLeft => !isLeft);
            // A chord is detected within 0.4 s, even if two strings beat against each other, and shown for 0.1 s.
            Strum(chords[i], 0.5);
            Assert.Equal(i + 1, _events.Count(static heard => heard != "end"));
            // A tip is shown between two groups of chords.
            if (i == 1)
                Host.StepQuicklyUntil(() => Host.Stage.Scenes.Find("Instructions") is null);
            if (i < chords.Length - 1)
                WaitForNextChord();
            // It doesn't ask for two more.
            if (i == 0)
                Assert.Equal("And <b>C</b> again!", Instructions);
        }

        Assert.Equal([.. chords, "end"], _events);
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Continue");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        Assert.Contains(ProgressionSubtype.ChordPractice, RecordedSubtypes);
        Assert.Equal(
            [.. chords, "G7"],
            Wait(Cloud.Recorder.ReadAsync(100)).Where(static record => record.Name == "chord_practice_event")
                .OrderBy(static record => record.Time).Select(static record => record.Parameters["chord"].AsText));
    }

    [Fact]
    public void TheScreenMaySleepFiveMinutesAfterTheLastStrum()
    {
        OpenPage("practice/chord/1-5?chords=C,Am");
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
        // A wrong chord shows as well that somebody is there.
        Strum("F", 1);
        Assert.Equal((true, 0), (Host.IsKeptAwake, _events.Count));
    }

    [Fact]
    public void ButtonsDoNothingBeforeTheChordsHaveLoaded()
    {
        ChordQuizHandler quiz = new(
            [.. Enumerable.Range(0, 3).Select(static _ => ChordPracticeItems.BuildAnswer())],
            static _ => Assert.Fail("There is no question yet."));
        Open();
        Show(quiz.Answers, quiz.Panel, new ChordMinute().Object);
        Assert.Null(Host.Stage.Scenes.Find("Start"));
        for (var i = 1; i <= 3; i++)
        {
            Host.Click($"Answer {i}");
            Host.Click("Check");
        }
    }

    [Fact]
    public void IgnoresChordsDuringTheTutorial()
    {
        OpenPage("practice/chord/1-5?chords=C,Am");
        Host.Click("help");
        Host.Step(60);
        Strum("C", 1);
        Assert.Empty(_events);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Strum("C", 0.5);
        Assert.Equal(["C"], _events);
    }

    [Fact]
    public void AChordPlayedBeforeTheTutorialDoesNotCountAfterIt()
    {
        OpenPage("practice/chord/1-5?chords=C,C");
        Strum("C", 0.4);
        Host.Click("help");
        Host.Step(100);
        // The microphone is not available at once.
        Host.HasMicrophone = false;
        Host.PressKey(Key.Enter);
        Host.Step(30);
        Host.HasMicrophone = true;
        Host.Step(100);
        Assert.Equal(["C"], _events);
        Strum("C", 0.5);
        Assert.Equal(["C", "C"], _events.Take(2));
    }

    [Fact]
    public void CanBeDoneWithoutAMicrophone()
    {
        OpenPage("practice/chord/1-5?chords=C,Am", hasMicrophone: false);
        Assert.StartsWith("No microphone found.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        // Nothing listens while the example sounds.
        Host.Click("volume");
        Host.Step(30);
        Assert.StartsWith("No microphone found.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        Host.Click("Next");
        // A second press doesn't skip a chord.
        Host.Click("Next");
        WaitForNextChord();
        Assert.Equal(["C"], _events);
        Host.Click("Next");
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Play it again");
        Host.Step(60);
        Assert.Equal("Let's play <b>C</b>!", Instructions);
        // The microphone is connected again.
        Host.HasMicrophone = true;
        Host.Step(100);
        Strum("C", 0.5);
        Assert.Equal(["C", "Am", "end", "C"], _events);
    }

    [Theory]
    [InlineData("C,Am,C,Am", 4, true, "All 4 chords heard")]
    [InlineData("C,C", 2, true, "C heard 2 times")]
    [InlineData("C,C", 2, false, "C played 2 times")]
    [InlineData("C,Am", 1, true, "1 of 2 chords heard")]
    public void TheEndScreenSummarisesTheChords(string chords, int played, bool isHeard, string expected) =>
        Assert.Equal(expected, ChordPracticeEnding.CreateEndScreen(
            ExerciseTypes.ChordPractice, [chords.Split(',')], played, isHeard).Description);

    [Theory]
    [InlineData("F,Am,C", 3, true, "You found three chords by their diagrams")]
    [InlineData("F,Am,C", 1, false, "One of three at the first try.")]
    [InlineData("F,Am,C", 0, false, "You found them all in the end. Once more?")]
    [InlineData("F,F", 2, true, "You found F by its diagram")]
    public void TheEndScreenOfAQuizOnlyPraisesFirstTries(string chords, int found, bool isPraise, string expected)
    {
        var ending = ChordPracticeEnding.CreateEndScreen(ExerciseTypes.ChordQuiz, [chords.Split(',')], found, true);
        Assert.Equal((expected, isPraise), (ending.Description, ending.IsPraise));
    }

    /// <summary>The lesson is opened from the path.</summary>
    [Fact]
    public void CompletingTheExerciseCompletesTheLesson()
    {
        OpenPage(
            "practice/chord/1-5?chords=C&lesson_number=5&module_number=1&collection=module_1_1", hasMicrophone: false);
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Click("Next");
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
        Assert.Contains(ProgressionSubtype.Lesson, RecordedSubtypes);
        Assert.Contains(ProgressionSubtype.ChordPractice, RecordedSubtypes);
    }

    [Theory]
    [InlineData("practice/chord/?chords=C,", "C")]
    [InlineData("practice/chord/x?chords=H13,<b>,Am&chords=,,", "Am")]
    [InlineData("practice/chordminute/x?chords=C,Zz,G", "C")]
    [InlineData("practice/chordquiz/x?chords=Zz,F", "F")]
    [InlineData("practice/chordquiz/x?randomized_quiz=true&chords=Zz", null)]
    [InlineData("practice/chordminute/x?chords=C,Zz", null)]
    [InlineData("practice/chord/x?chords=Zz", null)]
    [InlineData("practice/chord/", null)]
    public void OpensLinksWithInvalidChords(string address, string? first)
    {
        OpenPage(address);
        Assert.Equal(first is null, Host.Stage.Scenes.Find("Nothing to practise") is not null);
        if (first is not null)
            Assert.Equal(first, Content.CurrentChord);
        else if (!address.Contains("quiz"))
            Host.Click("Look up chords");
        Host.Step(60);
        Assert.Equal(
            first is null && !address.Contains("quiz"), RouterSingleton.CurrentUrl == ChordLibraryPage.PageUrl);
    }

    [Theory]
    [InlineData("practice/chord/x?chords=C", true)]
    [InlineData("practice/chord/x?chords=Zz", false)]
    [InlineData("practice/chordminute/x?chords=C", false)]
    public void AsksForTheMicrophoneOnlyIfThereAreChords(string address, bool isAsked)
    {
        Open(address, static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                ChordPracticeTutorialShown = true,
                ChordMinuteTutorialShown = true,
            },
        });
        Host.StepUntil(() => Content.Value.InstrumentDefinition is not null);
        Host.Step(60);
        Assert.Equal(isAsked, PopupManager.Instance?.IsPopupOpen);
    }

    [Fact]
    public void AChordMinuteCountsTheChanges()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am");
        Strum("C", 0.5);
        Assert.Empty(_events);
        Assert.Equal("Ready? Tap Start.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        Host.Click("Start");
        Host.Step(30);
        foreach (var chord in new[] { "C", "Am", "C" })
            Strum(chord, 1.2);
        Assert.Equal(["C", "Am", "C"], _events);
        Host.Step(60 * 57);
        Host.StepUntil(() => IsOver, 120);
        Assert.Equal("end", _events[^1]);
        Host.Step(60);
        Assert.Equal("2 changes between C and Am", Host.Find("Achievement").Find("Text")!.Get<TextLabel>()!.Text);
        Host.Click("Play it again");
        Host.Step(60);
        Host.WaitFor("Start");
    }

    [Fact]
    public void ASilentChordMinuteCompletesTheLessonWithoutPraise()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am&lesson_number=4&module_number=2&collection=module_1_2");
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Click("Start");
        Host.Step(60 * 60);
        Host.StepUntil(() => IsOver, 120);
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Achievement"));
        Host.Click("Continue");
        Host.Step(90);
        Assert.DoesNotContain(ProgressionSubtype.ChordMinute, RecordedSubtypes);
        Assert.True(CoreModelLocator.CoreModel.Value.ContentVisits.HasLessonCompleted("module_1_2", 4));
    }

    [Fact]
    public void AChordMinuteWithoutAMicrophoneIsRecorded()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am", hasMicrophone: false);
        // There is nothing to skip yet.
        Assert.Equal("Ready? Tap Start.", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        Assert.Null(Host.Stage.Scenes.Find("Next"));
        Host.Click("Start");
        Host.WaitFor("Next");
        Host.Step(60 * 60);
        Host.StepUntil(() => IsOver, 120);
        Host.Step(60);
        Assert.Null(Host.Stage.Scenes.Find("Achievement"));
        Assert.EndsWith(
            "We couldn't listen this time.", Host.Find("End of activity").Find("Text")!.Get<TextLabel>()!.Text);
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
        var before = (time.Text, Content.Checkpoint.Played);
        Host.Pause();
        Host.Resume();
        Host.Step(120);
        Assert.Equal(before, (time.Text, Content.Checkpoint.Played));
        Host.Click("Start");
        Host.Step(120);
        Assert.NotEqual(before.Text, time.Text);
        Strum("Am", 1.2);
        Assert.Equal(["C", "Am"], _events);
    }

    [Fact]
    public void AQuizQuestionStaysUntilItIsAnsweredCorrectly()
    {
        OpenPage("practice/chordquiz/3-6?chords=F,Am,C");
        foreach (var chord in new[] { "F", "Am", "C" })
        {
            Assert.Equal(chord, Content.CurrentChord);
            var right = 1 + Enumerable.Range(0, 3).First(i =>
                Host.Find($"Answer {i + 1}").GetBelow<TirroFretboard>()!.Chord == chord);
            Answer(right % 3 + 1);
            Assert.EndsWith("Try again!", Host.Find("Result").Find("Words")!.Get<TextLabel>()!.Text);
            Answer(right);
            Answer(right % 3 + 1);
            Host.Click("Check");
            Host.Step(70);
        }

        Assert.Equal(["F", "Am", "C"], _events);
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Assert.StartsWith(
            "You found them all in the end.", Host.Find("End of activity").Find("Text")!.Get<TextLabel>()!.Text);

        void Answer(int number)
        {
            Host.Click($"Answer {number}");
            Host.Step(2);
            Host.Click("Check");
            Host.Step(2);
        }
    }

    [Fact]
    public void ARandomQuizAsksForOtherChordsTheNextTime()
    {
        Open();
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        CoreModelLocator.CoreModel.ContentVisitDataCursor().Swap(static visits => visits with
        {
            CollectionsCompleted = ActivityDataManager.Instance!.GetCollectionNamesForLearningPath("standard").Take(8)
                .Aggregate(visits.CollectionsCompleted, static (all, module) =>
                    all.Assoc(module, CompletionState.Completed)),
        });
        CoreModelLocator.CoreModel.CursorTirrookeData().Swap(
            static data => data with { ChordQuizTutorialShown = true });
        Host.Step();
        RouterSingleton.PushUrl("practice/chordquiz/x?randomized_quiz=true");
        Host.WaitFor("Answer 1");
        Host.WaitUntil(() => Content.Value.InstrumentDefinition is not null);
        Host.Step(60);
        var first = AnswerAll();
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Play it again");
        Host.Step(60);
        Assert.Empty(first.Intersect(AnswerAll()));

        string[] AnswerAll()
        {
            string[] chords = [.. Content.Value.ChordPractice.Chords.Single()];
            foreach (var chord in chords)
            {
                Assert.Equal(chord, Content.CurrentChord);
                Content.CompleteChord();
                Host.Step(70);
            }

            return chords;
        }
    }

    [Fact]
    public void TheCheckButtonResetsAfterAWrongAnswer()
    {
        OpenPage("practice/chordquiz/3-6?chords=F,Am,C");
        var wrong = 1 + Enumerable.Range(0, 3).First(i =>
            Host.Find($"Answer {i + 1}").GetBelow<TirroFretboard>()!.Chord != "F");
        var check = Host.Find("Check").Rect;
        var before = (check.Position, check.Scale);
        Host.Click($"Answer {wrong}");
        Host.Step(2);
        Host.Press(check.WorldMiddle);
        Host.Step(12);
        Host.Release(check.WorldMiddle);
        Host.Step(20);
        Assert.Equal(before.Scale, check.Scale);
        Host.Click($"Answer {wrong}");
        Host.Step(20);
        Assert.Equal(before, (check.Position, check.Scale));
    }
}
