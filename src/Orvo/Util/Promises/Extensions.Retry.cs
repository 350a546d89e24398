namespace Orvo.Core.Extensions.Promise;

using Promise = Orvo.Core.Promise;

public static partial class Extensions
{
    private const int MaxDelaySeconds = 16;

    /// <summary>The time of the frame clock, so that tests can control timeouts and waits.</summary>
    private static TimeProvider Time => Stage.Current?.Clock.Provider ?? TimeProvider.System;

    /// <summary>Retries until an attempt succeeds, after 1, 2, 4, 8 and then always 16 seconds. The promise never
    /// rejects; each error is passed to the callback.</summary>
    public static Promise<T> PromiseRetryer<T>(Func<Promise<T>> factory, Action<Exception> onError)
    {
        Promise<T> masterPromise = new();
        Try().LogErrors();
        return masterPromise;

        async Task Try()
        {
            for (Backoff backoff = new(1, MaxDelaySeconds); ;)
            {
                T value;
                try
                {
                    value = await factory();
                }
                catch (Exception failure)
                {
                    onError(failure);
                    await Task.WhenAny(Task.Delay(backoff.NextPause(), Time), Stage.GetState<State>().Next);
                    continue;
                }

                masterPromise.Resolve(value);
                return;
            }
        }
    }

    public static Promise PromiseRetryer(Func<Promise> factory, Action<Exception> onError) =>
        PromiseRetryer(() => factory().Then(static () => default(Void)), onError).Then();

    /// <summary>Starts all waiting retries now.</summary>
    public static void RetryNow() => Stage.GetState<State>().ReleaseWaiting();

    /// <summary>Returns a promise that is settled like this one, but resolves after this time in seconds at the
    /// latest.</summary>
    public static Promise Timeout(this Promise promise, float timeout) =>
        Promise.Race(promise, Task.Delay(TimeSpan.FromSeconds(timeout), Time).PromiseOnMainThread());

    private sealed class State
    {
        private TaskCompletionSource _next = new();

        /// <summary>Completes at the next call of <see cref="RetryNow"/>.</summary>
        public Task Next => _next.Task;

        public void ReleaseWaiting() => Interlocked.Exchange(ref _next, new()).SetResult();
    }
}
