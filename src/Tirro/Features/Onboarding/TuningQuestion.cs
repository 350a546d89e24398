using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Sets the learner's tuning from the answer to a question.</summary>
public sealed class TuningQuestion : Component
{
    private static IMutableObservable<InstrumentDefinitionData> Instrument =>
        CoreModelLocator.CoreModel.CursorInstrumentDefinitionData();

    protected override void WakeStep()
    {
        Object.Get<OnboardingStep>()?.OnDone.AddListener(Store);
        Object.Get<OnboardingStep>()?.OnSkipped.AddListener(() => Choose(TuningType.Standard));
    }

    private void Store()
    {
        var answers = Object.Get<OnboardingStep>()?.SelectedValues;
        if (answers is [var answer] && Enum.TryParse(answer, out TuningType tuning))
            Choose(tuning);
    }

    private static void Choose(TuningType tuning) => Instrument.Swap(
        current => current.UkuleleTuning == tuning ? current : new InstrumentDefinitionData(tuning));
}
