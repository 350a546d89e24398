using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Shows the first chords of a list, and how many more there are.</summary>
internal static class ChordTagRenderer
{
    private const float Gap = 4;

    public static SceneObject Render(RectNode rect, IReadOnlyList<string> chords, int maxCount) =>
        new SceneObject("Chords") { rect, new HorizontalGroup { Spacing = Gap, Alignment = new(0, 0.5f) } }
            .With(chords.Take(maxCount).Select(Tags.Chord))
            .With(chords.Count > maxCount ? [Parts.Line($"+{chords.Count - maxCount}", "Caption 2", new())] : []);
}
