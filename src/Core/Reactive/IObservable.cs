namespace Orvo.Core;

/// <summary>A readable value that tells its handlers when it changes.</summary>
public interface IObservable<T>
{
    T Value { get; }

    /// <summary>The handlers, as one list that is read, changed and written back as a whole.</summary>
    Action<T>? OnValueChanged { get; set; }
}
