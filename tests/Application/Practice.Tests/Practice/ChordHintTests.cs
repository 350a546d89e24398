/*
 * Drives the chord practice pages with synthesized strums, speech and silence, and checks the
 * hints, the Next and Tune buttons and the learner's place in the exercise. OpenPage starts the
 * app on a practice address and has to run first; Strum then feeds notes to the microphone and
 * steps the app while they sound, and Message and IsButtonShown read the page's answer. Notes are
 * MIDI numbers in the string order G, C, E, A, so 67, 60, 64, 72 is a C chord with the A string
 * pressed at the third fret.
 */
using Orvo.Music.Instrument;
using Support.Sounds;
using Tirro.Model;
using Tirro.Practice;
using Ukulele = Support.Sounds.Strum;

namespace Practice.Tests;

/// <summary>Hints for learners who play a chord wrongly.</summary>
public sealed class ChordHintTests : ApplicationTest
{
    /// <summary>
    /// Counts the strums of one test and is passed to the noise, the strings and the strum, so that
    /// repeated strums aren't identical. xUnit creates a new instance for each test, so the numbers
    /// start over and a run can be repeated.
    /// </summary>
    private int _strums;

    private string Message => Host.Find("Listening").Find("Words")!.Get<TextLabel>()!.Text;

    /// <summary>
    /// The buttons exist even while hidden, so this reads Active. A misspelt name throws instead of
    /// counting as hidden.
    /// </summary>
    private bool IsButtonShown(string way) => Host.Stage.Scenes.Find("Listening")!.Find("Buttons")!.Find(way)!.Active;

    /// <summary>Finds a button on this page. Others can have buttons with the same name.</summary>
    private Vector2 ButtonOf(string name) => Host.Stage.Scenes.Find<ChordPracticeViewContent>()!.Object
        .GetAllBelow<Button>().First(button => button.Object.Name == name).Object.Rect.WorldMiddle;

    /// <summary>
    /// Consent and synchronous input are set before the app opens, since the page listens as soon
    /// as it can. The tutorials are marked as shown so that they don't get in the way of the
    /// exercise.
    /// </summary>
    private void OpenPage(string address, TuningType tuning = TuningType.Standard)
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open(address, model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                ChordPracticeTutorialShown = true,
                ChordMinuteTutorialShown = true,
            },
            InstrumentDefinitionData = model.InstrumentDefinitionData with { UkuleleTuning = tuning },
        });
        // The page exists before its instrument definition does, and a chord strummed in between
        // could be missed.
        Host.StepUntil(
            () => Host.Stage.Scenes.Find<ChordPracticeViewContent>()!.Value.InstrumentDefinition is not null);
        Host.Step(60);
    }

    /// <summary>
    /// Plays one strum over faint noise and returns after 90 steps, the 1.5 seconds that the noise
    /// lasts. Without a hand, the strings are neither damped nor out of tune.
    /// </summary>
    private void Strum(int[] notes, Hand? hand = null, double level = 0.05)
    {
        // The increment is evaluated first, so the three generators in this expression get the
        // same new number.
        Host.PlayIntoMicrophone(Noise.Pink(1.5, 0.0003, ++_strums)
            .MixedWith(Ukulele.Play(notes, new NylonStrings(_strums).Play, 1.2, _strums, hand).WithStruckLevel(level), 0.2));
        Host.Step(90);
    }

    /// <summary>
    /// Makes the same mistake three times, checks the hint, skips the chord and plays the second
    /// one correctly. The fault's name selects the chord, the hand and the notes, and its ending
    /// "sunk" decides when buttons appear, so renaming a case changes what is expected.
    /// </summary>
    [Theory]
    [InlineData("open", "The A string rings open. Press it down.")]
    [InlineData("one string over", "Nearly. Move the finger from the E to the A string.")]
    [InlineData("E sunk", "The E string has moved. Tune it first?")]
    [InlineData("C muffled", "The C string is still quiet. Does a finger touch it?")]
    [InlineData("A muffled", "The A string is still quiet. Press close to the metal bar.")]
    [InlineData("sunk", "Your ukulele has sunk. Tune it first?")]
    [InlineData("nothing", "Not heard? Strum nearer, or tune.")]
    public void ExplainsARejectedChordAndOffersToSkipIt(string fault, string message)
    {
        OpenPage($"practice/chord/1-5?chords={(fault == "A muffled" ? "G7" : "C")},C");
        // Strings are indexed from 0, so 1 damps C and 3 damps A. The list for single strings
        // stops at E, and lowers that string alone by 0.7 of a semitone.
        Hand hand = new()
        {
            DampedStrings = fault == "C muffled" ? [1] : fault == "A muffled" ? [3] : [],
            DetuneSemitones = fault == "sunk" ? -0.6 : 0,
            StringDetuneSemitones = fault == "E sunk" ? [0, 0, -0.7] : [],
        };
        // The default is a correct C, which leaves the hand as the source of the fault. For "one
        // string over", the third fret is pressed on E (64 + 3 = 67) and A stays open at 69. For
        // "A muffled" the notes are G7, with A at the second fret (69 + 2 = 71).
        int[] notes = fault switch
        {
            "open" => Ukulele.Standard,
            "A muffled" => [67, 62, 65, 71],
            "one string over" => [67, 60, 67, 69],
            _ => [67, 60, 64, 72],
        };
        for (var i = 0; i < 3; i++)
        {
            // Checked before each attempt. Sunken strings bring up Next after two strums, when i
            // is 2; the other faults need the third.
            Assert.Equal(fault.EndsWith("sunk") && i == 2, IsButtonShown("Next"));
            // Silence is waited out for 8 seconds in each attempt, 24 in all.
            if (fault == "nothing")
                Host.Step(8 * 60);
            else
                Strum(notes, hand);
        }

        Assert.Equal(message, Message);
        // Tuning is offered when strings have sunk or nothing was heard, but not when the fingers
        // are at fault.
        Assert.Equal(fault == "nothing" || fault.EndsWith("sunk"), IsButtonShown("Tune"));
        Host.Click("Next");
        Host.Step(120);
        Assert.False(IsButtonShown("Next"));
        // No hand is passed, so this strum is in tune. The skipped chord doesn't count, which
        // gives 1 of 2 at the end.
        Strum([67, 60, 64, 72]);
        Host.StepUntil(() => Host.Stage.Scenes.Find("End of activity") is not null);
        Host.Step(60);
        Assert.Contains(Host.Find("End of activity").GetAllBelow<TextLabel>(),
            static label => label.Text == "1 of 2 chords heard");
    }

    /// <summary>
    /// Speech must neither change the message nor bring up Next. The C strummed afterwards is a
    /// real chord but not the Am that is due, so after two strums the page names what it heard.
    /// </summary>
    [Fact]
    public void NamesTheChordThatIsStillPlayedAndIgnoresSpeech()
    {
        OpenPage("practice/chord/2-2?chords=Am,C");
        var first = Message;
        Host.PlayIntoMicrophone(Speech.Talk(6, 0.03, 130, 1));
        Host.Step(6 * 60);
        Assert.Equal((first, false), (Message, IsButtonShown("Next")));
        Strum([67, 60, 64, 72]);
        Strum([67, 60, 64, 72]);
        Assert.Equal("That sounds like C.", Message);
    }

    /// <summary>From a loudspeaker, the chord would count as played by the learner. Wireless ones play it
    /// late.</summary>
    [Fact]
    public void TheMicrophoneIsClosedWhileTheExampleSounds()
    {
        OpenPage("practice/chord/2-2?chords=C,C");
        Assert.True(Host.IsMicrophoneOpen);
        Host.Click("volume");
        Host.Step(60);
        // It starts over.
        Host.Click("volume");
        // Measured from the second click, which restarts the recording. A recording of 2 seconds
        // would give 2.3 times 60, or 138, checked steps. A microphone that reopens by the time of
        // the first click, a second too early, is caught.
        for (var left = PackagedRecording.GetSeconds("sounds/strums/C-down.wav") + 0.3; left > 0; left -= 1 / 60.0)
        {
            Host.Step();
            Assert.False(Host.IsMicrophoneOpen);
        }

        Host.Step(30);
        Assert.True(Host.IsMicrophoneOpen);
    }

    /// <summary>The loudspeaker plays the notes of the diagram, so the page accepts them.</summary>
    [Theory]
    [InlineData(TuningType.Standard)]
    [InlineData(TuningType.LowG)]
    [InlineData(TuningType.Baritone)]
    public void PlaysTheExampleInTheLearnersTuning(TuningType tuning)
    {
        OpenPage("practice/chord/2-2?chords=G,G", tuning);
        List<string> chords = [];
        Host.Stage.Scenes.Find<ChordPracticeViewContent>()!.OnChordEvent.AddListener((_, chord) => chords.Add(chord));
        Host.PlayedSamples = [];
        Host.Click("volume");
        Host.Step(180);
        // Keeps the samples with even indices, which is one channel of interleaved stereo sound.
        float[] sound = [.. Host.PlayedSamples.Where(static (_, i) => i % 2 == 0)];
        // The page must not hear its own example while that plays. Only the copy fed back below
        // may count, and just once.
        Assert.Empty(chords);
        Host.PlayIntoMicrophone(sound);
        Host.Step(120);
        Assert.Equal(["G"], chords);
    }

    /// <summary>The strings have sunk by less than half a semitone, so chords still count.</summary>
    [Fact]
    public void OffersTheTunerForAcceptedChordsOutOfTune()
    {
        // A strum 0.4 of a semitone flat is accepted with a warning, while 0.6 is rejected in
        // ExplainsARejectedChordAndOffersToSkipIt. The second strum is just as flat and must still
        // finish the exercise.
        OpenPage("practice/chord/2-2?chords=C,C");
        Strum([67, 60, 64, 72], new() { DetuneSemitones = -0.4 });
        Host.Step(90);
        Assert.Equal("Right, but your ukulele has moved. Tune it?", Message);
        Assert.True(IsButtonShown("Tune"));
        Strum([67, 60, 64, 72], new() { DetuneSemitones = -0.4 });
        Host.WaitFor("End of activity");
    }

    /// <summary>
    /// The question takes the place of the usual prompt until a chord is accepted, and the Tune
    /// button disappears with it.
    /// </summary>
    [Fact]
    public void AsksAboutTuningInTheFirstPracticeOfTheDay()
    {
        OpenPage("practice/chord/1-5?chords=C,C");
        Assert.Equal("Is your ukulele in tune today?", Message);
        Assert.True(IsButtonShown("Tune"));
        Strum([67, 60, 64, 72]);
        Host.Step(120);
        Assert.Equal("Strum, and let it ring", Message);
        Assert.False(IsButtonShown("Tune"));
    }

    /// <summary>Opening the help doesn't restart the exercise.</summary>
    [Theory]
    [InlineData("video")]
    [InlineData("Tune")]
    public void ReturningFromHelpKeepsThePosition(string help)
    {
        // The address holds two groups, of two and three chords, so five correct strums finish the
        // practice: three before leaving and two after. If the position were lost, the last two
        // wouldn't be enough.
        OpenPage("practice/chord/2-2?chords=C,C&chords=C,C,C");
        for (var i = 0; i < 3; i++)
        {
            Strum([67, 60, 64, 72]);
            Host.Step(120);
        }

        // Taken before the two flat strums, so the comparison also shows that rejected strums
        // leave the bars alone.
        var before = Bars();
        for (var i = 0; i < 2; i++)
            Strum([67, 60, 64, 72], new() { DetuneSemitones = -0.7 });
        Host.Click(ButtonOf(help));
        Host.Step(90);
        Assert.StartsWith(help == "Tune" ? "tune/" : "video/", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.Step(90);
        Assert.Equal(before, Bars());
        for (var i = 0; i < 2; i++)
        {
            Strum([67, 60, 64, 72]);
            Host.Step(120);
        }

        Host.WaitFor("End of activity");

        // Joins the colours of the bars in order, so a changed colour or number of bars makes the
        // texts differ.
        string Bars() => string.Join(' ', Host.Find("Chords done").GetAllBelow<RoundedImage>().Select(
            static bar => $"{bar.Colour}"));
    }

    /// <summary>The page is still sliding out when the learner returns.</summary>
    [Theory]
    [InlineData("video")]
    [InlineData("tuner")]
    public void ReturningAtOnceKeepsTheCurrentChord(string help)
    {
        OpenPage("practice/chord/2-2?chords=C,Am,F");
        var content = Host.Stage.Scenes.Find<ChordPracticeViewContent>()!;
        for (var i = 0; i < 2; i++)
        {
            // Completes a chord without any sound. Two of the three leave F as the current one.
            content.CompleteChord();
            Host.Step(120);
        }

        Assert.Equal("F", content.CurrentChord);
        if (help == "video")
            Host.Click(ButtonOf(help));
        else
            RouterSingleton.PushUrl("tune/?navigate_back=True");
        // Six steps are a tenth of a second, so going back interrupts the change of pages.
        Host.Step(6);
        RouterSingleton.GoBack();
        Host.Step(90);
        // Looked up again, because the page shown after returning need not be the same object.
        Assert.Equal("F", Host.Stage.Scenes.Find<ChordPracticeViewContent>()!.CurrentChord);
    }

    [Fact]
    public void AnExerciseContinuesWhenTheTuningChanges()
    {
        OpenPage("practice/chord/2-2?chords=C,Am,F");
        var content = Host.Stage.Scenes.Find<ChordPracticeViewContent>()!;
        content.CompleteChord();
        Host.Step(120);
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(
            static data => data with { UkuleleTuning = TuningType.LowG });
        // MIDI note 55 is the G an octave below the standard 67.
        const int lowG = 55;
        // Waits until an open string, fret 0, has that pitch. Checking the chord before the new
        // definition arrives would prove nothing.
        Host.StepUntil(() => Enumerable.Range(0, 4).Any(
            i => content.Value.InstrumentDefinition!.PitchForFretOnString(i, 0) == lowG));
        Host.Step(30);
        Assert.Equal("Am", content.CurrentChord);
    }

    [Fact]
    public void AChordMinuteContinuesAfterAVideo()
    {
        OpenPage("practice/chordminute/2-4?chords=C,Am");
        Host.Click("Start");
        Host.Step(5 * 60);
        Host.Click(ButtonOf("video"));
        Host.Step(90);
        Assert.StartsWith("video/", RouterSingleton.CurrentUrl);
        RouterSingleton.GoBack();
        Host.Step(90);
        // Five seconds were practised, so 55 of 60 remain. The time spent on the video and on
        // changing pages must not count.
        Assert.Equal("00:55", Host.Find("Minute").Find("Middle/Time")!.Get<TextLabel>()!.Text);
        // The clock waits for Start after the return. The 56 seconds stepped below are one more
        // than remain.
        Host.Click("Start");
        Host.Step(56 * 60);
        Host.WaitFor("End of activity");
    }
}
