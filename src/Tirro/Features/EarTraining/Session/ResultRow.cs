using Tirro.UI;

namespace Tirro.EarTraining;

/// <summary>A row of the results: a fraction, or with <paramref name="TrendFormat"/> how much it has changed.</summary>
internal sealed record EarTrainingSessionResultRow(string Item, float Value, bool TrendFormat = true);

/// <summary>Builds the rows of a session's results.</summary>
internal sealed class ResultRow
{
    /// <summary>Smaller changes aren't shown as a number.</summary>
    private const float MinShownChange = 0.01f;

    /// <summary>Returns a percentage such as "78%", in the same format for all languages.</summary>
    public static string Percent(float value) => $"{MathF.Round(value * 100):0}%".Replace('-', '−');

    public static string Format(EarTrainingSessionResultRow row)
    {
        if (!row.TrendFormat)
            return Percent(row.Value);
        if (row.Value >= MinShownChange)
            return "+" + Percent(row.Value);
        if (row.Value <= -MinShownChange)
            return Percent(row.Value);
        return "+0%";
    }

    public static SceneObject Build(EarTrainingSessionResultRow row, Colour colour)
    {
        var (icon, background, text) = row.Value > 0 ? ("arrow-up", "surface-success", "text-success")
            : row.Value < 0 ? ("arrow-down", "surface-error", "text-error")
            : ("check", "surface-sunken", "text-secondary");
        return new(row.Item)
        {
            new LayoutElement { Preferred = new(-1, 72) },
            new RoundedImage { Radius = Cards.Radius, Shadow = Theme.Elevation("1") }, TopicTile.Build(colour),
            Parts.Line(row.Item, "Title 2", Anchored.Inside(72, 0, 116, 0)),
            new SceneObject("Change")
            {
                Anchored.Right(16, 94, 32),
                new RoundedImage { Radius = CornerRadius.Capsule, Colour = Theme.Colour(background) },
                Parts.Icon(icon, Anchored.Left(18, 16, 16), text),
                Parts.Text(
                    Format(row), "Title 2", Anchored.Inside(38, 0, 4, 0), text, vertical: VerticalAlignment.Middle),
            },
        };
    }
}
