using Tirro.Model;

namespace Tirro.VideoLessons;

/// <summary>Shows the subtitles of a video in a box. The learner's choice to show or hide them is saved.</summary>
public sealed class Subtitles : LifecycleBehaviour, ISizeListener
{
    private const float FadeSeconds = 0.2f;
    private const float MoveSeconds = 0.3f;

    private float[] _originalY = [];
    private bool _hasText;

    public required MediaPlayer Player { get; init; }

    public required TextLabel Text { get; init; }

    /// <summary>The box, which fits the width of the text.</summary>
    public required Group Background { get; init; }

    public required RectNode Panel { get; init; }

    /// <summary>The icon of the button that shows or hides the subtitles.</summary>
    public required Icon ButtonIcon { get; init; }

    /// <summary>Whether the page has subtitles.</summary>
    public Func<bool> IsAllowed { get; init; } = static () => true;

    /// <summary>Objects that move up while subtitles are shown.</summary>
    public IReadOnlyList<RectNode> ObjectsToMove { get; init; } = [];

    /// <summary>How far <see cref="ObjectsToMove"/> move up.</summary>
    public float ObjectsToMoveBy { get; init; }

    public IMutableObservable<bool> SubtitlesVisible => field ??= CoreModelLocator.CoreModel.CursorVideoSubtitles();

    public void OnSubtitles(bool isVisible) => SubtitlesVisible.Swap(_ => isVisible);

    /// <summary>Shows a text. An empty one fades out the last words.</summary>
    public void SetText(string text, bool isAnimated)
    {
        _hasText = text.Length > 0;
        if (_hasText || !isAnimated)
            Text.Text = text;
        UpdateLayout();
        ShowBox(isAnimated);
    }

    public void SizeChanged() => UpdateLayout();

    /// <summary>Fits the box to the text and the screen.</summary>
    public void UpdateLayout()
    {
        var availableWidth = Panel.Object.Parent?.Rect.Width ?? 0;
        var width = Math.Min(availableWidth, Text.PreferredWidth + 24);
        // The box has a margin of 24. One unit less allows for rounding.
        var lines = width > 24 ? MathF.Ceiling(Text.PreferredWidth / (width - 23)) : 1;
        Panel.SizeDelta = new(width, lines * Text.LineHeight + 12);
    }

    protected override void WakeStep()
    {
        _originalY = [.. ObjectsToMove.Select(static moved => moved.Position.Y)];
        SetText("", false);
        SubscribeUntilDestroy(SubtitlesVisible, UpdateSubtitleVisibility);
        SubscribeUntilDestroy(Player.EventRaised, OnMediaPlayerEvent);
    }

    protected override void EnableStep()
    {
        base.EnableStep();
        SetText(Player.Subtitle, false);
    }

    private void OnMediaPlayerEvent(MediaEvent kind)
    {
        if (kind is MediaEvent.SubtitleChanged or MediaEvent.Closing)
            SetText(kind == MediaEvent.Closing ? "" : Player.Subtitle, true);
    }

    private void UpdateSubtitleVisibility(bool isVisible)
    {
        ButtonIcon.Shape = Theme.Icon(isVisible ? "subtitles" : "subtitles-off");
        ShowBox(true);
        for (var i = 0; i < _originalY.Length; i++)
        {
            Stage.Running.Tweens.Kill(ObjectsToMove[i]);
            var y = _originalY[i] - (isVisible && IsAllowed() ? 0 : ObjectsToMoveBy);
            ObjectsToMove[i].TweenPosition(ObjectsToMove[i].Position with { Y = y }, MoveSeconds);
        }
    }

    private void ShowBox(bool isAnimated)
    {
        Background.Object.Active = IsAllowed();
        Stage.Running.Tweens.Kill(Background);
        var alpha = SubtitlesVisible.Value && _hasText ? 1 : 0;
        if (isAnimated && alpha == 0)
            Background.TweenAlpha(alpha, FadeSeconds);
        else
            Background.Alpha = alpha;
    }
}
