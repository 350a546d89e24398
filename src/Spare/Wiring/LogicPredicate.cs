namespace Orvo.UI.Visual;

/// <summary>Judges what it is given. Its state is low while the judgement holds, unless it is inverted.</summary>
public abstract class LogicPredicate<T> : LogicLatch
{
    public bool Invert { get; init; }

    public void OnInput(T? data) => State = Predicate(data) == Invert;

    protected abstract bool Predicate(T? data);
}

public sealed class LogicNotNull : LogicPredicate<object>
{
    protected override bool Predicate(object? data) => data is not null;
}
