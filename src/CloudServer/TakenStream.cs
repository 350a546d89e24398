namespace CloudServer;

/// <summary>Writes in small parts, and reports the progress, so that connections that are too slow can be
/// closed.</summary>
internal sealed class TakenStream(Stream connection, ConnectionBuffer held) : PassingStream(connection)
{
    private const int Part = 32 << 10;

    public override async ValueTask WriteAsync(
        ReadOnlyMemory<byte> buffer, CancellationToken cancellationToken = default)
    {
        for (var at = 0; at < buffer.Length; at += Part)
        {
            var part = buffer.Slice(at, Math.Min(Part, buffer.Length - at));
            held.Wait(part.Length);
            await base.WriteAsync(part, cancellationToken);
            held.GoOn();
        }
    }
}
