using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// One cut of a typeface, for measuring and for drawing.
internal sealed class FontFace
{
    private static readonly Dictionary<FontWeight, FontFace> Faces = [];
    private static readonly Dictionary<int, FontFace?> Fallbacks = [];

    private readonly Font _font;
    private readonly SKFont _metrics;

    private FontFace(SKTypeface typeface, Face face)
    {
        Typeface = typeface;
        UnitsPerEm = face.UnitsPerEm;
        _font = new Font(face);
        _font.SetScale(UnitsPerEm, UnitsPerEm);
        _font.SetFunctionsOpenType();
        _metrics = new SKFont(typeface, 1);
        Ascent = -_metrics.Metrics.Ascent;
        Descent = _metrics.Metrics.Descent;
        CapHeight = _metrics.Metrics.CapHeight;
    }

    public SKTypeface Typeface { get; }
    public int UnitsPerEm { get; }

    /// From the baseline up, for a size of 1.
    public float Ascent { get; }

    /// From the baseline down.
    public float Descent { get; }

    public float CapHeight { get; }

    public static FontFace Of(FontWeight weight)
    {
        if (!Faces.TryGetValue(weight, out var face))
            Faces[weight] = face = Load(FontFiles.Read(weight));
        return face;
    }

    /// A face of the system that has this character; none if there is no such face.
    public static FontFace? FallbackFor(int character)
    {
        if (Fallbacks.TryGetValue(character, out var known))
            return known;
        var typeface = SKFontManager.Default.MatchCharacter(character);
        using var stream = typeface?.OpenStream(out _);
        FontFace? face = null;
        if (stream is not null)
        {
            var bytes = new byte[stream.Length];
            if (stream.Read(bytes, bytes.Length) == bytes.Length)
                face = Load(bytes);
        }

        return Fallbacks[character] = face;
    }

    public bool Has(int character) => _metrics.GetGlyph(character) != 0;

    public void Shape(HarfBuzzSharp.Buffer buffer, ReadOnlySpan<Feature> features) =>
        _font.Shape(buffer, features.ToArray());

    private static FontFace Load(byte[] file)
    {
        using var data = SKData.CreateCopy(file);
        var typeface = SKTypeface.FromData(data) ?? throw new FormatException("Not a font file.");
        var blob = Blob.FromStream(new MemoryStream(file));
        return new FontFace(typeface, new Face(blob, 0));
    }
}
