namespace Orvo.Core;

/// <summary>A readable value that calls its handlers when it changes.</summary>
public interface IObservable<T>
{
    T Value { get; }

    /// <summary>The handlers. The delegate is replaced as a whole.</summary>
    Action<T>? OnValueChanged { get; set; }
}
