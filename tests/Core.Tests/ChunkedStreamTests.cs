/*
 * Writes random bytes to a ChunkedStream in pieces of very different sizes and reads them back,
 * from the beginning and after a seek. The last check is that a disposed stream refuses to read.
 */
namespace Core.Tests;

public sealed class ChunkedStreamTests
{
    [Fact]
    public void ReadsDataWrittenInChunks()
    {
        var bytes = new byte[300_000];
        new Random(7).NextBytes(bytes);
        ChunkedStream stream = new();
        // The pieces grow threefold, 1, 3, 9 and so on up to 177147, and the last takes the
        // remaining 34280.
        for (int at = 0, length = 1; at < bytes.Length; at += length, length = Math.Min(length * 3, bytes.Length - at))
            stream.Write(bytes, at, length);
        using MemoryStream copy = new();
        stream.CopyTo(copy);
        Assert.Equal(bytes, copy.ToArray());

        var part = new byte[100_000];
        // Five bytes remain after this part, so the next read is short and the one after it
        // returns 0.
        stream.Seek(-part.Length - 5, SeekOrigin.End);
        stream.ReadExactly(part);
        Assert.Equal(bytes[^(part.Length + 5)..^5], part);
        Assert.Equal(5, stream.Read(part));
        Assert.Equal(0, stream.Read(part));
        stream.Dispose();
        // The buffer has been returned to the pool.
        Assert.Throws<ObjectDisposedException>(() => stream.Read(part));
    }
}
