using Orvo.Core.Cursor;
using Orvo.Core.Immutable;

namespace Orvo.Core;

/// <summary>Creates cursors, combines observables, and subscribes to them. A cursor is an observable for one part of a
/// larger value, such as a member or a map entry. Creating one neither reads a value nor subscribes.</summary>
public static partial class ObservableExtension
{
    /// <summary>Returns a reference to a member of a struct.</summary>
    public delegate ref TInner InnerReference<TOuter, TInner>(ref TOuter outer);

    /// <summary>Creates a cursor with two functions: one reads the part, the other returns the whole with a new
    /// part.</summary>
    public static IMutableObservable<TInner> CursorGetSet<TOuter, TInner>(
        this IMutableObservable<TOuter> outer, Func<TOuter, TInner> accessor, Func<TOuter, TInner, TOuter> mutator) =>
        ObservableCursor.FromGetterAndSetter(outer, accessor, mutator);

    public static IObservable<TInner> Cursor<TOuter, TInner>(
        this IObservable<TOuter> outer, Func<TOuter, TInner> accessor) =>
        new ComputedObservable<TInner, TOuter>(outer, accessor);

    public static IObservable<T2> Cursor<T0, T1, T2>(
        this IObservable<T0> outer, Func<T0, T1> stage1, Func<T1, T2> stage2) =>
        outer.Cursor(stage1).Cursor(stage2);

    public static IObservable<T3> Cursor<T0, T1, T2, T3>(
        this IObservable<T0> outer, Func<T0, T1> stage1, Func<T1, T2> stage2, Func<T2, T3> stage3) =>
        outer.Cursor(stage1).Cursor(stage2).Cursor(stage3);

    /// <summary>Creates a cursor for a member of a record, which is copied for each change. A class would be changed in
    /// place.</summary>
    public static IMutableObservable<TInner> Cursor<TOuter, TInner>(
        this IMutableObservable<TOuter> outer, InnerReference<TOuter, TInner> inner) where TOuter : struct =>
        outer.CursorGetSet(value => inner(ref value), (value, member) =>
        {
            inner(ref value) = member;
            return value;
        });

    public static IMutableObservable<TInner> Cursor<TOuter, TInner>(
        this IMutableObservable<TOuter> outer, InnerReference<TOuter, Ref<TInner>> inner) where TOuter : struct =>
        outer.CursorGetSet(value => inner(ref value).Value, (value, member) =>
        {
            inner(ref value) = new Ref<TInner>(member);
            return value;
        });

    public static IMutableObservable<T2> Cursor<T0, T1, T2>(
        this IMutableObservable<T0> outer, InnerReference<T0, T1> stage1, InnerReference<T1, T2> stage2)
        where T0 : struct where T1 : struct =>
        outer.Cursor(stage1).Cursor(stage2);

    public static IMutableObservable<T3> Cursor<T0, T1, T2, T3>(
        this IMutableObservable<T0> outer, InnerReference<T0, T1> stage1, InnerReference<T1, T2> stage2,
        InnerReference<T2, T3> stage3)
        where T0 : struct where T1 : struct where T2 : struct =>
        outer.Cursor(stage1).Cursor(stage2).Cursor(stage3);
}
