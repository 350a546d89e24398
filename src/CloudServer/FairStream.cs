/*
 * Ties the reading side of an upgraded connection to the turns that FairScheduling gives out per
 * network address. A finished read queues there, and its caller goes on inside that turn until it
 * next has to wait. Connections of one address therefore go on one after another, while writes and
 * flushes go straight through.
 */
namespace CloudServer;

/// <summary>Passes all asynchronous reads and writes to another stream. After each read, its network address waits for
/// its turn. The web server doesn't use the synchronous ones, so they throw.</summary>
internal sealed class FairStream(Stream connection, string address) : Stream
{
    public override bool CanRead => connection.CanRead;
    public override bool CanSeek => false;
    public override bool CanWrite => connection.CanWrite;
    public override long Length => throw new NotSupportedException();

    public override long Position
    {
        get => throw new NotSupportedException();
        set => throw new NotSupportedException();
    }

    /// <summary>
    /// The count or exception from the inner read is kept until the turn comes. The token cancels
    /// only the inner read, so a cancelled read queues too.
    /// </summary>
    public override async ValueTask<int> ReadAsync(
        Memory<byte> buffer, CancellationToken cancellationToken = default)
    {
        try
        {
            return await connection.ReadAsync(buffer, cancellationToken);
        }
        finally
        {
            // Also after an error: thousands of connections may close at once.
            await FairScheduling.YieldAsync(address);
        }
    }

    /// <summary>
    /// Goes through the overload above, since the base class would fall back on the synchronous
    /// Read, which throws here.
    /// </summary>
    public override Task<int> ReadAsync(byte[] buffer, int offset, int count, CancellationToken cancellationToken) =>
        ReadAsync(buffer.AsMemory(offset, count), cancellationToken).AsTask();

    public override int Read(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override ValueTask WriteAsync(
        ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default) =>
        connection.WriteAsync(buffer, cancellationToken);

    public override Task WriteAsync(byte[] buffer, int offset, int count, CancellationToken cancellationToken) =>
        WriteAsync(buffer.AsMemory(offset, count), cancellationToken).AsTask();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    public override Task FlushAsync(CancellationToken cancellationToken) => connection.FlushAsync(cancellationToken);

    /// <summary>
    /// Nothing is buffered here, so there is nothing to write out.
    /// </summary>
    public override void Flush() { }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

    public override void SetLength(long value) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        // This stream owns the inner one and closes it.
        if (disposing)
            connection.Dispose();
        base.Dispose(disposing);
    }
}
