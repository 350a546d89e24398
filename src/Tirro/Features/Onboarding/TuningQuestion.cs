/*
 * Stores the tuning that the learner picks in an onboarding step on the same object. Finishing the
 * step parses its selected value, skipping it stores the standard tuning, and both go through one
 * swap on the core model.
 */
using Orvo.Music.Instrument;
using Tirro.Model;

namespace Tirro.Onboarding;

/// <summary>Sets the learner's tuning from the answer to a question.</summary>
public sealed class TuningQuestion : Component
{
    private static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    protected override void WakeStep()
    {
        Object.Get<OnboardingStep>()?.OnDone.AddListener(StoreAnswer);
        Object.Get<OnboardingStep>()?.OnSkipped.AddListener(() => SetTuning(TuningType.Standard));
    }

    private void StoreAnswer()
    {
        var answers = Object.Get<OnboardingStep>()?.SelectedValues;
        // Exactly one answer that parses as a tuning counts. With none, several or an unknown
        // name, the stored tuning stays as it is.
        if (answers is [var answer] && Enum.TryParse(answer, out TuningType tuning))
            SetTuning(tuning);
    }

    /// <summary>
    /// An equal tuning hands back the same instance instead of building a new one.
    /// </summary>
    private static void SetTuning(TuningType tuning) => Instrument.Swap(
        current => current.UkuleleTuning == tuning ? current : new InstrumentDefinitionData(tuning));
}
