/*
 * Registers observables in a container under their interface types and looks them up again by the
 * same types, with an optional identifier. The static type of a cursor picks the overload of
 * BindCursor, and so decides whether consumers can also resolve it for writing. WithLifetime adds
 * to an existing binding a callback that hands each created object to a lifetime controller, and
 * throws if no contract of the binding is disposable.
 */
namespace Tamsil.Injection;

using Orvo.Core;

/// <summary>Binds observables in containers, and resolves them. A cursor is an observable that shows a part of another
/// one.</summary>
public static class Extensions
{
    public static Binding BindCursor<T>(this Container container, IObservable<T> cursor, object? withId = null) =>
        container.BindObservable<T>().To(cursor).WithId(withId);

    /// <summary>
    /// Without an identifier, the cursor is also bound as the non-generic IMutable, which the
    /// overload with an identifier leaves out.
    /// </summary>
    public static Binding BindCursor<T>(this Container container, IMutableObservable<T> cursor) =>
        container.Bind(typeof(IMutableObservable<T>), typeof(IObservable<T>), typeof(IMutable<T>), typeof(IMutable))
            .To(cursor);

    public static Binding BindCursor<T>(this Container container, IMutableObservable<T> cursor, object withId) =>
        container.BindMutableObservable<T>().To(cursor).WithId(withId);

    /// <summary>
    /// Binds the reading contract alone, so this binding doesn't serve a request for IMutable or
    /// IMutableObservable.
    /// </summary>
    public static Binding BindObservable<T>(this Container container) => container.Bind(typeof(IObservable<T>));

    public static Binding BindMutableObservable<T>(this Container container) =>
        container.Bind(typeof(IObservable<T>), typeof(IMutableObservable<T>), typeof(IMutable<T>));

    public static CursorBinder<TIn> BindFromDerivedCursorOf<TIn>(
        this Container container, object? identifier = null, object? sourceIdentifier = null) =>
        new(container, identifier, sourceIdentifier);

    public static MutableCursorBinder<TIn> BindFromDerivedMutableCursorOf<TIn>(
        this Container container, object? identifier = null, object? sourceIdentifier = null) =>
        new(container, identifier, sourceIdentifier);

    public static IObservable<T> ResolveCursor<T>(this Container container, object? identifier = null) =>
        container.Resolve<IObservable<T>>(identifier);

    public static IMutableObservable<T> ResolveMutableCursor<T>(this Container container, object? identifier = null) =>
        container.Resolve<IMutableObservable<T>>(identifier);

    /// <summary>
    /// Reads the value once, from the binding without an identifier; later changes don't reach the
    /// caller.
    /// </summary>
    public static T ResolveCurrentValue<T>(this Container container) => container.ResolveCursor<T>().Value;

    /// <summary>Disposes the created objects at the end of the lifetime.</summary>
    public static Binding WithLifetime(this Binding binding, IDisposableLifetimeController disposal) =>
        binding.Contracts.Any(static contract => contract.IsAssignableTo(typeof(IDisposable)))
            ? binding.OnCreated(made => disposal.Own((IDisposable)made))
            : throw new InvalidOperationException("Contract added for disposal is not IDisposable");
}
