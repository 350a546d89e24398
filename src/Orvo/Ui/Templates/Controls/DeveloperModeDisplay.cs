namespace Orvo.UI.Visual;

/// <summary>Shows a warning that the app doesn't use the public servers.</summary>
public sealed class DeveloperModeDisplay : Behaviour
{
    private static State Current => Stage.GetState<State>();

    public required SceneObject StagingWarning { get; init; }

    /// <summary>Sets whether the app uses staging servers, on which changes are tried out.</summary>
    public static bool Staging
    {
        set
        {
            if (Current.Staging == value)
                return;
            Current.Staging = value;
            foreach (var display in Current.Instances)
                display.Refresh();
        }
    }

    protected override void StartStep()
    {
        Refresh();
        Current.Instances.Add(this);
    }

    protected override void DestroyStep() => Current.Instances.Remove(this);

    private void Refresh() => StagingWarning.Active = Current.Staging;

    private sealed class State
    {
        public HashSet<DeveloperModeDisplay> Instances { get; } = [];
        public bool Staging { get; set; }
    }
}
