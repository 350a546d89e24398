namespace Tirro.Shell;

/// <summary>A song or an exercise that the learner has left only for a look at something else. It waits as they have
/// left it.</summary>
internal sealed class SuspendedActivity
{
    private (string Address, object Place)? _state;

    private static SuspendedActivity Own => Stage.GetState<SuspendedActivity>();

    public static void Suspend(string address, object place) => Own._state = (address, place);

    public static void Clear() => Own._state = null;

    /// <summary>Where the activity of the address goes on, if that is the one. Whichever it is, the one before waits no
    /// longer.</summary>
    public static TPlace? Resume<TPlace>(string address) where TPlace : class
    {
        var place = Own._state is { } left && left.Address == address ? left.Place as TPlace : null;
        Clear();
        return place;
    }
}
