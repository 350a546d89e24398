using HarfBuzzSharp;
using SkiaSharp;

namespace Engine;

/// <summary>One weight of a typeface, for measuring and drawing.</summary>
internal sealed class FontFace
{
    private static readonly Dictionary<FontWeight, FontFace> Faces = [];

    private readonly Font _font;
    private readonly Face _face;

    /// <summary>The file's bytes. They must stay alive, since the font reads from them.</summary>
    private readonly SKData _file;
    private readonly SKFont _metrics;

    public FontFace(SKTypeface typeface, SKData file, int index)
    {
        _file = file;
        Typeface = typeface;
        _face = new Face(new Blob(_file.Data, (int)_file.Size, MemoryMode.ReadOnly), index);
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

    /// <summary>The height above the baseline, for a font size of 1.</summary>
    public float Ascent { get; }

    /// <summary>The depth below the baseline, for a font size of 1.</summary>
    public float Descent { get; }

    public float CapHeight { get; }

    /// <summary>Returns this weight of the application's own typeface.</summary>
    public static FontFace Of(FontWeight weight)
    {
        if (Faces.TryGetValue(weight, out var face))
            return face;
        var file = FontFiles.Open(weight);
        var typeface = SKTypeface.FromData(file)
            ?? throw new InvalidOperationException($"The typeface's file for {weight} can't be read.");
        face = new(typeface, file, 0);
        Faces[weight] = face;
        return face;
    }

    public bool Has(int character) => _metrics.GetGlyph(character) != 0;

    public void Shape(HarfBuzzSharp.Buffer buffer, Feature[] features) => _font.Shape(buffer, features);
}
