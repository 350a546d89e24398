using Tamsil.DependencyInjection;

namespace Tamsil.View;

using Orvo.Core;

/// <summary>Raises events that say whether the model has a certain value.</summary>
public class DiValueMatchViewModelComponent<T> : DiViewModelComponent<T>
{
    public SceneEvent<bool> ValueEqual { get; } = new();

    /// <summary>Raised with false when the model's value becomes different from <see cref="MatchValue"/>. With <see
    /// cref="AlwaysSendBothEvents"/>, raised after each change, with true if the values differ.</summary>
    public SceneEvent<bool> ValueNotEqual { get; } = new();

    public T? MatchValue { get; set; }

    public bool AlwaysSendBothEvents { get; set; }

    /// <summary>Sets the model to <see cref="MatchValue"/>. Called by buttons.</summary>
    public void SetThisValue() => this.Reset(MatchValue!);

    protected override void StartStep()
    {
        base.StartStep();
        IObservable<T> model = this;
        SubscribeWhileEnabled(
            model.Cursor(value => EqualityComparer<T>.Default.Equals(value, MatchValue)), OnValueEqual);
    }

    protected virtual void OnValueEqual(bool isEqual)
    {
        if (isEqual || AlwaysSendBothEvents)
            ValueEqual.Raise(isEqual);
        if (AlwaysSendBothEvents)
            ValueNotEqual.Raise(!isEqual);
        else if (!isEqual)
            ValueNotEqual.Raise(false);
    }
}
