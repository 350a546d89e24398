namespace Tirro.Shell;

/// <summary>Gathers what all screens that are shown ask for, and gives the window that shape. On a phone it
/// is upright if nobody asks.</summary>
public static class OrientationLockHub
{
    private static State Own => Stage.GetState<State>();

    public static void PushOrientation(OrientationOverride mode)
    {
        Own.OrientationCounters[mode] = Own.OrientationCounters.GetValueOrDefault(mode) + 1;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    /// <summary>Of what was pushed before.</summary>
    public static void PopOrientation(OrientationOverride mode)
    {
        Own.OrientationCounters[mode]--;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    public static void UpdateOrientation()
    {
        // None is left when the program ends.
        if (LayoutManager.Instance is not { ActiveAndEnabled: true } manager)
            return;
        var wanted = Choose(manager);
        if (Own.Applied == (manager, wanted))
            return;
        Own.Applied = (manager, wanted);
        if (wanted == OrientationOverride.AllowAutorotateLandscape)
            manager.AllowAutorotationToLandscape();
        else if (wanted == OrientationOverride.LockLandscape)
            manager.LimitAutorotationToLandscape();
        else
            manager.LimitAutorotationToPortrait();
        var asked = string.Join(", ", Requested.Select(static asked => $"{asked.Key}: {asked.Value}"));
        Log.Message($"[Orientation] {wanted} ({asked})");
    }

    private static IEnumerable<KeyValuePair<OrientationOverride, int>> Requested =>
        Own.OrientationCounters.Where(static asked => asked.Value > 0);

    /// <summary>A tablet lies on its long side, whatever its pages ask for. A window that the layout follows keeps its
    /// shape unless a page asks for another, and a large one even then.</summary>
    private static OrientationOverride Choose(LayoutManager manager)
    {
        var isFree = manager.WideLayoutFrom is not null;
        if (manager.IsTablet)
            return isFree ? OrientationOverride.AllowAutorotateLandscape : OrientationOverride.LockLandscape;
        var highest = Requested.Select(static asked => asked.Key).Append(OrientationOverride.None).Max();
        if (highest != OrientationOverride.None)
            return highest;
        return isFree ? OrientationOverride.AllowAutorotateLandscape : OrientationOverride.LockPortrait;
    }

    private sealed class State
    {
        public Dictionary<OrientationOverride, int> OrientationCounters { get; } = [];

        /// <summary>With the manager that was told, for the next one starts anew.</summary>
        public (LayoutManager? Manager, OrientationOverride Override) Applied { get; set; } =
            (null, OrientationOverride.Unspecified);
    }
}
