namespace Tirro.Shell;

/// <summary>Counts running loads. While there are any, the application shows that it is busy.</summary>
public static class PendingLoadCounter
{
    public static Observable<int> SpinCount => Stage.GetState<State>().Count;

    public static void PushSpinner() => SpinCount.Value++;

    public static void PopSpinner() => SpinCount.Value--;

    private sealed class State
    {
        public Observable<int> Count { get; } = new(0);
    }
}
