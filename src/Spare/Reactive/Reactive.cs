using System.Diagnostics.CodeAnalysis;

namespace Tamsil;

using Orvo.Core;

/// <summary>Code that reads observables through <see cref="Live"/> runs again when one of them has changed. It hears
/// those that its last run has read, and no others.</summary>
public static partial class Reactive
{
    [ThreadStatic]
    private static Context? _trackingContext;

    /// <summary>Runs the action now and after every change, until the result is disposed.</summary>
    public static IDisposable Track(Action action)
    {
        Context context = new(action);
        context.InvokeAction();
        return context;
    }

    /// <summary>The present value. Inside a tracked run, the run depends on it.</summary>
    public static T Live<T>(IObservable<T> observable) =>
        _trackingContext is { } context ? context.Register(observable) : observable.Value;

    /// <summary>A value worked out from others: kept up to date while somebody listens, and else anew on every
    /// read.</summary>
    public static IObservable<T> Computation<T>(Func<T> getValue)
    {
        MutableObservable<T> property = new();
        Context? subscription = null;
        return new DynamicObservable<T>(property, Subscribe, Unsubscribe, getValue);

        void Subscribe()
        {
            // Kept before it runs: a first run that fails has subscriptions to end, too.
            subscription = new(() => property.Reset(getValue()));
            subscription.InvokeAction();
        }

        void Unsubscribe()
        {
            subscription?.Dispose();
            subscription = null;
        }
    }

    /// <summary>Raises the event with the value, now and after every change.</summary>
    [return: NotNullIfNotNull(nameof(propagateTo))]
    public static IDisposable? Propagation<T>(Func<T> getValue, SceneEvent<T>? propagateTo) =>
        propagateTo is null ? null : Track(() => propagateTo.Raise(getValue()));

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
