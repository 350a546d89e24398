using System.Buffers.Binary;

namespace Engine;

/// <summary>A chunk of a WAV or AVI file, with the start and the length of its content.</summary>
internal readonly record struct RiffChunk(string Name, long Start, long Length)
{
    private const int HeaderLength = 8;

    /// <summary>The start of the next chunk. Chunks begin at even positions.</summary>
    public long Next => Start + Length + (Length & 1);

    /// <summary>Reads the header of the chunk at this offset, or returns null if there is no complete one. Some
    /// programs never fill in the length of the last chunk, so a chunk ends at <paramref name="end"/> at the
    /// latest.</summary>
    public static RiffChunk? ReadHeader(Stream stream, long offset, long end)
    {
        if (offset + HeaderLength > end)
            return null;
        Span<byte> header = stackalloc byte[HeaderLength];
        stream.Position = offset;
        stream.ReadExactly(header);
        var start = offset + HeaderLength;
        long length = BinaryPrimitives.ReadUInt32LittleEndian(header[4..]);
        return new(System.Text.Encoding.ASCII.GetString(header[..4]), start, Math.Min(length, end - start));
    }

    /// <summary>Reads the whole chunk. Only for headers, which are short.</summary>
    public byte[] Read(Stream stream)
    {
        if (Length > 1 << 16)
            throw new InvalidDataException($"The chunk \"{Name}\" is too long for a header: {Length} bytes.");
        var content = new byte[Length];
        stream.Position = Start;
        stream.ReadExactly(content);
        return content;
    }
}
