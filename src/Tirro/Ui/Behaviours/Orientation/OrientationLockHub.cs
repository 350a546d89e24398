using Orvo.UI;

namespace Tirro.Shell;

/// Gathers what all screens that are shown ask for, and gives the window that shape. Upright if nobody asks.
public static class OrientationLockHub
{
    private static readonly Dictionary<OrientationOverride, int> OrientationCounters = [];

    /// With the manager that was told, for the next one starts anew.
    private static (LayoutManager? Manager, OrientationOverride Override) _current =
        (null, OrientationOverride.Unspecified);

    public static void PushOrientation(OrientationOverride mode)
    {
        OrientationCounters[mode] = OrientationCounters.GetValueOrDefault(mode) + 1;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    /// Of what was pushed before.
    public static void PopOrientation(OrientationOverride mode)
    {
        OrientationCounters[mode]--;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    public static void UpdateOrientation()
    {
        // None is left when the program ends.
        if (LayoutManager.Instance is not { ActiveAndEnabled: true } manager)
            return;
        var wanted = Choose(manager);
        if (_current == (manager, wanted))
            return;
        _current = (manager, wanted);
        if (wanted == OrientationOverride.AllowAutorotateLandscape)
            manager.AllowAutorotationToLandscape();
        else if (wanted == OrientationOverride.LockLandscape)
            manager.LimitAutorotationToLandscape();
        else
            manager.LimitAutorotationToPortrait();
        var asked = string.Join(", ", Asked.Select(static asked => $"{asked.Key}: {asked.Value}"));
        Log.Message($"[Orientation] {wanted} ({asked})");
    }

    private static IEnumerable<KeyValuePair<OrientationOverride, int>> Asked =>
        OrientationCounters.Where(static asked => asked.Value > 0);

    /// A tablet lies on its long side, whatever its pages ask for.
    private static OrientationOverride Choose(LayoutManager manager)
    {
        if (manager.IsTablet)
            return OrientationOverride.LockLandscape;
        var highest = Asked.Select(static asked => asked.Key).Append(OrientationOverride.None).Max();
        return highest == OrientationOverride.None ? OrientationOverride.LockPortrait : highest;
    }
}
