namespace Tirro.UI;

/// <summary>Combines the orientations that all visible screens request, and sets that of the window. Without a request,
/// phones use portrait.</summary>
public static class OrientationLockHub
{
    private static State Current => Stage.GetState<State>();

    /// <summary>Adds a request, which lasts until <see cref="PopOrientation"/>.</summary>
    public static void PushOrientation(OrientationOverride mode)
    {
        Current.OrientationCounters[mode] = Current.OrientationCounters.GetValueOrDefault(mode) + 1;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    /// <summary>Withdraws a request.</summary>
    public static void PopOrientation(OrientationOverride mode)
    {
        Current.OrientationCounters[mode]--;
        LayoutManager.Ready.Then(UpdateOrientation);
    }

    public static void UpdateOrientation()
    {
        // The manager is gone when the program ends.
        if (LayoutManager.Instance is not { ActiveAndEnabled: true } manager)
            return;
        var orientation = ChooseOrientation(manager);
        if (Current.Applied == (manager, orientation))
            return;
        Current.Applied = (manager, orientation);
        if (orientation == OrientationOverride.AllowAutorotateLandscape)
            manager.AllowAutorotationToLandscape();
        else if (orientation == OrientationOverride.LockLandscape)
            manager.LimitAutorotationToLandscape();
        else
            manager.LimitAutorotationToPortrait();
        var asked = string.Join(", ", ActiveRequests.Select(static asked => $"{asked.Key}: {asked.Value}"));
        Log.Message($"[Orientation] {orientation} ({asked})");
    }

    private static IEnumerable<KeyValuePair<OrientationOverride, int>> ActiveRequests =>
        Current.OrientationCounters.Where(static request => request.Value > 0);

    /// <summary>Chooses the orientation. Tablets always use landscape. A resizable window keeps its shape, unless it is
    /// small and a page requests another one.</summary>
    private static OrientationOverride ChooseOrientation(LayoutManager manager)
    {
        var isResizable = manager.MinTabletSize is not null;
        if (manager.IsTablet)
            return isResizable ? OrientationOverride.AllowAutorotateLandscape : OrientationOverride.LockLandscape;
        var highest = ActiveRequests.Select(static request => request.Key).Append(OrientationOverride.None).Max();
        if (highest != OrientationOverride.None)
            return highest;
        return isResizable ? OrientationOverride.AllowAutorotateLandscape : OrientationOverride.LockPortrait;
    }

    private sealed class State
    {
        public Dictionary<OrientationOverride, int> OrientationCounters { get; } = [];

        /// <summary>The last applied orientation, with its manager, since a new manager has to be told again.</summary>
        public (LayoutManager? Manager, OrientationOverride Override) Applied { get; set; } =
            (null, OrientationOverride.Unspecified);
    }
}
