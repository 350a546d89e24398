/*
 * Offers learners in D tuning a switch to the standard tuning. OnPageOpened checks the URL, the
 * instrument and the stored StaysInD, then starts Ask without waiting for it. Ask acts on the
 * index of the answer: 0 retunes and opens the tuner.
 */
using Orvo.Core.Persistence;
using Orvo.Music.Instrument;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Learn;

/// <summary>Tells learners with a D tuning that the videos are made for G C E A, when they open a page with
/// videos.</summary>
internal static class DTuningNotice
{
    private const string TunerUrl = "tune/?navigate_back=True";

    private static readonly string[] PagesWithVideos = ["learn/module_", "learn/chords.json"];

    private static ApplicationPersistentValue<bool> StaysInD => new("Tirro.Learning.LessonTuning#StaysInD", false);

    private static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    public static void OnPageOpened(string url)
    {
        // An entry must stand at the very start of the URL, so "/learn/module_2" doesn't match.
        if (Array.Exists(PagesWithVideos, url.StartsWith) && Instrument.Value.UkuleleTuning == TuningType.D
            && !StaysInD.Value)
        {
            Ask().LogErrors();
        }
    }

    private static async Task Ask()
    {
        var answer = await ModalPopup.ShowOnPage(
            PopupFrame.Medal("tuner"), "These lessons are for G C E A",
            "In D tuning most chords have another shape than in the films. " +
            "Tuned a whole tone lower, they are the same.",
            "Tune to G C E A", "Stay in D");
        // Only index 1 is remembered. Any index but 0 and 1 changes nothing, so the question
        // returns with the next such page.
        if (answer.index == 1)
            StaysInD.Value = true;
        if (answer.index != 0)
            return;
        Instrument.Swap(static current => current with { UkuleleTuning = TuningType.Standard });
        await RouterSingleton.PushUrl(TunerUrl);
    }
}
