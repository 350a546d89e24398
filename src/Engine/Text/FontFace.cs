using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// One cut of a typeface, for measuring and for drawing.
internal sealed class FontFace
{
    private static readonly Dictionary<FontWeight, FontFace> Faces = [];
    private static readonly Dictionary<int, FontFace?> Fallbacks = [];

    private readonly Font _font;
    private readonly Face _face;

    /// The font reads from the file's bytes as long as it lives, so they have to stay where they are.
    private readonly SKData _file;
    private readonly SKFont _metrics;

    private FontFace(SKData file)
    {
        _file = file;
        Typeface = SKTypeface.FromData(file) ?? throw new FormatException("Not a font file.");
        _face = new Face(new Blob(_file.Data, (int)_file.Size, MemoryMode.ReadOnly), 0);
        _font = new Font(_face);
        _font.SetScale(UnitsPerEm, UnitsPerEm);
        _font.SetFunctionsOpenType();
        _metrics = new SKFont(Typeface, 1);
        Ascent = -_metrics.Metrics.Ascent;
        Descent = _metrics.Metrics.Descent;
        CapHeight = _metrics.Metrics.CapHeight;
    }

    public SKTypeface Typeface { get; }
    public int UnitsPerEm => _face.UnitsPerEm;

    /// From the baseline up, for a size of 1.
    public float Ascent { get; }

    /// From the baseline down.
    public float Descent { get; }

    public float CapHeight { get; }

    public static FontFace Of(FontWeight weight)
    {
        if (!Faces.TryGetValue(weight, out var face))
            Faces[weight] = face = new FontFace(SKData.CreateCopy(FontFiles.Read(weight)));
        return face;
    }

    /// A face of the system that has this character; none if there is no such face.
    public static FontFace? FallbackFor(int character)
    {
        if (Fallbacks.TryGetValue(character, out var known))
            return known;
        var typeface = SKFontManager.Default.MatchCharacter(character);
        using var stream = typeface?.OpenStream(out _);
        var face = stream is null ? null : new FontFace(SKData.Create(stream));
        return Fallbacks[character] = face;
    }

    public bool Has(int character) => _metrics.GetGlyph(character) != 0;

    public void Shape(HarfBuzzSharp.Buffer buffer, ReadOnlySpan<Feature> features) =>
        _font.Shape(buffer, features.ToArray());
}
