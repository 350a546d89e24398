namespace Orvo.UI;

using Orvo.Core;

/// <summary>A value that both sides of a link read, change and observe. After the link has ended, each side has a value
/// of its own.</summary>
public sealed class LinkedProperty<T> : IObservable<T>, ILinkedValue
{
    private Observable<T> _holder = new();
    private LinkedProperty<T>? _target;

    public LinkedProperty() => _holder.OnValueChanged += NotifyLinked;

    public T Value { get => _holder.Value; set => _holder.Value = value; }

    public Action<T>? OnValueChanged { get; set; }

    /// <summary>The observable that stores the value. Both sides of a link have the same one.</summary>
    public Observable<T> Holder
    {
        get => _holder;
        set
        {
            if (value == _holder)
                return;
            var previousValue = _holder.Value;
            _holder.OnValueChanged -= NotifyLinked;
            _holder = value;
            _holder.OnValueChanged += NotifyLinked;
            if (!EqualityComparer<T>.Default.Equals(value.Value, previousValue))
                NotifyLinked(value.Value);
        }
    }

    public void Connect(LinkedProperty<T> target)
    {
        _target = target;
        target.Holder = _holder;
    }

    public void Disconnect()
    {
        _target?.Holder = new(Value);
        _target = null;
    }

    void ILinkedValue.ConnectTo(object target) => Connect((LinkedProperty<T>)target);

    private void NotifyLinked(T value) => OnValueChanged?.Invoke(value);
}
