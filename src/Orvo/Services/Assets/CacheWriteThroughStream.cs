/*
 * Passes reads through to a source stream and appends the same bytes to a second stream, so that a
 * copy grows while the caller reads. All read overloads end in one of two methods that hand their
 * bytes to CopyToFile. They share one error field: once it is set, copying stops for good.
 * Disposing closes the copy and then reports that field once. A null report doesn't prove that the
 * source was read to its end, so the receiver has to compare lengths.
 */
namespace Orvo.Remoting.Storage;

/// <summary>Reads another stream, and also writes what was read to a file. If writing fails, reading goes on. The error
/// is passed to the callback when the stream is disposed, or null if all went well.</summary>
internal sealed class CacheWriteThroughStream(
    Stream readFrom, Stream writeThrough, Action<Exception?> onDisposed) : Stream
{
    /// <summary>
    /// Null as long as the copy holds all that was read.
    /// </summary>
    private Exception? _error;
    private bool _isDisposed;

    /// <summary>Deletes the unfinished file if the stream was never disposed.</summary>
    ~CacheWriteThroughStream() => Dispose(false);

    public override bool CanRead => readFrom.CanRead;

    /// <summary>
    /// Seeking would leave gaps or repeats in the copy, which is written strictly in reading order.
    /// </summary>
    public override bool CanSeek => false;

    public override bool CanWrite => false;

    public override long Length => readFrom.Length;

    public override long Position
    {
        get => readFrom.Position;
        set => throw new NotSupportedException();
    }

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        try
        {
            var count = readFrom.Read(buffer);
            CopyToFile(buffer[..count]);
            return count;
        }
        catch (Exception error)
        {
            // The caller sees this error too, but the callback must also learn that the copy is
            // incomplete.
            _error = error;
            throw;
        }
    }

    public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken cancellationToken = default)
    {
        try
        {
            var count = await readFrom.ReadAsync(buffer, cancellationToken).ConfigureAwait(false);
            CopyToFile(buffer.Span[..count]);
            return count;
        }
        catch (Exception error)
        {
            // A cancelled read ends here as well, and so gives up the copy.
            _error = error;
            throw;
        }
    }

    public override Task<int> ReadAsync(byte[] buffer, int offset, int count, CancellationToken cancellationToken) =>
        ReadAsync(buffer.AsMemory(offset, count), cancellationToken).AsTask();

    public override void Flush() { }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        // A second call must not report again, since the callback moves or deletes the file.
        if (!_isDisposed)
        {
            _isDisposed = true;
            if (disposing)
                readFrom.Dispose();
            // Closing comes before the callback: it writes out buffered bytes, and the receiver
            // then measures and moves the file.
            RunAndKeepError(writeThrough.Dispose);
            onDisposed(_error);
        }

        base.Dispose(disposing);
    }

    private void CopyToFile(ReadOnlySpan<byte> read)
    {
        // After a failed write, later blocks would land where the lost one belongs.
        if (_error is not null)
            return;
        try
        {
            writeThrough.Write(read);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            _error = error;
        }
    }

    private void RunAndKeepError(Action work)
    {
        try
        {
            work();
        }
        catch (IOException error)
        {
            // An earlier error is kept, as it is the cause; closing can also be the first step to
            // fail, for example on a full disk.
            _error ??= error;
        }
    }
}
