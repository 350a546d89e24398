using Modules.Content.Music;

namespace Tirro.Songs;

/// <summary>Finds out how long the songs of a playlist take together. It caches the duration of each song, since its
/// whole structure has to be read for it.</summary>
internal sealed class PlaylistDuration
{
    /// <summary>The maximum number of songs that are read at once.</summary>
    private const int MaxParallel = 8;

    private readonly Dictionary<string, float> _secondsBySong = [];

    /// <summary>Returns the duration of all songs, such as "1 h 5 min". It is empty if there are no songs, or if one
    /// can't be read.</summary>
    public async Task<string> FormatTotal(IMusicContentService content, IReadOnlyCollection<string> songs)
    {
        try
        {
            foreach (var batch in songs.Where(song => !_secondsBySong.ContainsKey(song)).ToArray().Chunk(MaxParallel))
                await Task.WhenAll(batch.Select(song => Measure(content, song)));
        }
        catch (Exception error)
        {
            Log.Warning($"The playing time is unknown: {error.Message}");
            return "";
        }

        return songs.Count > 0 ? FormatDuration(songs.Sum(song => _secondsBySong[song])) : "";
    }

    internal static string FormatDuration(float seconds)
    {
        var minutes = (int)MathF.Round(seconds / 60);
        return minutes < 60 ? $"{minutes} min" : $"{minutes / 60} h {minutes % 60} min";
    }

    private async Task Measure(IMusicContentService content, string song)
    {
        var structure = await content.GetSongStructure(content.SongForId(song));
        _secondsBySong[song] = structure.Clock[^1] - structure.Clock[structure.SongStartBarIndex];
    }
}
