namespace CloudServer;

/// <summary>Writes to somebody's connection in parts that even a slow line takes soon.</summary>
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
