using static Gallery.Parts;

namespace Figures;

/// <summary>Measures the words of a bar in three sizes, as the song player does to find the one that fits.</summary>
internal static class LyricMeasurement
{
    private static readonly string[] Words =
        "Row row row your boat gent- ly down the stream, merri- ly merri- ly".Split(' ');

    public static SceneObject Build()
    {
        SceneObject row = new("Row") { new Canvas(), new RoundedImage() };
        for (var i = 0; i < 15; i++)
        {
            row.Add(new SceneObject("Word")
            {
                At(20, 20 + i * 20, 0, 0),
                new TextLabel { Style = Theme.Text("Lyric portrait"), Colour = Colour.Black },
                new SizeToContent { Horizontal = Fit.Preferred, Vertical = Fit.Preferred },
            });
        }

        return row;
    }

    /// <summary>Changes all words, as at the beginning of a bar.</summary>
    public static void Measure(Stage stage)
    {
        var words = stage.Scenes.Active.Roots[0].Children;
        foreach (var size in (float[])[12, 11, 10])
        {
            for (var i = 0; i < words.Count; i++)
            {
                var label = words[i].Get<TextLabel>()!;
                label.Text = Words[(stage.Clock.FrameCount + i) % Words.Length];
                label.Size = size;
                stage.Layout.ForceUpdate(words[i]);
            }
        }
    }
}
