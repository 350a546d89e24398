using System.Buffers;

namespace Orvo.Core;

/// <summary>A memory stream that stores its content in pooled chunks. A single array would have to be copied each time
/// it grows.</summary>
public class ChunkedStream : Stream
{
    private const int PartSize = 1 << 16;

    private readonly List<byte[]> _parts = [];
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
            var at = (int)(_length % PartSize);
            if (at == 0)
                _parts.Add(ArrayPool<byte>.Shared.Rent(PartSize));
            var taken = Math.Min(bytes.Length, PartSize - at);
            bytes[..taken].CopyTo(_parts[^1].AsSpan(at));
            bytes = bytes[taken..];
            _length += taken;
        }
    }

    public override int Read(Span<byte> bytes)
    {
        ObjectDisposedException.ThrowIf(_isClosed, this);
        var at = (int)(Position % PartSize);
        var taken = (int)Math.Min(Math.Min(bytes.Length, PartSize - at), Math.Max(0, _length - Position));
        if (taken > 0)
            _parts[(int)(Position / PartSize)].AsSpan(at, taken).CopyTo(bytes);
        Position += taken;
        return taken;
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
        foreach (var part in _parts)
            ArrayPool<byte>.Shared.Return(part);
        _parts.Clear();
        base.Dispose(disposing);
    }
}
