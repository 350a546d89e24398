/*
 * Takes the learner through the echo lesson, whose stages follow each other as Title, Listen,
 * Audiate, Echo and Feedback. The tests poll Stage to learn when the lesson has moved on, and feed
 * synthesized notes into a simulated microphone. Others take away the sound output, the microphone
 * or a download and check that the lesson waits, explains or can be retried. The last tests need
 * no lesson: they call PitchStrip and MelodySheetDisplay directly.
 */
using System.Net;
using Support.Sounds;
using Tirro.EarTraining;
using static Tirro.EarTraining.EarTrainingChallengeStage;

namespace Learning.Tests;

/// <summary>The exercise in which the learner plays melodies back.</summary>
public sealed class EchoTests : ApplicationTest
{
    /// <summary>
    /// Null as long as there is no lesson, so a wait can poll it from the start.
    /// </summary>
    private EarTrainingChallengeStage? Stage => Host.Find("Play it back")
        .GetBelow<EarTrainingLessonView>(withInactive: true)?.Value?.ChallengeStage;

    private IEnumerable<MelodyNoteView> Notes() => Host.Find("That was the tune").GetAllBelow<MelodyNoteView>();

    /// <summary>
    /// The octave is given in semitones: with -12 the expected note 60 is sung as 48.
    /// </summary>
    [Theory]
    [InlineData(false, 12)]
    [InlineData(true, -12)]
    [InlineData(true, 24)]
    public void AcceptsTheMelodyInAnyOctaveAndNoOther(bool isSung, int octave)
    {
        Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open("eartraining/echo/");
        Host.Click("Let's play");
        Host.WaitUntil(() => Stage == Title);
        Assert.Contains(
            Host.Find("Lesson").GetAllBelow<TextLabel>(), static label => label.Text == "Pitch Retention");
        Host.Step(30);
        Host.Click("Start");
        Host.StepUntil(() => Stage == Audiate);
        Host.Step(4 * 60);
        Host.Click("microphone");
        Host.Step(30);
        Assert.True(Host.IsKeptAwake);
        // Six minutes without a note are enough to let the device sleep, and the next note must
        // keep it awake again.
        Host.Time.Advance(TimeSpan.FromMinutes(6));
        Host.Step(2);
        Assert.False(Host.IsKeptAwake);
        // The right notes in the wrong order. The lesson has to stay in Echo and still accept the
        // melody afterwards.
        Play(60, 64, 62);
        Assert.True(Host.IsKeptAwake);
        Assert.Equal(Echo, Stage);
        Play(60, 62, 64);
        Assert.Equal(Feedback, Stage);
        Assert.False(Host.IsMicrophoneOpen);
        // A note that was heard has the highlight 1. It stays 0 if the melody was never heard.
        Assert.All(Notes(), static note => Assert.Equal(1, note.Value?.Highlight));

        void Play(params int[] notes)
        {
            // The notes are played one by one with 75 frames for each, so that they arrive as
            // separate notes.
            foreach (var note in notes)
            {
                Host.PlayIntoMicrophone(isSung ? Speech.Sing(note + octave, 0.9, 0.03, note)
                    : AdditiveString.Play(new Pluck { Note = note + octave, Seconds = 1.2 }).WithStruckLevel(0.05));
                Host.Step(75);
            }
        }
    }

    [Fact]
    public void AMelodyWaitsForASoundOutput()
    {
        Host.HasSoundOutput = false;
        Open("eartraining/echo/");
        Host.Click("Let's play");
        Host.WaitUntil(() => Stage == Title);
        Host.Step(30);
        Host.Click("Start");
        // Far longer than the melody needs with an output, so only the missing output can hold the
        // stage at Listen.
        Host.Step(10 * 60);
        Assert.Equal(Listen, Stage);
        Assert.Contains(Host.Find("Listen").GetAllBelow<TextLabel>(),
            static label => label.Text.StartsWith("No loudspeaker found."));
        Host.HasSoundOutput = true;
        Host.ChangeOutput("Headphones");
        Host.StepUntil(() => Stage == Audiate);
    }

    [Fact]
    public void ReportsAMissingMicrophone()
    {
        Host.HasMicrophone = false;
        // Consent is given, so the message has to be about the missing device and not about the
        // permission.
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open("eartraining/echo/");
        Host.Click("Let's play");
        Host.WaitUntil(() => Stage == Title);
        Host.Step(30);
        Host.Click("Start");
        Host.StepUntil(() => Stage == Audiate);
        Host.Step(4 * 60);
        Host.Click("microphone");
        Host.Step(30);
        Assert.Contains(Host.Find("Your turn").GetAllBelow<TextLabel>(),
            static label => label.Text.StartsWith("No microphone found. Plug one in"));
        // Lets a learner without a microphone go on to the feedback.
        Host.Click("I've played it");
        Host.Step(30);
        Assert.All(Notes(), static note => Assert.Equal(0, note.Value?.Highlight));
    }

    [Fact]
    public void MelodiesThatFailedToLoadCanBeRetried()
    {
        // The interceptor reads this variable at each request, so setting it to false repairs the
        // download without replacing the interceptor.
        var isBroken = true;
        var original = Cloud.Web.Interceptor;
        Cloud.Web.Interceptor = request =>
            isBroken && request.RequestUri?.AbsolutePath.EndsWith("samplers.json") == true
            ? Task.FromResult<HttpResponseMessage?>(new(HttpStatusCode.NotFound)) : original!(request);
        Open("eartraining/echo/");
        Host.Click("Let's play");
        // Closes the message about the failure, after which the same button has to load again.
        Host.Click("OK");
        isBroken = false;
        Host.Step(60);
        Host.Click("Let's play");
        Host.WaitUntil(() => Stage == Title);
    }

    /// <summary>
    /// The nearest semitone gives the name. An offset of 0.2 still counts as in tune, while 0.4 is
    /// named: 59.6 is 0.4 below 60, so it is a low C.
    /// </summary>
    [Theory]
    [InlineData(60.2f, "Heard: C")]
    [InlineData(59.6f, "Heard: C, a little low")]
    [InlineData(62.4f, "Heard: D, a little high")]
    public void TellsHowFarTheSungNoteIsOff(float pitch, string words)
    {
        PitchStrip strip = new();
        Show(strip.Object);
        strip.ShowPitch(pitch, energy: 5000);
        Assert.Equal(words, Host.Find("Hearing").Find("Words")?.Get<TextLabel>()?.Text);
    }

    [Fact]
    public void AsksALearnerWhoPlaysTooSoftlyToComeNearer()
    {
        PitchStrip strip = new();
        Show(strip.Object);
        // Pitch 0 stands for no recognized note. Only the energy then separates silence from
        // playing too softly.
        Assert.StartsWith("Listening.", Hear(0, energy: 0));
        Assert.EndsWith("Come a little nearer.", Hear(0, energy: 300));
        Assert.Equal("Heard: C", Hear(60, energy: 5000));
        // The note fades.
        Assert.Equal("Heard: C", Hear(0, energy: 300));
        // The next melody.
        strip.Reset();
        Assert.EndsWith("Come a little nearer.", Hear(0, energy: 300));

        // Repeats the same input sixty times and then reads the words. The strip remembers earlier
        // notes, so the order of the calls matters.
        string? Hear(float pitch, float energy)
        {
            for (var i = 0; i < 60; i++)
                strip.ShowPitch(pitch, energy);
            return Host.Find("Hearing").Find("Words")?.Get<TextLabel>()?.Text;
        }
    }

    /// <summary>
    /// The result counts steps of the staff and not semitones: 64 is four semitones above C but two
    /// steps. The octave is dropped, so 84 gives 0 like 60, and 61 lies halfway between two steps.
    /// </summary>
    [Theory]
    [InlineData(60, 0)]
    [InlineData(61, 0.5)]
    [InlineData(64, 2)]
    [InlineData(71, 6)]
    [InlineData(84, 0)]
    public void PlacesANoteOnItsStaffLine(int note, float step) =>
        Assert.Equal(step, MelodySheetDisplay.SemitonesToNote(note));

    /// <summary>
    /// The octave nearest to the expected note is chosen. For 60 the pitch 7 is a G, step 4, which
    /// is nearer one octave lower: 4 - 7 = -3. For 71, step 6, a C is nearer at 7 than at 0.
    /// </summary>
    [Theory]
    [InlineData(60, 11.92f, -0.08)]
    [InlineData(60, 7, -3)]
    [InlineData(71, 0, 7)]
    [InlineData(64, 0, 0)]
    public void PlacesTheSungPitchInTheOctaveOfTheExpectedNote(int expected, float pitch, float step) =>
        Assert.Equal(step, MelodySheetDisplay.StepNearTo(expected, pitch), 0.001f);
}
