/*
 * Renders one drawing at several sizes and packs the pictures into icon.png, icon.ico and
 * icon.icns. Write calls Png for each size; Png scales the canvas and lets Draw paint in units of
 * a square of 256. Ico and Icns only put headers around the finished pictures, whose lengths they
 * need before they write.
 */
using System.Buffers.Binary;
using System.Text;
using ContentBuilder.Videos;
using SkiaSharp;

namespace ContentBuilder.Documents;

/// <summary>Draws the program's icon, a sound hole with strings, in the formats of all operating systems.</summary>
internal static class ProgramIcon
{
    private const int Side = 256, Middle = Side / 2, Tiles = 24;

    /// <summary>The sizes in an icon file for macOS, by their names there.</summary>
    private static readonly (string Name, int Side)[] Mac =
        [("ic11", 32), ("ic12", 64), ("ic07", 128), ("ic08", 256), ("ic09", 512), ("ic10", 1024)];

    private static readonly SKPath Ground = SKPath.ParseSvgPathData(
        "M62 8H194A54 54 0 0 1 248 62V194A54 54 0 0 1 194 248H62A54 54 0 0 1 8 194V62A54 54 0 0 1 62 8Z");

    public static void Write(string tokens, Func<string, string> pathOf)
    {
        File.WriteAllBytes(pathOf("icon.png"), Png(Side, tokens));
        File.WriteAllBytes(pathOf("icon.ico"), Ico([.. new[] { 16, 24, 32, 48, 64, 256 }.Select(Sized)]));
        File.WriteAllBytes(pathOf("icon.icns"), Icns([.. Mac.Select(kind => (kind.Name, Png(kind.Side, tokens)))]));

        (int, byte[]) Sized(int side) => (side, Png(side, tokens));
    }

    private static byte[] Png(int side, string tokens)
    {
        using SKBitmap bitmap = new(side, side);
        using SKCanvas canvas = new(bitmap);
        // All of Draw's measures are for a side of 256. For 16 the factor is 0.0625, which
        // whole-number division would make 0.
        canvas.Scale((float)side / Side);
        Draw(new(canvas, new(tokens)));
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return data.ToArray();
    }

    private static void Draw(Brush brush)
    {
        var colours = brush.Colours;
        brush.Shade(Ground, colours["wood/400"], colours["wood/500"]);
        // From here on, nothing is painted outside the rounded ground, so the strings, drawn from
        // 0 to 256, end at its edge.
        brush.Canvas.ClipPath(Ground, antialias: true);
        var ivory = colours["wood/50"];
        brush.Circle(Middle, Middle, 98, colours["wood/600"]);
        brush.Ring(Middle, Middle, 94, ivory, 3);
        brush.Ring(Middle, Middle, 75, ivory, 3);
        for (var tile = 0; tile < Tiles; tile++)
        {
            brush.Canvas.Save();
            // Each tile is drawn in the same place on a canvas turned by 15 degrees more than for
            // the last. Save and Restore keep the turns from adding up.
            brush.Canvas.RotateDegrees(360f * tile / Tiles, Middle, Middle);
            brush.Rect(Middle + 78, Middle - 5, 13, 10, colours[tile % 2 == 0 ? "coral/100" : "accent1"], 3);
            brush.Canvas.Restore();
        }

        brush.Circle(Middle, Middle, 68, colours["wood/900"]);
        // The strings lie at 86, 114, 142 and 170, evenly around the middle at 128, and come last
        // so that they cross the hole.
        for (var @string = 0; @string < 4; @string++)
            brush.Line(Middle - 42 + 28 * @string, 0, Middle - 42 + 28 * @string, Side, ivory, 5);
    }

    private static byte[] Ico((int Side, byte[] Png)[] pictures)
    {
        const int headLength = 6, entryLength = 16;
        using MemoryStream file = new();
        using BinaryWriter writer = new(file);
        writer.Write((ushort)0);
        writer.Write((ushort)1);
        writer.Write((ushort)pictures.Length);
        // The pictures follow the whole list of entries. With six of them, the first begins at 6 +
        // 16 * 6 = 102.
        var place = headLength + entryLength * pictures.Length;
        foreach (var (side, png) in pictures)
        {
            // 256 is written as 0.
            writer.Write((byte)side);
            writer.Write((byte)side);
            writer.Write((ushort)0);
            writer.Write((ushort)1);
            writer.Write((ushort)32);
            writer.Write(png.Length);
            writer.Write(place);
            place += png.Length;
        }

        foreach (var (_, png) in pictures)
            writer.Write(png);
        return file.ToArray();
    }

    private static byte[] Icns((string Name, byte[] Png)[] pictures)
    {
        const int headLength = 8;
        using MemoryStream file = new();
        Head("icns", pictures.Sum(static picture => picture.Png.Length + headLength));
        foreach (var (name, png) in pictures)
        {
            Head(name, png.Length);
            file.Write(png);
        }

        return file.ToArray();

        void Head(string name, int length)
        {
            Span<byte> bytes = stackalloc byte[headLength];
            Encoding.ASCII.GetBytes(name, bytes);
            // The length counts these 8 bytes too and has its highest byte first: a picture of
            // 1000 bytes is given as 1008.
            BinaryPrimitives.WriteInt32BigEndian(bytes[4..], length + headLength);
            file.Write(bytes);
        }
    }
}
