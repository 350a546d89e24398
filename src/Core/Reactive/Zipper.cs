/*
 * Joins two sources in two independent ways. Reading Value pulls both sources and works without
 * handlers, while OnValueChanged hooks PropagateLeft and PropagateRight into the sources, which
 * push new pairs through Propagate. Each way remembers its own last pair, so a read never
 * suppresses a notification.
 */
namespace Orvo.Core.Cursor;

/// <summary>Combines two observables into a pair. It subscribes to them only while it has handlers itself.</summary>
public class Zipper<T, U>(IObservable<T> left, IObservable<U> right) : IObservable<(T, U)>
{
    private readonly EqualityComparer<T> _compareLeft = EqualityComparer<T>.Default;
    private readonly EqualityComparer<U> _compareRight = EqualityComparer<U>.Default;
    private Action<(T, U)>? _onValueChanged;
    private (T Left, U Right) _value;

    /// <summary>The pair with which the handlers were last called.</summary>
    private (T Left, U Right) _propagated;

    public (T, U) Value
    {
        get
        {
            var l = Left;
            var r = Right;
            // Equal parts keep the stored pair, so repeated reads return the same instances.
            if (!_compareLeft.Equals(_value.Left, l) || !_compareRight.Equals(_value.Right, r))
                _value = (l, r);
            return _value;
        }
    }

    public Action<(T, U)>? OnValueChanged
    {
        get => _onValueChanged;
        set
        {
            if (value == _onValueChanged)
                return;
            // This is the baseline for Propagate: a source that reports these same values causes
            // no call.
            if (value is not null)
                _propagated = (Left, Right);
            // One after the other, because both can be the same observable.
            left.OnValueChanged = With(left.OnValueChanged - PropagateLeft, PropagateLeft);
            // Removing the own handler before adding it keeps it subscribed once, however often
            // handlers change.
            right.OnValueChanged = With(right.OnValueChanged - PropagateRight, PropagateRight);
            _onValueChanged = value;

            Action<V>? With<V>(Action<V>? others, Action<V> own) => value is null ? others : others + own;
        }
    }

    protected T Left => left.Value;

    protected U Right => right.Value;

    protected bool ValEq(T a, T b) => _compareLeft.Equals(a, b);

    protected bool ValEq(U a, U b) => _compareRight.Equals(a, b);

    private void PropagateLeft(T newValue) => Propagate((newValue, Right));

    private void PropagateRight(U newValue) => Propagate((Left, newValue));

    /// <summary>
    /// If both sources are one observable that changes to 5, the left call sends (5, 5) and the
    /// right call finds it already sent.
    /// </summary>
    private void Propagate((T Left, U Right) pair)
    {
        if (_compareLeft.Equals(pair.Left, _propagated.Left) && _compareRight.Equals(pair.Right, _propagated.Right))
            return;
        _propagated = pair;
        _onValueChanged.InvokeAll(pair);
    }
}
