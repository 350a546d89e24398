namespace Orvo.Core;

/// <summary>Converts the position of a playing song.</summary>
public static class TransportExtension
{
    /// <summary>Returns the position in the song in percent.</summary>
    public static float GetProgress(this ITransport transport) =>
        transport.IsLoading || transport.Duration <= 0 ? 0 : transport.Position * 100 / transport.Duration;
}
