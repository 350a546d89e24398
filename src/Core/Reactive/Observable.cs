/*
 * Holds a value whose setter, also reached through Swap, notifies the handlers before it returns;
 * equal values are dropped.
 */
namespace Orvo.Core;

/// <summary>An observable that calls its handlers at once, during the change. For state outside the learner's
/// model.</summary>
public class Observable<T>(T initialValue = default!) : IMutableObservable<T>
{
    private readonly EqualityComparer<T> _comparer = EqualityComparer<T>.Default;
    private T _value = initialValue;

    public Action<T>? OnValueChanged { get; set; }

    public virtual T Value
    {
        get => _value;
        set
        {
            if (_comparer.Equals(value, _value))
                return;
            // Stored before the handlers run, so a handler that reads Value sees the new one, and
            // setting it again stops at the comparison.
            _value = value;
            OnValueChanged.InvokeAll(value);
        }
    }

    public void Swap(Func<T, T> updateFunction) => Value = updateFunction(Value);

    public void Swap(Func<T, T> updateFunction, Action? completion)
    {
        try
        {
            Swap(updateFunction);
        }
        finally
        {
            // Runs even if the update or a handler throws; SwapAndCommit relies on this to reject
            // its promise.
            completion?.Invoke();
        }
    }
}

public static class Observable
{
    public static Observable<T> From<T>(T value) => new(value);
}
