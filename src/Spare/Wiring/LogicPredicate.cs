namespace Orvo.UI.Visual;

/// <summary>Tests the values that it gets. Its state says whether the last test has failed, so OnLow is raised for a
/// success. <see cref="Invert"/> makes it say whether the test has succeeded.</summary>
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
