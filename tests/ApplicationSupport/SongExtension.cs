using Tirro.PlayAlong;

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

    /// <summary>Plays a moment of each measure to the end of the song, or to another measure. The song then counts as
    /// played. The moments are too short for a chord to count as missed.</summary>
    public static void SkimSong(this HeadlessHost host, float end = float.PositiveInfinity)
    {
        var page = host.Stage.Scenes.Find<TirrookeViewContent>()!;
        var transport = page.TransportControl!;
        for (var measure = MathF.Floor(transport.Position); transport.Transporting && measure < end; measure++)
        {
            page.SongTransport.BeginPositionChange();
            page.SongTransport.UpdatePositionChange(Math.Min(measure + 0.8f, transport.Duration));
            page.SongTransport.EndPositionChange();
            host.StepWithoutDrawing();
        }
    }
}
