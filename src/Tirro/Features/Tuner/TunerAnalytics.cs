using Modules.Audio.Tuner;
using Orvo.Remoting.Analytics;
using Tirro.Events.Tuner;
using Tirro.Model;

namespace Tirro.Tune;

/// <summary>Reports how the instrument is tuned, string by string.</summary>
internal static class TunerAnalytics
{
    public static void Follow(TunePageViewContent page)
    {
        page.OnStringTuned.AddListener(static () =>
        {
            // They are forgotten as the page is left, too.
            if (CoreModelLocator.CoreModel.Value.TunePage.TunedStrings.Count > 0)
                Track("string_in_tune");
        });
        page.OnInstrumentTuned.AddListener(static () => Track("instrument_tuned"));
        page.OnMicEnabled.AddListener(static () => Track("mic_enabled"));
        page.OnPegChange.AddListener(static () => Track("string_changed"));
        page.OnTunerModeChanged.AddListener(static () => Track("tuner_mode_changed"));
    }

    private static void Track(string action)
    {
        var model = CoreModelLocator.CoreModel.Value;
        var page = model.TunePage;
        Analytics.Track(new TunePageEvent
        {
            Action = action, TunerMode = page.Mode.GetModeString(), ActiveString = $"{page.ActiveString}",
            TunedStrings = string.Join(',', page.TunedStrings.Order()), TunedStringCount = page.TunedStrings.Count,
            TuningType = $"{model.InstrumentDefinitionData.UkuleleTuning}",
        });
    }
}
