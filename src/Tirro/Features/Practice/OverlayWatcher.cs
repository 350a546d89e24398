namespace Tirro.Practice;

/// <summary>Tells when a popup or an explanation lies over its page, and when it is gone. Whoever reads one isn't
/// playing.</summary>
internal sealed class OverlayWatcher : Behaviour
{
    public bool IsCovered { get; private set; }

    public SceneEvent Covered { get; init; } = [];

    public SceneEvent Uncovered { get; init; } = [];

    protected override void UpdateStep()
    {
        var isCovered = PopupManager.Instance is { IsPopupOpen: true };
        if (isCovered == IsCovered)
            return;
        IsCovered = isCovered;
        (isCovered ? Covered : Uncovered).Raise();
    }
}
