namespace Tirro.Shell;

/// <summary>Keeps the position in a song or an exercise that the learner has left for a moment, such as for the
/// tuner.</summary>
internal sealed class SuspendedActivity
{
    private (string Url, object Position)? _state;

    private static SuspendedActivity Current => Stage.GetState<SuspendedActivity>();

    /// <summary>Keeps the position on the page with this URL. Its type is up to the page.</summary>
    public static void Suspend(string url, object position) => Current._state = (url, position);

    public static void Clear() => Current._state = null;

    /// <summary>Returns the kept position if it belongs to this URL, else null. It is dropped in either case.</summary>
    public static TPosition? Resume<TPosition>(string url) where TPosition : class
    {
        var position = Current._state is { } suspended && suspended.Url == url ? suspended.Position as TPosition
            : null;
        Clear();
        return position;
    }
}
