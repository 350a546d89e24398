using System.Text.Json.Nodes;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// <summary>The colours of the videos. They are those of the application, so that a chord has the same colour
/// everywhere.</summary>
internal sealed class Palette
{
    /// <summary>The names of the colours that videos use. If others change, no video has to be rendered
    /// again.</summary>
    private static readonly string[] Used =
    [
        "text-primary", "text-secondary", "accent1", "action-primary", "coral/100", "blue/400", "wood/50", "wood/300",
        "wood/400", "wood/500", "wood/600", "wood/700", "wood/900", .. "abcdefg".Select(static root => $"{root}-chord"),
    ];

    private readonly Dictionary<string, SKColor> _colours;

    public Palette(string tokens)
    {
        var colours = JsonNode.Parse(tokens)?["colors"];
        _colours = Used.ToDictionary(static name => name, name => Read($"{colours?[name]}"));
    }

    public SKColor this[string name] => _colours[name];

    public SKColor Ink => this["text-primary"];

    public SKColor OfChord(string chord) => this[$"{char.ToLowerInvariant(chord[0])}-chord"];

    public override string ToString() => string.Join(' ', Used.Select(name => _colours[name]));

    /// <summary>Reads a colour whose last two digits are its opacity.</summary>
    private static SKColor Read(string colour) => SKColor.Parse($"#{colour[7..9]}{colour[1..7]}");
}
