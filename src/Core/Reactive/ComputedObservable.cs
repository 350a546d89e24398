using Orvo.Core.Cursor;

namespace Orvo.Core;

/// <summary>The memoised projection of another observable. It listens there only while somebody listens here, and tells
/// its handlers only when the projection has changed.</summary>
public class ComputedObservable<T, U>(IObservable<U> outer, Func<U, T> accessor) : IObservable<T>
{
    private T _value = default!;
    private T _propagated = default!;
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
                // The first handler hears of changes from the present projection on.
                if (_onValueChanged is null)
                    _propagated = AccessValue(Outer.Value);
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
            // Stored first: a value that the accessor fails on is tried, and logged, only once.
            _outerValue = fromOuter;
            _hasOuterValue = true;
            return _value = Accessor(fromOuter);
        }
        catch (Exception error)
        {
            Log.Error("Could not update computed observable due to " + error);
            return _value;
        }
    }

    private void UpdateValue(U o)
    {
        try
        {
            var value = AccessValue(o);
            if (EqCmp.Equals(value, _propagated))
                return;
            _propagated = value;
            OnValueChanged.InvokeAll(value);
        }
        catch (InvalidCursorException)
        {
            // What a handler looked for is gone; there is nothing to tell.
        }
    }
}
