/*
 * Adds up the lengths of songs, measured once for each id and then remembered, and writes the sum
 * in minutes or hours.
 */
using Modules.Content.Music;

namespace Tirro.Browser;

/// How long songs take together, for one who plays them all.
internal sealed class PlayingTime
{
    private readonly Dictionary<string, float> _known = [];

    /// Nothing for no songs, and where one of them can't be measured.
    public async Task<string> Of(IMusicContentService content, IReadOnlyCollection<string> songs)
    {
        var seconds = 0f;
        foreach (var id in songs)
        {
            if (!_known.TryGetValue(id, out var length))
                try
                {
                    var structure = await content.GetSongStructure(content.SongForId(id));
                    // Counts from the song's start bar to the last clock entry: with 8 and 200 the
                    // length is 192.
                    length = _known[id] = structure.Clock[^1] - structure.Clock[structure.SongStartBarIndex];
                }
                catch (Exception error)
                {
                    Log.Warning($"The playing time is unknown, because of song {id}: {error.Message}");
                    // One failure leaves the whole sum blank. Lengths found so far stay known, and
                    // the failed song is tried again next time.
                    return "";
                }

            seconds += length;
        }

        return songs.Count > 0 ? Format(seconds) : "";
    }

    internal static string Format(float seconds)
    {
        // Rounded before hours are split off, so 3599 seconds become 60 minutes and read "1h
        // 0min".
        var minutes = (int)MathF.Round(seconds / 60);
        return minutes < 60 ? $"{minutes}min" : $"{minutes / 60}h {minutes % 60}min";
    }
}
