namespace Tamsil.Extensions.ObservableExpressions;

using Orvo.Core;

/// <summary>Arithmetic, comparisons and logic with observables. A result is computed while it has handlers, which are
/// only called when it changes.</summary>
public static class Expression
{
    /// <summary>Adds two values. Integers wrap around on overflow.</summary>
    public static IObservable<T> Plus<T>(this IObservable<T> lhs, IObservable<T> rhs) where T : struct, INumber<T> =>
        lhs.ZipWith(rhs, static (a, b) => unchecked(a + b));

    public static IObservable<T> Minus<T>(this IObservable<T> lhs, IObservable<T> rhs) where T : struct, INumber<T> =>
        lhs.ZipWith(rhs, static (a, b) => unchecked(a - b));

    public static IObservable<T> MultiplyBy<T>(this IObservable<T> lhs, IObservable<T> rhs)
        where T : struct, INumber<T> => lhs.ZipWith(rhs, static (a, b) => unchecked(a * b));

    public static IObservable<double> DivideBy(this IObservable<double> lhs, IObservable<double> rhs) =>
        lhs.ZipWith(rhs, static (a, b) => a / b);

    /// <summary>Divides two values. Dividing by 0 gives 0.</summary>
    public static IObservable<int> DivideBy(this IObservable<int> lhs, IObservable<int> rhs) =>
        lhs.ZipWith(rhs, static (a, b) => b switch
        {
            0 => 0,
            // Dividing the smallest integer by -1 would throw.
            -1 => unchecked(-a),
            _ => a / b,
        });

    public static IObservable<double> ToDouble(this IObservable<int> a) => a.Cursor(static value => (double)value);

    /// <summary>Rounds to the nearest integer, and halves to the even one. NaN and values that are too large are
    /// logged, and don't change the result.</summary>
    public static IObservable<int> RoundToInt(this IObservable<double> a) =>
        a.Cursor(static value => checked((int)Math.Round(value)));

    public static IObservable<bool> GreaterThan<T>(this IObservable<T> a, IObservable<T> b)
        where T : struct, INumber<T> => a.ZipWith(b, static (x, y) => x > y);

    public static IObservable<bool> LessThan<T>(this IObservable<T> a, IObservable<T> b)
        where T : struct, INumber<T> => a.ZipWith(b, static (x, y) => x < y);

    public static IObservable<bool> EqualTo<T>(this IObservable<T> a, IObservable<T> b)
        where T : struct, INumber<T> => a.ZipWith(b, static (x, y) => x == y);

    public static IObservable<bool> Not(this IObservable<bool> a) => a.Cursor(static value => !value);

    public static IObservable<TResult> Apply<T, U, TResult>(
        Func<T, U, TResult> op, IObservable<T> a, IObservable<U> b) => a.ZipWith(b, op);

    public static IObservable<TResult> Apply<T, U, V, TResult>(
        Func<T, U, V, TResult> op, IObservable<T> a, IObservable<U> b, IObservable<V> c) =>
        a.Zip(b, c).Cursor(t => op(t.Item1, t.Item2, t.Item3));

    public static IObservable<TResult> Apply<T, U, V, X, TResult>(
        Func<T, U, V, X, TResult> op, IObservable<T> a, IObservable<U> b, IObservable<V> c, IObservable<X> d) =>
        a.Zip(b, c).Zip(d).Cursor(t => op(t.Item1.Item1, t.Item1.Item2, t.Item1.Item3, t.Item2));
}
