namespace Orvo.Core;

public static class TransportExtension
{
    /// <summary>How much of the song is over, in per cent.</summary>
    public static float GetProgress(this ITransport transport) =>
        transport.IsLoading || transport.Duration <= 0 ? 0 : transport.Position * 100 / transport.Duration;
}
