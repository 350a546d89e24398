using Orvo.Music;

namespace Tirro.PlayAlong;

/// <summary>A beat of a bar: a dot that fills as the beat is reached.</summary>
internal sealed class TirroBeatBall
{
    private readonly RectNode _place;
    private readonly RectNode _opaque = RectNode.Fill();

    public TirroBeatBall(RowLook look)
    {
        _place = look.OnBeatLine(0, 0);
        Object = new("Beat", active: false)
        {
            _place, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("grey/400") },
            new SceneObject("Reached")
            {
                _opaque, new RoundedImage { Radius = Radii.Capsule, Colour = Looks.Colour("playhead") },
            },
        };
    }

    public SceneObject Object { get; }

    public void Show(float x, BeatEmphasisType emphasis)
    {
        Object.Active = true;
        _place.Position = _place.Position with { X = x };
        _place.SizeDelta = new(emphasis switch
        {
            BeatEmphasisType.Strong => 9,
            BeatEmphasisType.Accented => 7,
            _ => 5,
        });
    }

    /// <summary>From 0 to 1.</summary>
    public void Fill(float part) => _opaque.Scale = new(Math.Clamp(part, 0, 1));
}
