using System.Text.Json.Nodes;
using SkiaSharp;

namespace ContentBuilder.Videos;

/// The colours of the application by their names, so that a chord has the same one everywhere.
internal sealed class Palette(string tokens)
{
    private readonly Dictionary<string, SKColor> _colours =
        JsonNode.Parse(tokens)?["colors"]?.AsObject().ToDictionary(
            static colour => colour.Key, static colour => Read($"{colour.Value}")) ?? [];

    public SKColor this[string name] => _colours[name];

    public SKColor Ink => this["text-primary"];

    public SKColor OfChord(string chord) => this[$"{char.ToLowerInvariant(chord[0])}-chord"];

    /// The transparency comes last.
    private static SKColor Read(string colour) => SKColor.Parse($"#{colour[7..9]}{colour[1..7]}");
}
