using System.Buffers;

namespace Orvo.Core;

/// <summary>A memory stream that stores its content in pooled chunks. A single array would have to be copied each time
/// it grows.</summary>
public class ChunkedStream : Stream
{
    private const int ChunkSize = 1 << 16;

    private readonly List<byte[]> _chunks = [];
    private long _length;
    private bool _isClosed;

    public override bool CanRead => true;

    public override bool CanSeek => true;

    public override bool CanWrite => true;

    public override long Length => _length;

    public override long Position { get; set; }

    /// <summary>Appends to the end, whatever the reading position.</summary>
    public override void Write(ReadOnlySpan<byte> bytes)
    {
        while (bytes.Length > 0)
        {
            var offset = (int)(_length % ChunkSize);
            if (offset == 0)
                _chunks.Add(ArrayPool<byte>.Shared.Rent(ChunkSize));
            var count = Math.Min(bytes.Length, ChunkSize - offset);
            bytes[..count].CopyTo(_chunks[^1].AsSpan(offset));
            bytes = bytes[count..];
            _length += count;
        }
    }

    /// <summary>Reads up to the end of the current chunk at most, so it can return less than was asked for.</summary>
    public override int Read(Span<byte> bytes)
    {
        ObjectDisposedException.ThrowIf(_isClosed, this);
        var offset = (int)(Position % ChunkSize);
        var count = (int)Math.Min(Math.Min(bytes.Length, ChunkSize - offset), Math.Max(0, _length - Position));
        if (count > 0)
            _chunks[(int)(Position / ChunkSize)].AsSpan(offset, count).CopyTo(bytes);
        Position += count;
        return count;
    }

    public override void Write(byte[] buffer, int offset, int count) => Write(buffer.AsSpan(offset, count));

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override ValueTask WriteAsync(ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
    {
        Write(buffer.Span);
        return ValueTask.CompletedTask;
    }

    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default) =>
        ValueTask.FromResult(Read(buffer.Span));

    public override long Seek(long offset, SeekOrigin origin) => Position = offset + origin switch
    {
        SeekOrigin.Current => Position,
        SeekOrigin.End => _length,
        _ => 0,
    };

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Flush() { }

    protected override void Dispose(bool disposing)
    {
        _length = 0;
        _isClosed = true;
        foreach (var chunk in _chunks)
            ArrayPool<byte>.Shared.Return(chunk);
        _chunks.Clear();
        base.Dispose(disposing);
    }
}
