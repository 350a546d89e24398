namespace Support;

internal static class SongExtension
{
    private const int MostFrames = 60 * 40;

    /// <summary>Steps until the song has passed a position. Other threads only get time while the song is
    /// loading.</summary>
    public static void PlayUntil(this HeadlessHost host, ITransportControl song, float position)
    {
        for (var i = 0; song.Position <= position; i++)
        {
            if (i == MostFrames)
                throw new TimeoutException($"The song is still at {song.Position}, not past {position}.");
            host.StepUntil(() => !song.IsLoading);
            host.StepWithoutDrawing();
        }
    }
}
