/*
 * Exercises chord practice from link to end screen: parsing chord lists, hearing strummed or
 * picked chords, working without a microphone, and recording the result. Tests open a page through
 * the base class, play sound with Strum or Pick, and compare Events with the chords that should
 * have counted. Some skip the sound and complete chords with the Next button or CompleteChord,
 * where only the later steps matter. Timing matters throughout, as the next chord is only accepted
 * once the page shows it, which WaitForNextChord waits for.
 */
using Support.Sounds;
using Tirro.Learn;
using Tirro.Model;
using Tirro.Practice;
using static Tirro.Practice.ChordPracticeViewContent;
using Ukulele = Support.Sounds.Strum;

namespace Practice.Tests;

/// <summary>The chord practice, and what all exercises with chords have in common.</summary>
public sealed class ChordPracticeTests : ChordPracticeTest
{
    /// <summary>Anybody can send such a link.</summary>
    [Fact]
    public void LimitsTheNumberOfChordsOfALink()
    {
        // Each chords parameter becomes a group of its own, so the short first group has to
        // survive while the second, with 6000 chords, is cut to at most 200.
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
        // The picked parameter changes both the instruction and what is accepted: strings one
        // after the other instead of a strum.
        OpenPage($"practice/chord/15-2?picked=true&chords={chord},G7");
        Assert.Equal($"Let's pick <b>{chord}</b>!", Instructions);
        Strum(chord, 1);
        Assert.Empty(Events);
        Pick(other);
        Assert.Empty(Events);
        Host.Step(60);
        Pick(chord);
        Assert.Equal([chord], Events);
    }

    [Fact]
    public void APickingLessonAsksForPickedChords()
    {
        OpenPage("lesson/15-2?collection=module_4_15&lesson_number=2&module_number=15");
        Assert.Equal("Let's pick <b>C</b> three times!", Instructions);
        // Twenty seconds without a sound bring up the hint on how to play.
        Host.Step(20 * 60);
        Assert.Equal("Pluck the strings one by one", Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text);
        Pick("C");
        Assert.Equal(["C"], Events);
    }

    /// <summary>Plucks the strings one by one, while the earlier ones ring on.</summary>
    private void Pick(string chord)
    {
        const double interval = 0.5;
        // Looks up the frets by name and turns them into one note for each string, in the order in
        // which they are plucked.
        var notes = Ukulele.Notes(Ukulele.Standard, Ukulele.Chords.First(known => known.Name == chord).Frets);
        NylonStrings strings = new(seed: 21);
        // Half a second for each note and another half for the last one to sound: four notes start
        // at 0, 0.5, 1 and 1.5 s in a sound of 2.5 s.
        var sound = Sound.Silence(notes.Length * interval + 0.5);
        for (var i = 0; i < notes.Length; i++)
        {
            // A ring of 2.5 s is much longer than the interval, so the strings overlap as they do
            // on a real instrument. The seed differs for each string but is the same in each run,
            // which keeps the test repeatable.
            sound.Add(
                strings.Play(new() { Note = notes[i], Ring = 2.5, Seed = 21 + i }).WithStruckLevel(0.04), i * interval);
        }

        Host.PlayIntoMicrophone(sound);
        // Length divided by Rate gives seconds, so the host runs until the whole sound has been
        // heard.
        Host.Step((int)(60.0 * sound.Length / Sound.Rate));
    }

    /// <summary>
    /// The count covers equal chords in a row: Bb twice gives "two times", while F#m followed by C
    /// mentions no number.
    /// </summary>
    [Theory]
    [InlineData("Bb", "Let's play <b>B♭</b>!")]
    [InlineData("Bb,Bb", "Let's play <b>B♭</b> two times!")]
    [InlineData("F#m,C", "Let's play <b>F♯m</b>!")]
    public void WritesChordNamesWithMusicalSigns(string chords, string words)
    {
        // An unescaped # would start the fragment of the address and cut off the rest of the chord
        // list.
        OpenPage($"practice/chord/2-2?chords={chords.Replace("#", "%23")}");
        Assert.Equal(words, Instructions);
    }

    [Fact]
    public void ClosingTheProgramAfterTheLastChordRecordsThePractice()
    {
        OpenPage("practice/chord/2-2?chords=C");
        // Completes the only chord without sound, then quits before the end screen is reached. The
        // practice must already be recorded by then, or it would be lost.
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
        Assert.Empty(Events);
        Host.Step(30);
        // The two groups of the link in one row, so an index of 1 is the last chord of the first
        // group.
        string[] chords = ["C", "C", "F", "C", "G7"];
        for (var i = 0; i < chords.Length; i++)
        {
            // Changing a setting doesn't restart the exercise.
            CoreModelLocator.CoreModel.CursorProfileData().CursorIsLeftHanded().Swap(static isLeft => !isLeft);
            // A chord is detected within 0.4 s, even if two strings beat against each other, and shown for 0.1 s.
            Strum(chords[i], 0.5);
            // The end is left out of the count because it may follow the last chord within the
            // same strum.
            Assert.Equal(i + 1, Events.Count(static heard => heard != "end"));
            // A tip is shown between two groups of chords.
            if (i == 1)
                Host.StepQuicklyUntil(() => Host.Stage.Scenes.Find("Instructions") is null);
            // No chord follows the last one, so waiting for it would never succeed.
            if (i < chords.Length - 1)
                WaitForNextChord();
            // It doesn't ask for two more.
            if (i == 0)
                Assert.Equal("And <b>C</b> again!", Instructions);
        }

        Assert.Equal([.. chords, "end"], Events);
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Continue");
        Host.StepUntil(static () => RouterSingleton.CurrentUrl == "home/");
        Assert.Contains(ProgressionSubtype.ChordPractice, RecordedSubtypes);
        // Six records are expected for five chords, the last one naming G7 again. They are sorted
        // by time, so the test doesn't depend on the order in which the recorder returns them.
        Assert.Equal(
            [.. chords, "G7"],
            Wait(Cloud.Recorder.ReadAsync(100)).Where(static record => record.Name == "chord_practice_event")
                .OrderBy(static record => record.Time).Select(static record => record.Parameters["chord"].AsText));
    }

    [Fact]
    public void TheScreenMaySleepFiveMinutesAfterTheLastStrum()
    {
        OpenPage("practice/chord/1-5?chords=C,Am");
        // Moves the clock past the five minutes in one go. The two steps after it let the program
        // notice.
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
        // A wrong chord shows as well that somebody is there.
        Strum("F", 1);
        Assert.Equal((true, 0), (Host.IsKeptAwake, Events.Count));
    }

    [Fact]
    public void ButtonsDoNothingBeforeTheChordsHaveLoaded()
    {
        // The callback fails the test, so an answer that gets through before a question exists is
        // noticed at once.
        ChordQuizHandler quiz = new(
            [.. Enumerable.Range(0, 3).Select(static _ => ChordPracticeItems.BuildAnswer())],
            static _ => Assert.Fail("There is no question yet."));
        Open();
        Show(quiz.Answers, quiz.Panel, new ChordMinute().Object);
        Assert.Null(Host.Stage.Scenes.Find("Start"));
        // Chooses and checks each of the three answers, as any of them could reach the callback.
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
        // The same chord that is accepted after closing the tutorial must be ignored while it is
        // open.
        Strum("C", 1);
        Assert.Empty(Events);
        Host.PressKey(Key.Enter);
        Host.Step(60);
        Strum("C", 0.5);
        Assert.Equal(["C"], Events);
    }

    [Fact]
    public void AChordPlayedBeforeTheTutorialDoesNotCountAfterIt()
    {
        OpenPage("practice/chord/1-5?chords=C,C");
        // This strum completes the first C, and its sound is the last thing heard before the
        // tutorial.
        Strum("C", 0.4);
        Host.Click("help");
        Host.Step(100);
        // The microphone is not available at once.
        Host.HasMicrophone = false;
        Host.PressKey(Key.Enter);
        Host.Step(30);
        Host.HasMicrophone = true;
        Host.Step(100);
        // The second chord asked for is a C as well, so sound left over from the first strum would
        // complete it wrongly and show here as a second entry.
        Assert.Equal(["C"], Events);
        Strum("C", 0.5);
        // The second C is also the last chord, so "end" may already follow. Only the first two
        // entries matter.
        Assert.Equal(["C", "C"], Events.Take(2));
    }

    [Fact]
    public void UnpluggingTheMicrophoneCompletesNoChord()
    {
        OpenPage("practice/chord/2-2?chords=C,C,C");
        Strum("C", 0.5);
        Host.UnplugMicrophone();
        // Ten seconds give a lost input plenty of time to be mistaken for one of the two remaining
        // chords.
        Host.Step(10 * 60);
        Assert.Equal(["C"], Events);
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
        // Next only works again once the page shows the following chord, so the test has to wait
        // before it presses the button for Am.
        WaitForNextChord();
        Assert.Equal(["C"], Events);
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
        // The list spans both rounds: two skipped chords and the end, then the C heard after the
        // microphone came back.
        Assert.Equal(["C", "Am", "end", "C"], Events);
    }

    /// <summary>
    /// The number is how many chords were completed. When all were, equal chords are named with
    /// their count, otherwise the text says how many of the total. Without listening, "heard"
    /// becomes "played".
    /// </summary>
    [Theory]
    [InlineData("C,Am,C,Am", 4, true, "All 4 chords heard")]
    [InlineData("C,C", 2, true, "C heard 2 times")]
    [InlineData("C,C", 2, false, "C played 2 times")]
    [InlineData("C,Am", 1, true, "1 of 2 chords heard")]
    public void TheEndScreenSummarisesTheChords(string chords, int played, bool isHeard, string expected) =>
        Assert.Equal(expected, ChordPracticeEnding.CreateEndScreen(
            ExerciseTypes.ChordPractice, [chords.Split(',')], played, isHeard).Description);

    /// <summary>The lesson is opened from the path.</summary>
    [Fact]
    public void CompletingTheExerciseCompletesTheLesson()
    {
        // The lesson, module and collection in the address tie the exercise to a lesson. Without a
        // microphone, a single press of Next completes it.
        OpenPage(
            "practice/chord/1-5?chords=C&lesson_number=5&module_number=1&collection=module_1_1", hasMicrophone: false);
        Host.WaitUntil(static () => ActivityDataManager.Instance?.ActivityNodes is not null);
        Host.Click("Next");
        Host.StepUntil(() => IsOver);
        Host.Step(60);
        Host.Click("Continue");
        Host.Step(90);
        // One run leaves two events, one for the lesson and one for the practice itself.
        Assert.Contains(ProgressionSubtype.Lesson, RecordedSubtypes);
        Assert.Contains(ProgressionSubtype.ChordPractice, RecordedSubtypes);
    }

    /// <summary>
    /// Unknown names and empty entries are dropped, and the first known chord is asked for. A chord
    /// minute needs two chords to change between, so "C,Zz" leaves nothing to practise, while
    /// "C,Zz,G" starts with C. A null means that the page says so instead.
    /// </summary>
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
        // Only the message of the two exercises without a quiz offers the way to the chord
        // library, and clicking it has to lead there.
        Assert.Equal(
            first is null && !address.Contains("quiz"), RouterSingleton.CurrentUrl == ChordLibraryPage.PageUrl);
    }

    [Theory]
    [InlineData("practice/chord/x?chords=C", true)]
    [InlineData("practice/chord/x?chords=Zz", false)]
    [InlineData("practice/chordminute/x?chords=C", false)]
    public void AsksForTheMicrophoneOnlyIfThereAreChords(string address, bool isAsked)
    {
        // Opens the page directly, because OpenPage would give the consent for the microphone, and
        // then nothing would be asked.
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
        // A chord minute with a single chord can't start, so it must not ask either.
        Assert.Equal(isAsked, PopupManager.Instance?.IsPopupOpen);
    }
}
