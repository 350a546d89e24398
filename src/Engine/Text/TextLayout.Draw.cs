/*
 * Draws the laid-out lines from a list of pieces that is kept between calls. Draw has MakePieces
 * rebuild the list when the box width differs from that of the last build, because alignment and
 * stretching are baked into the pieces. Colour and alpha are applied at drawing time, so changing
 * them needs no rebuild. Release empties the list, and the next Draw fills it again.
 */
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// Drawing: glyphs of one look in a line are one blob, made once.
public sealed partial class TextLayout
{
    private static readonly Dictionary<(FontFace, float, bool), SKFont> Fonts = [];
    private static readonly SKPaint Paint = new() { IsAntialias = true };

    private readonly List<Piece> _pieces = [];
    private float _piecesWidth = -1;

    /// <summary>
    /// Either a blob, whose glyphs already carry their places, or the path of a sign, which is
    /// drawn at X and Y and scaled by Size.
    /// </summary>
    private readonly record struct Piece(SKTextBlob? Blob, SKPath? Path, float X, float Y, float Size, Colour? Colour);

    /// Draws from the upper left corner of a box of this width.
    internal void Draw(SKCanvas canvas, Vector2 corner, float width, Colour colour, float alpha)
    {
        if (_piecesWidth != width)
            MakePieces(width);
        foreach (var piece in _pieces)
        {
            // A tagged colour keeps its hue but fades with the text: tag 0.5, text 0.8 and alpha
            // 0.5 give 0.2.
            var own = piece.Colour is { } tagged ? tagged.WithAlpha(tagged.A * colour.A) : colour;
            Paint.ColorF = new SKColorF(own.R, own.G, own.B, own.A * alpha);
            if (piece.Blob is not null)
            {
                canvas.DrawText(piece.Blob, corner.X + piece.X, corner.Y + piece.Y, Paint);
            }
            else if (piece.Path is not null)
            {
                canvas.Save();
                // Moving comes before scaling, so that the place itself isn't multiplied by the
                // size.
                canvas.Translate(corner.X + piece.X, corner.Y + piece.Y);
                canvas.Scale(piece.Size);
                canvas.DrawPath(piece.Path, Paint);
                canvas.Restore();
            }
        }
    }

    internal void Release()
    {
        // Only the blobs are made here; the paths come from MusicSigns and are left alone.
        foreach (var piece in _pieces)
            piece.Blob?.Dispose();
        _pieces.Clear();
        _piecesWidth = -1;
    }

    private static SKFont FontOf(FontFace face, float size, bool italic)
    {
        if (Fonts.TryGetValue((face, size, italic), out var font))
            return font;
        // Sizes that animate must not pile up.
        if (Fonts.Count > 200)
            Fonts.Clear();
        return Fonts[(face, size, italic)] = new SKFont(face.Typeface, size, 1, italic ? -0.2f : 0)
        {
            Subpixel = true, Edging = SKFontEdging.Antialias, Hinting = SKFontHinting.None, LinearMetrics = true,
        };
    }

    private void MakePieces(float width)
    {
        Release();
        // Set after Release, which resets it to -1.
        _piecesWidth = width;
        List<ushort> ids = [];
        List<SKPoint> places = [];
        foreach (var line in _lines)
        {
            var (shift, stretch) = (Shift(line, width), Stretch(line, width));
            var run = -1;
            for (var i = line.FirstGlyph; i < line.GlyphEnd; i++)
            {
                var glyph = _glyphs[i];
                // The collected letters belong to the previous run, so they are flushed before run
                // changes. At the start of a line nothing is collected, and -1 is never looked up.
                if (glyph.Run != run)
                    Flush(run);
                run = glyph.Run;
                var look = _runs[run].Style;
                // Y points down, so a rise is subtracted.
                SKPoint place = new(glyph.X + shift + glyph.OffsetX, line.Baseline - look.Rise - glyph.OffsetY);
                if (_runs[run].IsSign)
                    _pieces.Add(new(null, MusicSigns.Path(Plain[glyph.Char]), place.X, place.Y, look.Size, look.Colour));
                else if (glyph.Id != 0 || !char.IsControl(Plain[glyph.Char]))
                    Add(glyph.Id, place);
                // Added after the blank is placed, so only the glyphs behind it move.
                if (stretch > 0 && IsBlank(i))
                    shift += stretch;
            }

            if (line.Ellipsis is { } dots)
            {
                Add(dots.Id, new(dots.X + shift, line.Baseline - _runs[dots.Run].Style.Rise));
                run = dots.Run;
            }

            // The next line starts with run -1 again, so no letters may be left over.
            Flush(run);
        }

        void Add(ushort id, SKPoint place)
        {
            ids.Add(id);
            places.Add(place);
        }

        void Flush(int run)
        {
            if (ids.Count == 0)
                return;
            var (face, look, _) = _runs[run];
            using SKTextBlobBuilder builder = new();
            var place = builder.AllocatePositionedRun(FontOf(face, look.Size, look.Italic), ids.Count);
            place.SetGlyphs(CollectionsMarshal.AsSpan(ids));
            place.SetPositions(CollectionsMarshal.AsSpan(places));
            // The place is zero because the glyph positions already count from the layout's
            // corner.
            _pieces.Add(new(builder.Build(), null, 0, 0, 1, look.Colour));
            ids.Clear();
            places.Clear();
        }
    }

    private SKRect BoundsOf(in Glyph glyph)
    {
        var (face, look, isSign) = _runs[glyph.Run];
        if (isSign)
        {
            var sign = MusicSigns.Path(Plain[glyph.Char]).Bounds;
            return new(sign.Left * look.Size, sign.Top * look.Size, sign.Right * look.Size, sign.Bottom * look.Size);
        }

        FontOf(face, look.Size, look.Italic).GetGlyphWidths([glyph.Id], out var bounds);
        var seen = bounds[0];
        // The same offsets as in MakePieces, so that the bounds match what is drawn. The glyph's X
        // and the baseline are left to the caller.
        seen.Offset(glyph.OffsetX, -look.Rise - glyph.OffsetY);
        return seen;
    }
}
