namespace CloudServer;

/// <summary>Writes in small parts, and reports the progress, so that connections that are too slow can be
/// closed.</summary>
internal sealed class MonitoredStream(Stream connection, BufferUsage connectionBuffer)
    : DelegatingStream(connection)
{
    private const int PartLength = 32 << 10;

    public override async ValueTask WriteAsync(
        ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
    {
        for (var offset = 0; offset < buffer.Length; offset += PartLength)
        {
            var part = buffer.Slice(offset, Math.Min(PartLength, buffer.Length - offset));
            connectionBuffer.BeginWaiting(part.Length);
            await base.WriteAsync(part, cancellationToken);
            connectionBuffer.EndWaiting();
        }
    }
}
