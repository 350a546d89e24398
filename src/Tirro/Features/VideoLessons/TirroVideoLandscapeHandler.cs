namespace Tirro.VideoLessons;

/// <summary>Fills the screen with the video in landscape, and returns it to its place on the page in
/// portrait.</summary>
public sealed class TirroVideoLandscapeHandler : LifecycleBehaviour
{
    private (Vector2 Min, Vector2 Max, Vector2 Position, Vector2 Size) _uprightRect;
    private bool? _isLandscape;

    public required RectNode Video { get; init; }

    public required SceneObject PortraitParent { get; init; }

    public required SceneObject LandscapeParent { get; init; }

    public required TirroVideoControlFader Fader { get; init; }

    public IReadOnlyList<SceneObject> DisableOnLandscape { get; init; } = [];

    public IReadOnlyList<SceneObject> EnableOnLandscape { get; init; } = [];

    /// <summary>Components that are disabled in landscape, while their objects stay active.</summary>
    public IReadOnlyList<Component> DisableMonoOnLandscape { get; init; } = [];

    /// <summary>Components that are only enabled in landscape.</summary>
    public IReadOnlyList<Component> EnableMonoOnLandscape { get; init; } = [];

    /// <summary>The object whose size the video takes in landscape; null keeps its size.</summary>
    public SceneObject? ResizeTarget { get; init; }

    public SceneEvent OnPortrait { get; init; } = new();

    public SceneEvent OnLandscape { get; init; } = new();

    public void UpdateToPortrait()
    {
        if (_isLandscape == false)
            return;
        _isLandscape = false;
        Show(isLandscape: false);
        Video.Object.SetParent(PortraitParent);
        if (ResizeTarget is not null)
            (Video.AnchorMin, Video.AnchorMax, Video.Position, Video.SizeDelta) = _uprightRect;
        Fader.SetMode(isPortrait: true);
        OnPortrait.Raise();
    }

    public void UpdateToLandscape()
    {
        if (_isLandscape == true)
            return;
        _isLandscape = true;
        if (ResizeTarget is not null)
        {
            _uprightRect = (Video.AnchorMin, Video.AnchorMax, Video.Position, Video.SizeDelta);
            // The video takes the size of this parent, and keeps it when it is moved to the next one.
            Video.Object.SetParent(ResizeTarget);
            Video.AnchorMin = Vector2.Zero;
            Video.AnchorMax = Vector2.One;
            Video.SetOffsets(Vector2.Zero, Vector2.Zero);
        }

        Video.Object.SetParent(LandscapeParent, keepWorldTransform: ResizeTarget is not null);
        Show(isLandscape: true);
        Fader.SetMode(isPortrait: false);
        OnLandscape.Raise();
    }

    protected override void StartStep()
    {
        _uprightRect = (Video.AnchorMin, Video.AnchorMax, Video.Position, Video.SizeDelta);
        SubscribeUntilDestroy(LayoutManager.Instance?.Orientation, OnOrientationChanged);
    }

    private void OnOrientationChanged(Orientations orientation)
    {
        if (orientation == Orientations.Portrait)
            UpdateToPortrait();
        else
            UpdateToLandscape();
    }

    private void Show(bool isLandscape)
    {
        foreach (var item in DisableOnLandscape)
            item.Active = !isLandscape;
        foreach (var item in EnableOnLandscape)
            item.Active = isLandscape;
        foreach (var part in DisableMonoOnLandscape)
            part.Enabled = !isLandscape;
        foreach (var part in EnableMonoOnLandscape)
            part.Enabled = isLandscape;
    }
}
