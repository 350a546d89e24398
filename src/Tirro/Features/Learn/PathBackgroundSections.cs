namespace Tirro.Learn;

/// <summary>A part of a page with its own background colour. It begins at this distance from the top of the
/// list.</summary>
internal readonly record struct GradientSection(float BeginsAt, Colour Colour);

/// <summary>Finds the background colours of a page. They are in its JSON description, or depend on the types of its
/// cards.</summary>
internal static class PathBackgroundSections
{
    private const string DefaultColour = "white/default";

    /// <summary>How much space the parts above the first card and below the last one have, compared to a
    /// card.</summary>
    private const float EndWeight = 2;

    /// <summary>Returns the parts from top to bottom, or none if the page has no coloured background.</summary>
    /// <param name="page">The JSON description of the page, with its cards.</param>
    /// <param name="positionOf">Returns the position of an item's card in the list, by the item's id.</param>
    /// <param name="height">The height of the whole list.</param>
    public static IReadOnlyList<GradientSection> Of(JsonNode page, Func<string, float?> positionOf, float height)
    {
        if (!page["gradient_background"].AsBool)
            return [];
        if (page.Has("gradient_sections"))
        {
            return DivideByWeight(
                page["gradient_sections"].Items.Where(static part => part.Has("color_type"))
                    .Select(static part => (part["color_type"].AsText, WeightOf(part, "weight"))), height);
        }

        JsonNode[] cards = [.. page["content"].Items.Where(IsColoured)];
        if (cards.Any(static item => item.Has("gradient_weight")))
        {
            return DivideByWeight(
                [
                    ("start", EndWeight),
                    .. cards.Select(static item =>
                        (DetermineColorType(item) ?? DefaultColour, WeightOf(item, "gradient_weight"))),
                    ("end", EndWeight),
                ], height);
        }

        return page.Has("unit")
            ? [new(0, PathColours.BackgroundColour(page["unit"].AsText))]
            :
            [
                .. cards.SelectMany(item => DetermineColorType(item) is { } type
                    ? [new GradientSection(positionOf(item["id"].AsText) ?? 0, PathColours.BackgroundColour(type))]
                    : Array.Empty<GradientSection>())
                    .Aggregate(new List<GradientSection>(), AppendSection),
            ];
    }

    /// <summary>Divides the height among the parts by their weights.</summary>
    private static IReadOnlyList<GradientSection> DivideByWeight(
        IEnumerable<(string ColorType, float Weight)> parts, float height)
    {
        (string ColorType, float Weight)[] all = [.. parts];
        var (total, position) = (all.Sum(static part => part.Weight), 0f);
        return
        [
            .. all.Select(part =>
            {
                GradientSection section = new(height * position / total, PathColours.BackgroundColour(part.ColorType));
                position += part.Weight;
                return section;
            }),
        ];
    }

    private static float WeightOf(JsonNode part, string key) =>
        part.Has(key) ? Math.Max(0.01f, part[key].AsFloat) : 1;

    private static bool IsColoured(JsonNode item) => item["type"].AsText is var type
        && (type.StartsWith("learn_module", StringComparison.Ordinal)
            || type is "learn_diploma" or "learn_new" or "learn_unit_header");

    /// <summary>Returns the colour type of a card, or null if it has the colour of the card before.</summary>
    private static string? DetermineColorType(JsonNode item)
    {
        if (item.Has("color_type"))
            return item["color_type"].AsText;
        if (item.Has("unit"))
            return item["unit"].AsText.ToLowerInvariant();
        if (item.Has("module_number"))
            return $"learn_module_{Math.Min(3, item["module_number"].AsInt)}";
        return null;
    }

    /// <summary>Appends a section, unless it has the colour of the last one.</summary>
    private static List<GradientSection> AppendSection(List<GradientSection> sections, GradientSection next)
    {
        if (sections.Count == 0 || sections[^1].Colour != next.Colour)
            sections.Add(next);
        return sections;
    }
}
