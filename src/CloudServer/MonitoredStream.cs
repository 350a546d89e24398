namespace CloudServer;

/// <summary>Writes in small parts, and reports the progress, so that connections that are too slow can be
/// closed.</summary>
internal sealed class MonitoredStream(Stream connection, ConnectionBuffer held) : DelegatingStream(connection)
{
    private const int PartLength = 32 << 10;

    public override async ValueTask WriteAsync(
        ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
    {
        for (var at = 0; at < buffer.Length; at += PartLength)
        {
            var part = buffer.Slice(at, Math.Min(PartLength, buffer.Length - at));
            held.BeginWaiting(part.Length);
            await base.WriteAsync(part, cancellationToken);
            held.EndWaiting();
        }
    }
}
