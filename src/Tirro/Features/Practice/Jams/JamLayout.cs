using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Lays out the tracks and the guide. The guide appears with the first track, and the tracks shrink for
/// it.</summary>
internal sealed class JamLayout : Component, ISizeChanged
{
    public const float MaxScale = 1.3f;

    private const float Top = 114;
    private const float Edge = PageFrame.Margin;
    private const float AboveDone = 96;
    private const float Gap = 12;
    private const float MoveTime = 0.3f;

    /// <summary>From this height on, the guide fits below the tracks on a wide screen.</summary>
    private const float LargeHeight = 600;

    private readonly Group _guideGroup = new() { Alpha = 0 };
    private float _guideShare;

    public JamLayout(SceneObject guide) =>
        Guide = new("Guide's place", active: false) { Anchored.At(0, 0, 0, 0), _guideGroup, guide };

    public SceneObject Guide { get; }

    public RectNode Tracks { get; } = Anchored.At(0, 0, 0, 0);

    /// <summary>The size of all tracks together.</summary>
    public Vector2 Shape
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
        this.TweenFloat(() => _guideShare, Move, isShown ? 1 : 0, MoveTime).Ease(Ease.OutCubic);
    }

    public void SizeChanged()
    {
        var width = Rect.Size.X;
        var height = Rect.Size.Y;
        var inner = width - 2 * Edge;
        if (width > height && height < LargeHeight)
        {
            var room = height - Top - AboveDone;
            SetRect(Tracks, Edge, Top, inner - width / 2 * _guideShare, room);
            SetRect(Guide.Rect, width / 2 + Edge, Top, width / 2 - 2 * Edge, room);
            return;
        }

        var guide = JamGuide.Height * (width > height ? MaxScale : 1);
        var free = height - AboveDone - (guide + Gap) * _guideShare - Top;
        var tracks = Math.Min(free, Shape.Y * Math.Min(inner / Shape.X, MaxScale));
        SetRect(Tracks, Edge, Top + (width > height ? (free - tracks) / 2 : 0), inner, tracks);
        SetRect(Guide.Rect, Edge, height - AboveDone - guide, inner, guide);
    }

    protected override void EnableStep() => SizeChanged();

    private static void SetRect(RectNode place, float x, float y, float width, float height)
    {
        place.Position = new(x, -y);
        place.SizeDelta = new(width, height);
    }

    private void Move(float shown)
    {
        _guideShare = shown;
        _guideGroup.Alpha = shown;
        Guide.Active = shown > 0;
        SizeChanged();
    }
}
