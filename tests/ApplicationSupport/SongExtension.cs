namespace Support;

internal static class SongExtension
{
    private const int MaxFrames = 60 * 40;

    /// <summary>Runs frames until the song has passed the position.</summary>
    public static void PlayUntil(this HeadlessHost host, ITransportControl song, float position)
    {
        for (var i = 0; song.Position <= position; i++)
        {
            if (i == MaxFrames)
                throw new TimeoutException($"The song is still at {song.Position}, not past {position}.");
            host.StepUntil(() => !song.IsLoading);
            host.StepWithoutDrawing();
        }
    }
}
