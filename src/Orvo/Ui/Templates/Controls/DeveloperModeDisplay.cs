namespace Orvo.UI.Visual;

/// <summary>Shows a warning that the app doesn't use the public servers.</summary>
public sealed class DeveloperModeDisplay : Behaviour
{
    private static State Own => Stage.GetState<State>();

    public required SceneObject StagingWarning { get; init; }

    public static bool Staging
    {
        set
        {
            if (Own.Staging == value)
                return;
            Own.Staging = value;
            foreach (var display in Own.Instances)
                display.Refresh();
        }
    }

    protected override void StartStep()
    {
        Refresh();
        Own.Instances.Add(this);
    }

    protected override void DestroyStep() => Own.Instances.Remove(this);

    private void Refresh() => StagingWarning.Active = Own.Staging;

    private sealed class State
    {
        public HashSet<DeveloperModeDisplay> Instances { get; } = [];
        public bool Staging { get; set; }
    }
}
