using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Lays out the jam page: the tracks, and the guide with the current chord. On an upright page the guide
/// appears when the first track is played, and the tracks shrink to make room for it.</summary>
internal sealed class JamLayout : Component, ISizeListener
{
    public const float MaxScale = 1.3f;

    private const float Top = 114;
    private const float Margin = PageFrame.Margin;

    /// <summary>The height to leave free for the button that ends the jam.</summary>
    private const float DoneButtonSpace = 96;
    private const float Gap = 12;
    private const float MoveSeconds = 0.3f;

    /// <summary>From this height on, the guide fits below the tracks on a wide screen.</summary>
    private const float LargeHeight = 600;

    private readonly Group _guideGroup = new() { Alpha = 0 };

    /// <summary>How far the guide has appeared on an upright page, from 0 to 1.</summary>
    private float _guideShare;

    public JamLayout(SceneObject guide) =>
        Guide = new("Guide's place", active: false) { Anchored.TopLeft(0, 0, 0, 0), _guideGroup, guide };

    public SceneObject Guide { get; }

    public RectNode Tracks { get; } = Anchored.TopLeft(0, 0, 0, 0);

    /// <summary>The size of all tracks together, before they are scaled.</summary>
    public Vector2 TracksSize
    {
        get;
        set
        {
            field = value;
            SizeChanged();
        }
    } = Vector2.One;

    public void ShowGuide(bool isShown)
    {
        Guide.Active |= isShown;
        Stage.Running.Tweens.Kill(this);
        this.TweenFloat(() => _guideShare, SetGuideShare, isShown ? 1 : 0, MoveSeconds).Ease(Ease.OutCubic);
    }

    public void SizeChanged()
    {
        var width = Rect.Size.X;
        var height = Rect.Size.Y;
        var innerWidth = width - 2 * Margin;
        // On a wide page the guide is there from the start, so that no track moves away from the pointer.
        var guideShare = width > height ? 1 : _guideShare;
        _guideGroup.Alpha = guideShare;
        Guide.Active = guideShare > 0;
        if (width > height && height < LargeHeight)
        {
            var availableHeight = height - Top - DoneButtonSpace;
            SetRect(Tracks, Margin, Top, innerWidth - width / 2, availableHeight);
            SetRect(Guide.Rect, width / 2 + Margin, Top, width / 2 - 2 * Margin, availableHeight);
            return;
        }

        var guideHeight = JamGuide.Height * (width > height ? MaxScale : 1);
        var freeHeight = height - DoneButtonSpace - (guideHeight + Gap) * guideShare - Top;
        var tracksHeight = Math.Min(freeHeight, TracksSize.Y * Math.Min(innerWidth / TracksSize.X, MaxScale));
        SetRect(Tracks, Margin, Top + (width > height ? (freeHeight - tracksHeight) / 2 : 0), innerWidth, tracksHeight);
        SetRect(Guide.Rect, Margin, height - DoneButtonSpace - guideHeight, innerWidth, guideHeight);
    }

    protected override void EnableStep() => SizeChanged();

    private static void SetRect(RectNode rect, float x, float y, float width, float height)
    {
        rect.Position = new(x, -y);
        rect.SizeDelta = new(width, height);
    }

    private void SetGuideShare(float share)
    {
        _guideShare = share;
        SizeChanged();
    }
}
