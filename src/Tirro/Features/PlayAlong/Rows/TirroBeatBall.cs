using Orvo.Music;
using Tirro.UI;

namespace Tirro.PlayAlong;

/// <summary>Shows a beat of a bar as a dot, or as the icon of a stroke or string, which is filled when the beat
/// comes.</summary>
internal sealed class TirroBeatBall
{
    /// <summary>The size of a string's icon, relative to that of a stroke. It has more details.</summary>
    public const float StringScale = 1.2f;

    private readonly float _signSize;
    private readonly RectNode _rect;
    private readonly RectNode _filledRect = RectNode.Fill();

    /// <summary>The beat twice: in grey, and above that in the colour of what was played.</summary>
    private readonly (RoundedImage Dot, Icon Sign)[] _layers;

    /// <param name="metrics">The sizes of its row.</param>
    /// <param name="rect">Where it stands; if null, on the line of beats above the row.</param>
    public TirroBeatBall(RowMetrics metrics, RectNode? rect = null)
    {
        _rect = rect ?? metrics.BuildRectOnBeatLine(0, 0);
        _signSize = metrics.SignSize;
        _layers = [CreateParts("text-tertiary", "grey/400"), CreateParts("playhead", "playhead")];
        Object = new SceneObject("Beat", active: false) { _rect }.With(
            BuildLayer("Ahead", RectNode.Fill(), _layers[0]), BuildLayer("Reached", _filledRect, _layers[1]));
    }

    public SceneObject Object { get; }

    /// <summary>Shows the beat at an x.</summary>
    /// <param name="x">Where it stands in its row.</param>
    /// <param name="emphasis">Sets the size of a dot.</param>
    /// <param name="sign">The icon of a stroke or string, or "" for a dot.</param>
    public void Show(float x, BeatEmphasisType emphasis, string sign)
    {
        Object.Active = true;
        _rect.Position = _rect.Position with { X = x };
        _rect.SizeDelta = new(emphasis switch
        {
            _ when SongStrumming.IsString(sign) => StringScale * _signSize,
            _ when sign.Length > 0 => _signSize,
            BeatEmphasisType.Strong => 9,
            BeatEmphasisType.Accented => 7,
            _ => 5,
        });
        foreach (var (dot, icon) in _layers)
        {
            dot.Enabled = sign.Length == 0;
            icon.Shape = sign.Length == 0 ? null : Theme.Icon(sign);
        }
    }

    /// <summary>Fills a part of the beat, from 0 to 1.</summary>
    public void Fill(float share) => _filledRect.Scale = new(Math.Clamp(share, 0, 1));

    private static (RoundedImage Dot, Icon Sign) CreateParts(string signColour, string dot) => (
        new() { Radius = CornerRadius.Capsule, Colour = Theme.Colour(dot) },
        new() { Colour = Theme.Colour(signColour) });

    private static SceneObject BuildLayer(
        string name, RectNode rect, (RoundedImage Dot, Icon Sign) parts) => new(name)
    {
        rect, parts.Dot, new SceneObject("Sign") { RectNode.Fill(), parts.Sign },
    };
}
