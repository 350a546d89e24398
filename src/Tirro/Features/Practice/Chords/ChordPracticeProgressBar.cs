using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Shows a short bar for each chord, in groups.</summary>
public sealed class ChordPracticeProgressBar
{
    private const float Gap = 3;
    private const float GapOfGroups = 8;

    private RoundedImage[][] _fills = [];

    internal ChordPracticeProgressBar(RectNode rect) => Object = new("Chords done")
    {
        rect, new HorizontalGroup { Spacing = GapOfGroups, ForceExpand = (true, true), ControlSize = (true, true) },
    };

    public SceneObject Object { get; }

    public void Setup(IReadOnlyList<IReadOnlyList<string>> blocks)
    {
        Reset();
        _fills =
        [
            .. blocks.Select(static block =>
                block.Select(static _ => new RoundedImage { Radius = CornerRadius.Capsule }).ToArray()),
        ];
        foreach (var group in _fills)
        {
            Object.Add(new SceneObject("Group")
            {
                new LayoutElement { Preferred = Vector2.Zero, Flexible = new(group.Length, 1) },
                new HorizontalGroup { Spacing = Gap, ForceExpand = (true, true), ControlSize = (true, true) },
            }.With(group.Select(static bar => new SceneObject("Chord")
            {
                new LayoutElement { Preferred = Vector2.Zero, Flexible = Vector2.One }, bar,
            })));
        }

        SetSteps(0, 0);
    }

    public void Reset()
    {
        Object.DestroyChildren();
        _fills = [];
    }

    /// <summary>Marks all groups before one as done, and some chords of that one.</summary>
    public void SetSteps(int block, int step)
    {
        for (var i = 0; i < _fills.Length; i++)
        {
            for (var j = 0; j < _fills[i].Length; j++)
            {
                _fills[i][j].Colour = Theme.Colour(
                    i < block ? "text-success" : i == block && j < step ? "accent1" : "empty");
            }
        }
    }
}
