using Orvo.Core.Cursor;

namespace Orvo.Core;

/// <summary>The cached projection of another observable. It subscribes there only while it has handlers, and calls them
/// only when the projection has changed.</summary>
public class ComputedObservable<T, U>(IObservable<U> outer, Func<U, T> accessor) : IObservable<T>
{
    /// <summary>The projection of <see cref="_outerValue"/>, once there is one.</summary>
    private T _value = default!;

    /// <summary>The projection with which the handlers were last called.</summary>
    private T _lastNotified = default!;
    private bool _hasOuterValue;
    private U _outerValue = default!;
    private Action<T>? _onValueChanged;

    public T Value
    {
        get => AccessValue(Outer.Value);
        protected set => _value = value;
    }

    public Action<T>? OnValueChanged
    {
        get => _onValueChanged;
        set
        {
            if (Outer is null)
            {
                _onValueChanged = value;
                return;
            }

            var handlers = Outer.OnValueChanged;
            handlers -= UpdateValue;
            if (value is not null)
            {
                handlers += UpdateValue;
                // The first handler is told of changes relative to the current projection.
                if (_onValueChanged is null)
                    _lastNotified = AccessValue(Outer.Value);
            }

            Outer.OnValueChanged = handlers;
            _onValueChanged = value;
        }
    }

    protected IObservable<U> Outer { get; } = outer;
    protected Func<U, T> Accessor { get; } = accessor;
    protected EqualityComparer<T> EqCmp { get; } = EqualityComparer<T>.Default;
    protected EqualityComparer<U> EqCmpOuter { get; } = EqualityComparer<U>.Default;

    private T AccessValue(U fromOuter)
    {
        try
        {
            if (_hasOuterValue && EqCmpOuter.Equals(_outerValue, fromOuter))
                return _value;
            // Stored first, so that a value for which the accessor throws is tried and logged only once.
            _outerValue = fromOuter;
            _hasOuterValue = true;
            _value = Accessor(fromOuter);
            return _value;
        }
        catch (Exception error)
        {
            Log.Error("Could not update computed observable due to " + error);
            return _value;
        }
    }

    private void UpdateValue(U outerValue)
    {
        try
        {
            var value = AccessValue(outerValue);
            if (EqCmp.Equals(value, _lastNotified))
                return;
            _lastNotified = value;
            OnValueChanged.InvokeAll(value);
        }
        catch (InvalidCursorException)
        {
            // A handler looked for a list element that is gone. The next change concerns it again.
        }
    }
}
