/*
 * Wraps one observable value, which other components read, set and observe through the properties.
 */
namespace Orvo.UI.Visual;

using Orvo.Core;

/// <summary>Holds a value that other components set and observe.</summary>
public abstract class ValueBehaviour<T> : BasicBehaviour
{
    private readonly Observable<T> _value = new();

    public T InitialValue { get; set; } = default!;

    public IObservable<T> ObservableValue => _value;

    public T CurrentValue
    {
        get => _value.Value;
        set => _value.Value = value;
    }

    /// <summary>
    /// Replaces any CurrentValue set before this step with InitialValue.
    /// </summary>
    protected override void WakeStep() => CurrentValue = InitialValue;
}
