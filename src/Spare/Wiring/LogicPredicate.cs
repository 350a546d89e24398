namespace Orvo.UI.Visual;

/// <summary>Tests the values that it gets. Its state is low while the test succeeds, unless it is inverted.</summary>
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
