namespace Orvo.UI.Visual;

/// <summary>Tests the values that it gets. The state is true if the last test has failed or, with <see cref="Invert"/>,
/// if it has succeeded.</summary>
public abstract class LogicPredicate<T> : LogicLatch
{
    public bool Invert { get; init; }

    public void OnInput(T? data) => State = Predicate(data) == Invert;

    protected abstract bool Predicate(T? data);
}

/// <summary>Tests whether a value isn't null.</summary>
public sealed class LogicNotNull : LogicPredicate<object>
{
    protected override bool Predicate(object? data) => data is not null;
}
