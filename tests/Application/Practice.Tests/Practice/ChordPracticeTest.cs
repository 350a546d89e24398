/*
 * Gives the chord exercise tests a common way to open a page, play into the simulated microphone
 * and read the outcome. OpenPage has to come first, as it waits for the exercise to load and then
 * subscribes to its chord events. Strum synthesises a ukulele chord and steps the host while it
 * sounds, and what the exercise accepts ends up in Events.
 */
using Modules.Audio.Chords;
using Support.Sounds;
using Tirro.Model;
using Tirro.Practice;
using Tirro.Shell;
using static Tirro.Practice.ChordPracticeViewContent;
using Ukulele = Support.Sounds.Strum;

namespace Practice.Tests;

/// <summary>Tests an exercise with chords.</summary>
public abstract class ChordPracticeTest : ApplicationTest
{
    /// <summary>
    /// Holds the name of each correct chord in order, and "end" for an event of another kind. It
    /// isn't cleared when an exercise is repeated.
    /// </summary>
    protected List<string> Events { get; } = [];

    private protected ChordPracticeViewContent Content => Host.Stage.Scenes.Find<ChordPracticeViewContent>()!;

    protected string Instructions => Host.Find("Instructions").Get<TextLabel>()!.Text;

    protected bool IsOver => Host.Stage.Scenes.Find("End of activity") is not null;

    protected static IEnumerable<ProgressionSubtype> RecordedSubtypes =>
        Progression.ProgressionData.Value.ProgressionEvents.Values.Select(static done => done.progressionSubtype);

    protected void OpenPage(string address, bool hasMicrophone = true)
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Host.HasMicrophone = hasMicrophone;
        // Marks the tutorials as shown, since an open tutorial would keep the exercise from
        // listening.
        Open(address, static model => model with
        {
            TirrookeData = model.TirrookeData with
            {
                ChordPracticeTutorialShown = true,
                ChordMinuteTutorialShown = true,
                ChordQuizTutorialShown = true,
            },
        });
        // The view exists before its instrument definition has arrived, and without that there are
        // no chords to play.
        Host.StepUntil(() =>
            Host.Stage.Scenes.Find<ChordPracticeViewContent>() is { Value.InstrumentDefinition: not null });
        Host.Step(60);
        Content.OnChordEvent.AddListener(
            (kind, chord) => Events.Add(kind == ChordEventType.CorrectChord ? chord : "end"));
    }

    protected void Strum(string chord, double seconds)
    {
        // A name missing from the known chords throws here, so a misspelt chord fails the test at
        // once.
        var frets = Ukulele.Chords.First(known => known.Name == chord).Frets;
        Host.PlayIntoMicrophone(
            Ukulele.Play(Ukulele.Notes(Ukulele.Standard, frets), AdditiveString.Play, seconds, Events.Count));
        // Lets the host run as long as the sound lasts: 0.5 s are 30 steps.
        Host.Step((int)(seconds * 60));
    }

    /// <summary>Waits until the page shows the next chord.</summary>
    protected void WaitForNextChord() => Host.StepQuicklyUntil(() =>
        Content.Object.GetBelow<ChordAcceptanceEvaluator>() is { } evaluator && Enumerable.Range(0, 128).Any(evaluator.IsInChord));
}
