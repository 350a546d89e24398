using System.Diagnostics.CodeAnalysis;

namespace Tamsil;

using Orvo.Core;

/// <summary>Runs code again when an observable changes that its last run has read through <see cref="Live"/>.</summary>
public static partial class Reactive
{
    [ThreadStatic]
    private static Context? _trackingContext;

    /// <summary>Runs the action now and after each change, until the result is disposed.</summary>
    public static IDisposable Track(Action action)
    {
        Context context = new(action);
        context.InvokeAction();
        return context;
    }

    /// <summary>Returns the current value. A tracked run then depends on it.</summary>
    public static T Live<T>(IObservable<T> observable) =>
        _trackingContext is { } context ? context.Register(observable) : observable.Value;

    /// <summary>Returns an observable that is computed from others. It is kept up to date while it has handlers, and
    /// otherwise computed on each read.</summary>
    public static IObservable<T> Computation<T>(Func<T> getValue)
    {
        MutableObservable<T> property = new();
        Context? subscription = null;
        return new DynamicObservable<T>(property, Subscribe, Unsubscribe, getValue);

        void Subscribe()
        {
            // Stored before the first run, whose subscriptions have to end even if it throws.
            subscription = new(() => property.Reset(getValue()));
            subscription.InvokeAction();
        }

        void Unsubscribe()
        {
            subscription?.Dispose();
            subscription = null;
        }
    }

    /// <summary>Raises the event with the value, now and after each change.</summary>
    [return: NotNullIfNotNull(nameof(propagateTo))]
    public static IDisposable? Propagation<T>(Func<T> getValue, SceneEvent<T>? propagateTo) =>
        propagateTo is null ? null : Track(() => propagateTo.Raise(getValue()));

    /// <summary>An observable that depends on others only while it has handlers itself.</summary>
    private sealed record DynamicObservable<T>(
        IObservable<T> Impl, Action Subscribe, Action Unsubscribe, Func<T> ValueGetter) : IObservable<T>
    {
        public T Value => Impl.OnValueChanged is null ? ValueGetter() : Impl.Value;

        public Action<T>? OnValueChanged
        {
            get => Impl.OnValueChanged;
            set
            {
                var before = Impl.OnValueChanged;
                if (value == before)
                    return;
                Impl.OnValueChanged = value;
                if (before is null)
                    Subscribe();
                else if (value is null)
                    Unsubscribe();
            }
        }
    }
}
