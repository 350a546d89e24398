/*
 * Adds an entity tag to another stream and forwards the operations to it, so position, length and
 * errors are those of the wrapped stream. Around a GZipStream, for example, CanSeek is false and
 * Length throws NotSupportedException.
 */
namespace Orvo.Remoting;

/// <summary>A stream together with the entity tag of its content.</summary>
public sealed class StreamWithEtag(Stream inner, string etag) : Stream, NetworkResource.IETag
{
    public string ETag => etag;

    public override bool CanRead => inner.CanRead;

    public override bool CanSeek => inner.CanSeek;

    public override bool CanWrite => inner.CanWrite;

    public override long Length => inner.Length;

    public override long Position
    {
        get => inner.Position;
        set => inner.Position = value;
    }

    public override void Flush() => inner.Flush();

    public override int Read(byte[] buffer, int offset, int count) => inner.Read(buffer, offset, count);

    public override int Read(Span<byte> buffer) => inner.Read(buffer);

    /// <summary>
    /// Without this override, the base class would serve asynchronous reads through the blocking
    /// Read, which holds a thread while input is slow.
    /// </summary>
    public override ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default) =>
        inner.ReadAsync(buffer, cancellationToken);

    public override long Seek(long offset, SeekOrigin origin) => inner.Seek(offset, origin);

    public override void SetLength(long value) => inner.SetLength(value);

    public override void Write(byte[] buffer, int offset, int count) => inner.Write(buffer, offset, count);

    protected override void Dispose(bool disposing)
    {
        // The wrapper owns the inner stream, so callers dispose only the wrapper.
        if (disposing)
            inner.Dispose();
        base.Dispose(disposing);
    }
}
