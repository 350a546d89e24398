namespace Orvo.UI;

using Orvo.Core;

/// <summary>A value that the source of a link passes to its target, which can only read it.</summary>
public sealed class LinkedState<T> : IObservable<T>, ILinkedValue
{
    private LinkedState<T>? _targetState;
    private bool _isTarget;
    private T _value = default!;

    public T Value
    {
        get => _value;
        set
        {
            if (_isTarget)
                throw new InvalidOperationException("Attempting to set value from read only target side of the link.");
            if (!EqualityComparer<T>.Default.Equals(value, _value))
                SetFromLink(value);
        }
    }

    public Action<T>? OnValueChanged { get; set; }

    public void Connect(LinkedState<T> target)
    {
        _targetState = target;
        target._isTarget = true;
        target.SetFromLink(_value);
    }

    /// <summary>Ends the link. The former target keeps the value, but still can't change it.</summary>
    public void Disconnect() => _targetState = null;

    void ILinkedValue.ConnectTo(object target) => Connect((LinkedState<T>)target);

    private void SetFromLink(T value)
    {
        _value = value;
        _targetState?.SetFromLink(value);
        OnValueChanged?.Invoke(value);
    }
}
