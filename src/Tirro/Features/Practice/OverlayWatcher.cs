namespace Tirro.Practice;

/// <summary>Raises events when a popup covers the page and when it is closed, so that exercises can pause.</summary>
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
