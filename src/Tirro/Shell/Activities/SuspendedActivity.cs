namespace Tirro.Shell;

/// <summary>Keeps the position in a song or an exercise that the learner has left for a moment, such as for the
/// tuner.</summary>
internal sealed class SuspendedActivity
{
    private (string Address, object Place)? _state;

    private static SuspendedActivity Current => Stage.GetState<SuspendedActivity>();

    public static void Suspend(string address, object position) => Current._state = (address, position);

    public static void Clear() => Current._state = null;

    /// <summary>Returns the kept position if it belongs to this address, else null. It is dropped in either
    /// case.</summary>
    public static TPlace? Resume<TPlace>(string address) where TPlace : class
    {
        var position = Current._state is { } suspended && suspended.Address == address ? suspended.Place as TPlace
            : null;
        Clear();
        return position;
    }
}
