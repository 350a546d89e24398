/*
 * Gives the tuner tests a running page, synthetic plucks and a log of tuning events. Open has to
 * come first: it grants the microphone, loads the page and then attaches the listeners that fill
 * Events. Pluck plays a tone and steps the host through its length.
 */
using Orvo.Music.Instrument;
using Support.Sounds;
using Tirro.Model;
using Tirro.Tuner;

namespace Audio.Tests;

/// <summary>Opens the tuner page, and plucks strings of a synthetic ukulele at its microphone.</summary>
public abstract class TunePageTest : ApplicationTest
{
    protected List<string> Events { get; } = [];

    protected TunePageViewContent Tuner => Host.Stage.Scenes.Find<TunePageViewContent>()!;

    protected TunePageData Data => CoreModelLocator.CoreModel.Value.TunePage;

    protected void Open(TuningType tuning = TuningType.Standard, string address = "tune/", bool isFirstVisit = false)
    {
        global::Cairnel.SampleInput.IsSynchronous = true;
        Host.Stage.MicrophoneConsent.IsGiven = true;
        Open(address, model => model with
        {
            InstrumentDefinitionData = new(tuning),
            TirrookeData = model.TirrookeData with { TuneTutorialShown = !isFirstVisit },
        });
        Tuner.OnInstrumentTuned.AddListener(() => Events.Add("instrument"));
        Tuner.TunerLogic.OnTuningStateChanged.AddListener(isInTune => Events.Add(isInTune ? "in tune" : ""));
    }

    protected void Pluck(double note, double seconds)
    {
        Host.PlayIntoMicrophone(AdditiveString.Play(new Pluck { Note = note, Seconds = seconds }).WithStruckLevel(0.05));
        // At 60 steps a second, a pluck of 1.5 s takes 90 steps. The cast drops a fraction of a
        // step.
        Host.Step((int)(seconds * 60));
    }
}
