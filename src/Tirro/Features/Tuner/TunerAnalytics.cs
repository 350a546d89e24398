/*
 * Turns the events of the tune page into tracked events. Subscribe attaches one reporting method
 * to each of five page events, and they all end in CreateAndTrackEvent, which adds the current
 * tuner state from the core model to the name of the action.
 */
using Modules.Audio.Tuner;
using Orvo.Remoting.Analytics;
using Tirro.Events.Tuner;
using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>Reports what learners do in the tuner.</summary>
internal static class TunerAnalytics
{
    /// <summary>
    /// Once for each page, since a second call would report everything twice.
    /// </summary>
    public static void Subscribe(TunePageViewContent page)
    {
        page.OnStringTuned.AddListener(static () =>
        {
            // The event is also raised when the list is cleared, because the page is left.
            if (CoreModelLocator.CoreModel.Value.TunePage.TunedStrings.Count > 0)
                StringTuned();
        });
        // Raised for a skipped lesson too, not just for a full set of strings.
        page.OnInstrumentTuned.AddListener(InstrumentTuned);
        page.OnMicEnabled.AddListener(MicEnabled);
        page.OnPegChange.AddListener(PegChanged);
        page.OnTunerModeChanged.AddListener(TunerModeChanged);
    }

    public static void StringTuned() => CreateAndTrackEvent("string_in_tune");

    public static void InstrumentTuned() => CreateAndTrackEvent("instrument_tuned");

    public static void MicEnabled() => CreateAndTrackEvent("mic_enabled");

    public static void PegChanged() => CreateAndTrackEvent("string_changed");

    public static void TunerModeChanged() => CreateAndTrackEvent("tuner_mode_changed");

    private static void CreateAndTrackEvent(string action)
    {
        // Read when the event is raised, so the report carries the state of that moment.
        var model = CoreModelLocator.CoreModel.Value;
        var page = model.TunePage;
        // The strings are sorted, whatever the order of tuning: [2, 0, 1] is sent as "0,1,2" with
        // a count of 3.
        Analytics.Track(new TunePageEvent
        {
            Action = action, TunerMode = page.Mode.GetModeString(), ActiveString = $"{page.ActiveString}",
            TunedStrings = string.Join(',', page.TunedStrings.Order()), TunedStringCount = page.TunedStrings.Count,
            TuningType = model.InstrumentDefinitionData.UkuleleTuning.ToString(),
        });
    }
}
