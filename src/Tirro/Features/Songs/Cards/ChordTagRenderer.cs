using Tirro.UI;

namespace Tirro.Browser;

/// <summary>Shows the first chords of a list, and how many more there are.</summary>
internal static class ChordTagRenderer
{
    private const float Gap = 4;

    public static SceneObject Render(RectNode place, IReadOnlyList<string> chords, int most) =>
        new SceneObject("Chords") { place, new HorizontalGroup { Spacing = Gap, Alignment = new(0, 0.5f) } }
            .With(chords.Take(most).Select(Tags.Chord))
            .With(chords.Count > most ? [Parts.Line($"+{chords.Count - most}", "Caption 2", new())] : []);
}
