using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Applies a distance field to pixels, and adds the glow and the shadow. On the processor that is ten times as
/// fast as the drawing library's shaders.</summary>
internal sealed class SdfEdgeRenderer(SdfImage image, Material material, SKImage field, float pixelsPerUnit)
{
    /// <summary>The distance, in units, from black to white in the field. The edge is in the middle.</summary>
    private readonly float _depthRange = image.Mesh.Vertices[0].Uv0.Z * 0.5f;
    private readonly (int Width, int Height) _fieldSize = (field.Width, field.Height);
    private readonly Edge _frameEdge = ReadEdge(material, "", pixelsPerUnit);
    private readonly Edge _glowEdge = ReadEdge(material, "Inner", pixelsPerUnit);
    private readonly Edge _shadowEdge = ReadEdge(material, "Shadow", pixelsPerUnit);
    private readonly Vector4 _glowColour = Premultiplied(material.GetColour("_InnerColor"));
    private readonly Vector4 _shadowColour = Premultiplied(material.GetColour("_ShadowColor")) * image.Colour.A;

    /// <summary>The colour, if there is no picture.</summary>
    private readonly uint? _plainColour = image.Image is null ? Pack(Premultiplied(image.Colour)) : null;

    public void Apply(SKSurface surface, SKMatrix toPixels)
    {
        var mesh = image.Mesh;
        using var target = surface.PeekPixels();
        using var source = field.PeekPixels();
        var samples = MemoryMarshal.Cast<byte, uint>(source.GetPixelSpan());
        // Each cell of the grid has two triangles. Their first and their last vertex are opposite corners of the cell.
        for (var i = 0; i < mesh.Triangles.Count; i += 6)
        {
            var first = mesh.Vertices[mesh.Triangles[i]];
            var last = mesh.Vertices[mesh.Triangles[i + 5]];
            var lower = toPixels.MapPoint(first.Position.X, first.Position.Y);
            var upper = toPixels.MapPoint(last.Position.X, last.Position.Y);
            var left = FirstPixel(lower.X);
            var right = Math.Min(FirstPixel(upper.X), target.Width);
            for (var y = FirstPixel(upper.Y); y < Math.Min(FirstPixel(lower.Y), target.Height); y++)
            {
                var heightFraction = (y + 0.5f - lower.Y) / (upper.Y - lower.Y);
                // X and y are the position in the field, z and w that for the shadow.
                var step = (last.Uv1 - first.Uv1) / (upper.X - lower.X) * new Vector4(1, 0, 1, 0);
                var rise = (last.Uv1 - first.Uv1) * new Vector4(0, heightFraction, 0, heightFraction);
                var uv = first.Uv1 + rise + step * (left + 0.5f - lower.X);
                var row = MemoryMarshal.Cast<byte, uint>(target.GetPixelSpan(0, y));
                if (left >= right)
                    continue;
                if (_plainColour is { } colour)
                    row[left..right].Fill(colour);
                ApplyToRow(row[left..right], samples, uv, step);
            }
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private void ApplyToRow(Span<uint> row, ReadOnlySpan<uint> samples, Vector4 uv, Vector4 step)
    {
        var solidDepth = Math.Max(_frameEdge.SolidDepth, _glowColour.W > 0 ? _glowEdge.SolidDepth : float.MinValue);
        foreach (ref var pixel in row)
        {
            var depth = DepthAt(samples, uv.X, uv.Y);
            // Deep inside the shape a pixel stays as it is, unless the shadow shines through it.
            if (depth >= solidDepth && (pixel >> 24 == 255 || _shadowColour.W <= 0))
            {
                uv += step;
                continue;
            }

            var inside = _frameEdge.GetCoverage(depth);
            var colour = Unpack(pixel);
            if (_glowColour.W > 0 && inside > 0)
            {
                var glow = 1 - _glowEdge.GetCoverage(depth);
                colour = colour * (1 - glow * _glowColour.W) + _glowColour * (glow * colour.W);
            }

            colour *= inside;
            if (_shadowColour.W > 0 && colour.W < 1)
                colour += _shadowColour * (_shadowEdge.GetCoverage(DepthAt(samples, uv.Z, uv.W)) * (1 - colour.W));
            pixel = Pack(colour);
            uv += step;
        }
    }

    /// <summary>Returns the depth inside the shape in units, interpolated between four pixels.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private float DepthAt(ReadOnlySpan<uint> samples, float u, float v)
    {
        var (width, height) = _fieldSize;
        var x = Math.Clamp(u * width - 0.5f, 0, width - 1);
        var y = Math.Clamp((1 - v) * height - 0.5f, 0, height - 1);
        var column = (int)x;
        var row = (int)y;
        var across = x - column;
        var down = y - row;
        var upperIndex = row * width + column;
        var lowerIndex = row + 1 < height ? upperIndex + width : upperIndex;
        var rightOffset = column + 1 < width ? 1 : 0;
        var upper = Shade(samples[upperIndex]) * (1 - across) + Shade(samples[upperIndex + rightOffset]) * across;
        var lower = Shade(samples[lowerIndex]) * (1 - across) + Shade(samples[lowerIndex + rightOffset]) * across;
        return ((upper * (1 - down) + lower * down) / 255 - 0.5f) * _depthRange;

        static float Shade(uint sample) => sample & 0xff;
    }

    private static int FirstPixel(float edge) => Math.Max(0, (int)MathF.Ceiling(edge - 0.5f));

    private static Vector4 Unpack(uint pixel) =>
        new Vector4(pixel & 0xff, pixel >> 8 & 0xff, pixel >> 16 & 0xff, pixel >> 24) / 255;

    private static uint Pack(Vector4 colour)
    {
        var parts = colour * 255 + new Vector4(0.5f);
        return (uint)parts.X | (uint)parts.Y << 8 | (uint)parts.Z << 16 | (uint)parts.W << 24;
    }

    /// <summary>Returns the premultiplied colour in the order of the pixels, with blue first.</summary>
    private static Vector4 Premultiplied(Colour colour) => new Vector4(colour.B, colour.G, colour.R, 1) * colour.A;

    /// <summary>Returns an edge of the material, which is never sharper than the pixels.</summary>
    private static Edge ReadEdge(Material material, string name, float pixelsPerUnit) => new(
        material.GetNumber($"_{name}Cutoff"), MathF.Min(material.GetNumber($"_{name}Falloff"), pixelsPerUnit / 2));

    /// <summary>A soft edge, as it is stored in a material.</summary>
    /// <param name="Cutoff">The offset, outwards if positive.</param>
    /// <param name="Falloff">The reciprocal of the width.</param>
    private readonly record struct Edge(float Cutoff, float Falloff)
    {
        /// <summary>The depth from which on everything is inside: the smallest with a coverage of 1.</summary>
        public float SolidDepth => (0.5f / Falloff - Cutoff) / 2;

        /// <summary>Returns the coverage, from 0 outside to 1 inside. Offset and width are shared by both sides of the
        /// shape.</summary>
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        public float GetCoverage(float depth)
        {
            var coverage = Math.Clamp(0.5f + (2 * depth + Cutoff) * Falloff, 0, 1);
            return coverage * coverage * (3 - 2 * coverage);
        }
    }
}
