using System.Text;
using Tirro.PlayAlong;
using Tirro.UI;

namespace Spare;

/// <summary>The lyrics of a bar on one line, spaced roughly as they are sung, and highlighted as the bar
/// progresses.</summary>
internal sealed class KaraokeScrollingPlaybackLyrics
{
    private const int MinCharacters = 20;
    private const int MaxCharacters = 100;

    private readonly TextLabel _normalText = BuildLabel("text-secondary");
    private readonly TextLabel _progressText = BuildLabel("text-link");
    private readonly RectNode _mask = new()
    {
        AnchorMin = Vector2.Zero, AnchorMax = new(0, 1), Pivot = new(0, 0.5f),
    };

    public KaraokeScrollingPlaybackLyrics(RectNode rect) => Object = new("Lyrics")
    {
        rect, new SceneObject("Words") { _normalText },
        new SceneObject("Sung")
        {
            _mask, new Mask(), new SceneObject("Words") { Anchored.Left(0, 0, 24), _progressText },
        },
    };

    public SceneObject Object { get; }

    public IReadOnlyList<IKaraokeContentLyric> Content { set => Text = ComposeLyricsString(value); }

    public string Text
    {
        get => _normalText.Text;
        set => _normalText.Text = _progressText.Text = value;
    }

    /// <summary>The position in the bar, from 0 to 1.</summary>
    public float Phase { set => _mask.SizeDelta = new(Object.Rect.Width * value, 0); }

    /// <summary>Joins the lyrics with spaces, so that each piece is roughly at its position in the bar.</summary>
    public static string ComposeLyricsString(IReadOnlyList<IKaraokeContentLyric> lyrics)
    {
        if (lyrics.Count == 0)
            return "";
        List<(string Text, float Position)> pieces = [.. lyrics.Select(static piece => (piece.Text, piece.Position))];
        if (pieces[0].Position > 0)
            pieces.Insert(0, ("", 0));
        float totalLength = pieces.Sum(static piece => piece.Text.Length);
        var lengthBeforeLast = totalLength - pieces[^1].Text.Length;
        // The characters per bar: the last position times the total length, or NaN if there is no text before it.
        var estimate = pieces[^1].Position / (lengthBeforeLast / totalLength) * lengthBeforeLast;
        var characters = Math.Max(MinCharacters, float.IsFinite(estimate) ? Round(estimate) : 0);
        var remaining = Math.Min(characters, MaxCharacters);
        StringBuilder line = new();
        for (var i = 0; i < pieces.Count - 1; i++)
        {
            var width = Math.Min(remaining, Round((pieces[i + 1].Position - pieces[i].Position) * characters));
            // A space is about half as wide as a letter.
            var spaces = Math.Max(0, Round((width - pieces[i].Text.Length) * 2));
            line.Append(pieces[i].Text).Append(' ', spaces).Append(' ');
            remaining -= width;
        }

        return line.Append(pieces[^1].Text)
            .Append(' ', Math.Max(0, Round((1 - pieces[^1].Position) * 6 * remaining))).ToString();
    }

    private static int Round(float value) => (int)MathF.Round(value);

    private static TextLabel BuildLabel(string colour)
    {
        var label = Parts.Label("", "Caption 1", colour, vertical: VerticalAlignment.Middle);
        label.Wrap = false;
        label.WithTags = false;
        return label;
    }
}
