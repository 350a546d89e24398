using System.Buffers;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Blurs pixels fast enough for animations: it averages neighbours repeatedly, for strong blurs at half the
/// size, a quarter, and so on.</summary>
internal sealed class PixelBlur : IDisposable
{
    /// <summary>The variance that one round of averaging adds, in square pixels.</summary>
    private const float RoundVariance = 0.5f;

    /// <summary>The variance that scaling to half the size and back adds, in square pixels.</summary>
    private const float HalvingVariance = 1;

    /// <summary>Has the runtime optimise a method at its first call. An animated blur lasts half a second, too short
    /// for the runtime to find the hot loops by itself.</summary>
    private const MethodImplOptions Optimised = MethodImplOptions.AggressiveOptimization;

    private byte[] _pixels;
    private byte[] _spare;
    private int _width;
    private int _height;

    public PixelBlur(int width, int height)
    {
        _width = width;
        _height = height;
        _pixels = ArrayPool<byte>.Shared.Rent(width * height * 4);
        _spare = ArrayPool<byte>.Shared.Rent(width * height * 4);
    }

    /// <summary>The pixels in rows without padding.</summary>
    public Span<byte> Pixels => _pixels.AsSpan(0, _width * _height * 4);

    /// <summary>Blurs by this standard deviation, in pixels.</summary>
    public void Blur(float sigma) => AddVariance(sigma * sigma);

    public void Dispose()
    {
        ArrayPool<byte>.Shared.Return(_pixels);
        ArrayPool<byte>.Shared.Return(_spare);
    }

    /// <summary>Blurs by a variance instead of a radius, since the variances of successive blurs add up.</summary>
    private void AddVariance(float variance)
    {
        var inHalf = (variance - HalvingVariance) / 4;
        if (inHalf >= RoundVariance && Math.Min(_width, _height) >= 16)
        {
            var width = _width;
            var height = _height;
            Halve();
            AddVariance(inHalf);
            Double(width, height);
            Average();
            return;
        }

        for (var rounds = (int)MathF.Round(variance / RoundVariance); rounds > 0; rounds--)
            Average();
    }

    /// <summary>Averages each pixel with its neighbours, which count a quarter each, first vertically, then
    /// horizontally.</summary>
    private void Average()
    {
        var stride = _width * 4;
        for (var y = 0; y < _height; y++)
        {
            var row = _pixels.AsSpan(y * stride, stride);
            var above = y > 0 ? _pixels.AsSpan((y - 1) * stride, stride) : row;
            var below = y < _height - 1 ? _pixels.AsSpan((y + 1) * stride, stride) : row;
            Mix(above, row, below, _spare.AsSpan(y * stride, stride));
        }

        for (var y = 0; y < _height; y++)
        {
            var from = _spare.AsSpan(y * stride, stride);
            var to = _pixels.AsSpan(y * stride, stride);
            Mix(from[..^8], from[4..^4], from[8..], to[4..^4]);
            from[..4].CopyTo(to);
            from[^4..].CopyTo(to[^4..]);
        }
    }

    [MethodImpl(Optimised)]
    private static void Mix(
        ReadOnlySpan<byte> before, ReadOnlySpan<byte> middle, ReadOnlySpan<byte> after, Span<byte> to)
    {
        var i = 0;
        for (; i <= to.Length - Vector<byte>.Count; i += Vector<byte>.Count)
        {
            var sides = MeanUp(new Vector<byte>(before[i..]), new Vector<byte>(after[i..]));
            MeanDown(sides, new Vector<byte>(middle[i..])).CopyTo(to[i..]);
        }

        for (; i < to.Length; i++)
            to[i] = (byte)(((before[i] + after[i] + 1) / 2 + middle[i]) / 2);
    }

    /// <summary>Returns the mean, rounded up. Rounding alternates, or many rounds would brighten the picture.</summary>
    private static Vector<byte> MeanUp(Vector<byte> a, Vector<byte> b) => (a | b) - HalfOfDifference(a, b);

    private static Vector<byte> MeanDown(Vector<byte> a, Vector<byte> b) => (a & b) + HalfOfDifference(a, b);

    private static Vector<byte> HalfOfDifference(Vector<byte> a, Vector<byte> b) =>
        // Without the lowest bit of each byte, nothing is shifted into the byte beside it.
        Vector.AsVectorByte(Vector.ShiftRightLogical(Vector.AsVectorUInt64((a ^ b) & new Vector<byte>(0xFE)), 1));

    /// <summary>Scales to half the size by the mean of each four pixels.</summary>
    [MethodImpl(Optimised)]
    private void Halve()
    {
        var width = _width / 2;
        var height = _height / 2;
        var from = MemoryMarshal.Cast<byte, uint>(_pixels.AsSpan());
        var to = MemoryMarshal.Cast<byte, uint>(_spare.AsSpan());
        for (var y = 0; y < height; y++)
        {
            var upper = from.Slice(y * 2 * _width, width * 2);
            var lower = from.Slice((y * 2 + 1) * _width, width * 2);
            var target = to.Slice(y * width, width);
            for (var x = 0; x < target.Length; x++)
                // The mean of inverted values is rounded up. That balances the other mean, which is rounded down.
                target[x] = Mean(Mean(upper[x * 2], lower[x * 2 + 1]), ~Mean(~upper[x * 2 + 1], ~lower[x * 2]));
        }

        SwapBuffers(width, height);
    }

    private static uint Mean(uint a, uint b) => (a & b) + (((a ^ b) & 0xFEFEFEFE) >> 1);

    [MethodImpl(Optimised)]
    private void Double(int width, int height)
    {
        var from = MemoryMarshal.Cast<byte, uint>(_pixels.AsSpan());
        var to = MemoryMarshal.Cast<byte, uint>(_spare.AsSpan());
        for (var y = 0; y < height; y++)
        {
            var source = from.Slice(Math.Min(y / 2, _height - 1) * _width, _width);
            var target = to.Slice(y * width, width);
            if (y % 2 == 1)
            {
                to.Slice((y - 1) * width, width).CopyTo(target);
            }
            else
            {
                for (var x = 0; x < target.Length; x++)
                    target[x] = source[Math.Min(x / 2, source.Length - 1)];
            }
        }

        SwapBuffers(width, height);
    }

    private void SwapBuffers(int width, int height)
    {
        (_pixels, _spare) = (_spare, _pixels);
        _width = width;
        _height = height;
    }
}
