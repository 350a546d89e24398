/*
 * Builds observables that join two, three or four others into one value. The static types of the
 * sources pick the overload: two read-only ones end in a Zipper, while writable ones go through
 * FullJoin, or JoinRight if the right one can only be read. The versions for more sources nest
 * pairs and then flatten them, so they add no subscription logic of their own. Reads run the
 * zipper function, writes run the unzippers on the new value.
 */
using Orvo.Core.Cursor;

namespace Orvo.Core;

// The update functions of writable pairs run once for each side, so they mustn't have side effects.
public static partial class ObservableExtension
{
    public static IObservable<(T, U)> Zip<T, U>(this IObservable<T> left, IObservable<U> right) =>
        new Zipper<T, U>(left, right);

    public static IMutableObservable<(T, U)> Zip<T, U>(this IMutableObservable<T> left, IMutableObservable<U> right) =>
        left.ZipWith(right, (x, y) => (x, y), pair => pair.x, pair => pair.y);

    /// <summary>
    /// The inner pair is ((a, b), c), so Item1.Item1 is the value of a, Item1.Item2 that of b and
    /// Item2 that of c.
    /// </summary>
    public static IObservable<(T, U, V)> Zip<T, U, V>(this IObservable<T> a, IObservable<U> b, IObservable<V> c) =>
        a.Zip(b).Zip(c).Cursor(t => (t.Item1.Item1, t.Item1.Item2, t.Item2));

    public static IMutableObservable<(T, U, V)> Zip<T, U, V>(
        this IMutableObservable<T> a, IMutableObservable<U> b, IMutableObservable<V> c) =>
        a.Zip(b).ZipWith(c, (pair, z) => (pair.Item1, pair.Item2, z), t => (t.Item1, t.Item2), t => t.z);

    /// <summary>
    /// The change check happens in the pair, before zipper runs. It therefore compares the two
    /// sources and not the results: a change from (1, 4) to (2, 3) passes it even if zipper adds
    /// the numbers and gets 5 both times.
    /// </summary>
    public static IObservable<TOut> ZipWith<T, U, TOut>(
        this IObservable<T> left, IObservable<U> right, Func<T, U, TOut> zipper) =>
        left.Zip(right).Cursor(pair => zipper(pair.Item1, pair.Item2));

    /// <summary>Combines two values into one. The unzippers return the parts of a value that is written.</summary>
    public static IMutableObservable<TOut> ZipWith<T, U, TOut>(
        this IMutableObservable<T> left, IObservable<U> right, Func<T, U, TOut> zipper, Func<TOut, T> unzipper) =>
        new JoinRight<T, U>(left, right).CursorGetSet(
            pair => zipper(pair.Item1, pair.Item2), (pair, value) => (unzipper(value), pair.Item2));

    /// <summary>
    /// The old pair is ignored because the unzippers supply both parts. They have to undo zipper,
    /// or a written value reads back as a different one.
    /// </summary>
    public static IMutableObservable<TOut> ZipWith<T, U, TOut>(
        this IMutableObservable<T> left, IMutableObservable<U> right, Func<T, U, TOut> zipper,
        Func<TOut, T> unzipperLeft, Func<TOut, U> unzipperRight) =>
        new FullJoin<T, U>(left, right).CursorGetSet(
            pair => zipper(pair.Item1, pair.Item2), (_, value) => (unzipperLeft(value), unzipperRight(value)));

    public static IMutableObservable<TOut> ZipWith<T, U, V, TOut>(
        this IMutableObservable<T> a, IMutableObservable<U> b, IMutableObservable<V> c, Func<T, U, V, TOut> zipper,
        Func<TOut, T> unzipper1, Func<TOut, U> unzipper2, Func<TOut, V> unzipper3) =>
        a.Zip(b).ZipWith(
            c, (pair, z) => zipper(pair.Item1, pair.Item2, z),
            value => (unzipper1(value), unzipper2(value)), unzipper3);

    /// <summary>
    /// Joins (a, b) with (c, d). A write is split twice: first into these two pairs by the lambdas
    /// below, then into the single values by the two inner Zip calls.
    /// </summary>
    public static IMutableObservable<TOut> ZipWith<T, U, V, W, TOut>(
        this IMutableObservable<T> a, IMutableObservable<U> b, IMutableObservable<V> c, IMutableObservable<W> d,
        Func<T, U, V, W, TOut> zipper, Func<TOut, T> unzipper1, Func<TOut, U> unzipper2, Func<TOut, V> unzipper3,
        Func<TOut, W> unzipper4) =>
        a.Zip(b).ZipWith(
            c.Zip(d), (ab, cd) => zipper(ab.Item1, ab.Item2, cd.Item1, cd.Item2),
            value => (unzipper1(value), unzipper2(value)), value => (unzipper3(value), unzipper4(value)));
}
