/*
 * Slides a panel in and out while its background fades. ToggleTutorialInfo flips IsOpen and starts
 * Slide, which moves the panel between the place that WakeStep stored and a point to the right of
 * it. WakeStep also follows the screen's orientation to choose which content is active.
 */
namespace Tirro.Shell;

/// <summary>A panel with explanations that slides in from the right, and out again.</summary>
public sealed class AnimateTutorialInfo : LifecycleBehaviour
{
    private const float SlideDistance = 400;
    private const float OpenSeconds = 0.3f;
    private const float CloseSeconds = 0.2f;

    private Vector2 _startPosition;
    private Sequence? _openSequence;

    public bool IsOpen { get; private set; }

    public required Group Background { get; init; }

    public required SceneObject PortraitContent { get; init; }

    public required SceneObject LandscapeContent { get; init; }

    public void ToggleTutorialInfo()
    {
        // Stops a slide that is still running, so that two don't move the panel at once.
        _openSequence?.Kill();
        IsOpen = !IsOpen;
        if (IsOpen)
            Object.Active = true;
        Slide(IsOpen);
    }

    protected override void WakeStep()
    {
        base.WakeStep();
        // The panel's place in the layout is its open position, so it is read before a slide
        // changes it.
        _startPosition = Rect.Position;
        if (LayoutManager.Instance is { } layout)
        {
            SubscribeUntilDestroy(layout.Orientation, orientation =>
            {
                PortraitContent.Active = orientation == Orientations.Portrait;
                LandscapeContent.Active = !PortraitContent.Active;
            });
        }
    }

    protected override void DestroyStep()
    {
        _openSequence?.Kill();
        base.DestroyStep();
    }

    private void Slide(bool isOpening)
    {
        var openX = _startPosition.X;
        var closedX = _startPosition.X + SlideDistance;
        // With a stored X of 100, opening runs from 500 to 100 and closing from 100 to 500. A
        // slide starts at its end point, even if the one before was stopped halfway.
        var (from, to) = isOpening ? (closedX, openX) : (openX, closedX);
        Rect.Position = Rect.Position with { X = from };
        Background.Alpha = isOpening ? 0 : 1;
        var time = isOpening ? OpenSeconds : CloseSeconds;
        _openSequence = new(this);
        // The object is only deactivated after closing, or the slide out would not be seen.
        _openSequence
            .Append(Rect.TweenFloat(() => Rect.Position.X, x => Rect.Position = Rect.Position with { X = x }, to, time))
            .Join(Background.TweenAlpha(isOpening ? 1 : 0, time))
            .Completed(() => Object.Active = IsOpen);
    }
}
