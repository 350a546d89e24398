/*
 * Turns the selections of the page into analytics, leaving out those that change nothing; the
 * listener keeps the last tuning in a captured local.
 */
using Orvo.Music.Instrument;
using Orvo.Remoting.Analytics;
using Tirro.Events.Tuner;
using Tirro.Model;

namespace Tirro.Tuner;

/// <summary>Reports when the learner has chosen another tuning.</summary>
internal static class UkuleleSettingsAnalytics
{
    public static void Subscribe(UkuleleSettingsViewContent page)
    {
        var lastTuning = CoreModelLocator.CoreModel.Value.InstrumentDefinitionData.UkuleleTuning;
        page.OnSelectedTuning.AddListener(tuning =>
        {
            // The page raises this whenever it marks a card, so the stored tuning can arrive too.
            if (tuning == lastTuning)
                return;
            OnTuningChanged(tuning, lastTuning);
            lastTuning = tuning;
        });
    }

    public static void OnTuningChanged(TuningType tuning, TuningType former)
    {
        Analytics.SetProperty("tuning_type", $"{tuning}");
        Analytics.Track(new TuningSettingEvent { TuningType = $"{tuning}", FormerTuningType = $"{former}" });
    }
}
