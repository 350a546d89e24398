using Modules.Audio.Tuner;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>A question whose answer is the tuning that lessons, chords and the tuner follow.</summary>
public sealed class TuningQuestion : Component
{
    protected override void WakeStep() => Object.Get<OnboardingStep>()?.OnDone.AddListener(Store);

    private void Store()
    {
        var answers = Object.Get<OnboardingStep>()?.SelectedValues;
        if (answers is [var answer] && Enum.TryParse(answer, out TuningType tuning))
            CoreModelLocator.CoreModel.CursorInstrumentDefinitionData().Swap(
                current => current.UkuleleTuning == tuning ? current : new InstrumentDefinitionData(tuning));
    }
}
