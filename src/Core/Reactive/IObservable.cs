namespace Orvo.Core;

/// A readable value that tells its handlers when it changes.
public interface IObservable<T>
{
    T Value { get; }

    /// The handlers, as one list that is read, changed and written back as a whole.
    Action<T>? OnValueChanged { get; set; }
}
