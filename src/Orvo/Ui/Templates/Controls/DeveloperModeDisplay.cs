namespace Orvo.UI.Visual;

/// Warns for as long as it lives that the application talks to other servers than the public ones.
public sealed class DeveloperModeDisplay : Behaviour
{
    private static readonly HashSet<DeveloperModeDisplay> Instances = [];
    private static bool _staging;

    public required SceneObject StagingWarning { get; init; }

    public static bool Staging
    {
        set
        {
            if (_staging == value)
                return;
            _staging = value;
            foreach (var display in Instances)
                display.Refresh();
        }
    }

    protected override void StartStep()
    {
        Refresh();
        Instances.Add(this);
    }

    protected override void DestroyStep() => Instances.Remove(this);

    private void Refresh() => StagingWarning.Active = _staging;
}
