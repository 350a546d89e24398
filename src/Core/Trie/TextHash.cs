using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Orvo.Core;

/// <summary>Computes text hashes that are the same in every run, so that maps keep their order.</summary>
internal static class TextHash
{
    // An odd number with mixed bits, so that a product depends on all bits of the text.
    private const ulong Prime = 0x9E3779B97F4A7C15;

    public static int Of(string text)
    {
        var hash = (ulong)text.Length * Prime;
        ref var start = ref Unsafe.As<char, byte>(ref MemoryMarshal.GetReference(text.AsSpan()));
        var remaining = text.Length * sizeof(char);
        for (; remaining >= sizeof(ulong); remaining -= sizeof(ulong), start = ref Unsafe.Add(ref start, sizeof(ulong)))
            hash = BitOperations.RotateLeft((hash ^ Unsafe.ReadUnaligned<ulong>(ref start)) * Prime, 29);
        for (; remaining > 0; remaining -= sizeof(char), start = ref Unsafe.Add(ref start, sizeof(char)))
            hash = BitOperations.RotateLeft((hash ^ Unsafe.ReadUnaligned<char>(ref start)) * Prime, 29);
        return (int)(hash ^ hash >> 32);
    }
}
