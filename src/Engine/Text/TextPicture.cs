using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>A text that is ready to be drawn. Glyphs of the same style in a line are one text blob, which is made
/// once.</summary>
internal sealed class TextPicture : IDisposable
{
    /// <summary>The paint for glyphs of the application's own typeface. Its mask filter changes nothing, but without
    /// one the drawing library makes dark letters thinner and light ones bolder.</summary>
    private static readonly SKPaint Paint = new()
    {
        IsAntialias = true, MaskFilter = SKMaskFilter.CreateTable([.. Enumerable.Range(0, 256).Select(i => (byte)i)]),
    };

    /// <summary>The paint for paths, and for glyphs of other typefaces, some of which have their own colours.</summary>
    private static readonly SKPaint PlainPaint = new() { IsAntialias = true };

    private readonly List<Piece> _pieces;

    public TextPicture(string plain, List<Glyph> glyphs, List<GlyphRun> runs, List<TextLine> lines) =>
        _pieces = MakeBlobs(plain, glyphs, runs, lines);

    private readonly record struct Piece(
        SKTextBlob? Blob, SKPath? Path, SKPoint Position, CharStyle Style, bool IsOwnFace);

    /// <summary>Draws the text, with the upper left corner of its box at this point.</summary>
    public void Draw(SKCanvas canvas, Vector2 corner, Colour colour, float alpha)
    {
        foreach (var piece in _pieces)
        {
            var pieceColour = piece.Style.Colour is { } tagged ? tagged.WithAlpha(tagged.A * colour.A) : colour;
            var paint = piece.IsOwnFace ? Paint : PlainPaint;
            paint.ColorF = new SKColorF(pieceColour.R, pieceColour.G, pieceColour.B, pieceColour.A * alpha);
            var x = corner.X + piece.Position.X;
            var y = corner.Y + piece.Position.Y;
            if (piece.Blob is not null)
            {
                canvas.DrawText(piece.Blob, x, y, paint);
            }
            else if (piece.Path is not null)
            {
                canvas.Save();
                canvas.Translate(x, y);
                canvas.Scale(piece.Style.Size);
                canvas.DrawPath(piece.Path, paint);
                canvas.Restore();
            }
        }
    }

    public void Dispose()
    {
        foreach (var piece in _pieces)
            piece.Blob?.Dispose();
    }

    private static List<Piece> MakeBlobs(
        string plain, List<Glyph> glyphs, List<GlyphRun> runs, List<TextLine> lines)
    {
        List<Piece> pieces = [];
        List<ushort> ids = [];
        List<SKPoint> positions = [];
        foreach (var line in lines)
        {
            var run = -1;
            for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
                Add(glyphs[i], line);
            if (line.Ellipsis is { } dots)
                Add(dots, line);
            Flush(run);

            void Add(in Glyph glyph, TextLine line)
            {
                if (glyph.RunIndex != run)
                    Flush(run);
                run = glyph.RunIndex;
                var style = runs[run].Style;
                SKPoint position = new(
                    glyph.X + line.Shift + glyph.OffsetX, line.Baseline - style.Rise - glyph.OffsetY);
                if (runs[run].IsAccidental)
                {
                    var accidental = AccidentalGlyphs.GetPath(plain[glyph.CharIndex], style.Weight);
                    pieces.Add(new(null, accidental, position, style, IsOwnFace: false));
                }
                else if (glyph.Id != 0 || !char.IsControl(plain[glyph.CharIndex]))
                {
                    ids.Add(glyph.Id);
                    positions.Add(position with { X = position.X + GlyphFonts.GetSlantShift(runs[run].Face, style) });
                }
            }
        }

        return pieces;

        void Flush(int run)
        {
            if (ids.Count == 0)
                return;
            var (face, style, _) = runs[run];
            using SKTextBlobBuilder builder = new();
            var blobRun = builder.AllocatePositionedRun(GlyphFonts.GetFont(face, style), ids.Count);
            blobRun.SetGlyphs(CollectionsMarshal.AsSpan(ids));
            blobRun.SetPositions(CollectionsMarshal.AsSpan(positions));
            pieces.Add(new(builder.Build(), null, default, style, face == FontFace.Of(style.Weight)));
            ids.Clear();
            positions.Clear();
        }
    }
}
