namespace Tamsil.Injection;

using Orvo.Core;

/// <summary>Binds an observable that is derived from another bound one.</summary>
public sealed record CursorBinder<TIn>(Container Container, object? Identifier, object? SourceIdentifier)
{
    public CursorBinder<TIn> WithId(object? identifier) => this with { Identifier = identifier };

    public CursorBinder<TIn> WithSourceId(object? sourceIdentifier) =>
        this with { SourceIdentifier = sourceIdentifier };

    /// <summary>Binds the observable that the function returns.</summary>
    public Binding Via<TOut>(Func<IObservable<TIn>, IObservable<TOut>> cursorFn) =>
        Container.BindObservable<TOut>().WithId(Identifier)
            .To(container => cursorFn(container.ResolveCursor<TIn>(SourceIdentifier)));

    /// <summary>Binds the result of the function for each value.</summary>
    public Binding ViaGetter<TOut>(Func<TIn, TOut> cursorFn) => Via(source => source.Cursor(cursorFn));
}

/// <summary>Binds a writable observable that is derived from another bound one.</summary>
public sealed record MutableCursorBinder<TIn>(Container Container, object? Identifier, object? SourceIdentifier)
{
    public MutableCursorBinder<TIn> WithId(object? identifier) => this with { Identifier = identifier };

    public MutableCursorBinder<TIn> WithSourceId(object? sourceIdentifier) =>
        this with { SourceIdentifier = sourceIdentifier };

    public Binding Via<TOut>(Func<IMutableObservable<TIn>, IMutableObservable<TOut>> cursorFn) =>
        Container.BindMutableObservable<TOut>().WithId(Identifier)
            .To(container => cursorFn(container.ResolveMutableCursor<TIn>(SourceIdentifier)));

    /// <summary>Binds a part of each value. The setter returns the whole value with a new part.</summary>
    public Binding ViaGetterAndSetter<TOut>(Func<TIn, TOut> getter, Func<TIn, TOut, TIn> setter) =>
        Via(source => source.CursorGetSet(getter, setter));
}
