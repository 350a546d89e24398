using Tirro.UI;

namespace Tirro.Practice;

/// <summary>Shows the progress of an exercise, with a short bar for each chord.</summary>
public sealed class ChordPracticeProgressBar
{
    private const float Gap = 3;
    private const float GroupGap = 8;

    private RoundedImage[][] _fills = [];

    internal ChordPracticeProgressBar(RectNode rect) => Object = new("Chords done")
    {
        rect, new HorizontalGroup { Spacing = GroupGap, ForceExpand = (true, true), ControlSize = (true, true) },
    };

    public SceneObject Object { get; }

    /// <summary>Builds an empty bar for each chord of some groups.</summary>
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

    /// <summary>Marks the groups before index <paramref name="block"/> as done, and the first <paramref name="step"/>
    /// chords of the group at that index.</summary>
    public void SetSteps(int block, int step)
    {
        for (var group = 0; group < _fills.Length; group++)
        {
            for (var chord = 0; chord < _fills[group].Length; chord++)
            {
                _fills[group][chord].Colour = Theme.Colour(
                    group < block ? "text-success" : group == block && chord < step ? "accent1" : "empty");
            }
        }
    }
}
