/*
 * Fills a model with the history of a learner who did the same amount every day, by arithmetic
 * alone, so that equal arguments give equal entries. AddTo builds the new model: Times numbers the
 * moments of all days, and Event and Play turn each number into an entry, choosing activity and
 * song by remainder. Events already in the model stay, while chord history, play history and
 * playlists are replaced.
 */
using Tirro.Model;

namespace Figures;

/// <summary>Generates the progress of a learner who has practised daily until today.</summary>
internal sealed class GeneratedProgress(int days, DateTime today)
{
    private const int EventsOfDay = 20, PlaysOfDay = 5, DaysForPlaylist = 7;

    private static readonly string[] Songs = [.. Enumerable.Range(101, 24).Select(static id => $"{id}")];

    private static readonly ProgressionSubtype[] Activities =
    [
        ProgressionSubtype.AppLaunch, ProgressionSubtype.Tune, ProgressionSubtype.SongPlay, ProgressionSubtype.Lesson,
        ProgressionSubtype.ChordPractice, ProgressionSubtype.StrumPractice, ProgressionSubtype.DayComplete,
    ];

    /// <summary>
    /// There is a playlist for each week begun: 2000 days give 2006 / 7 = 286, and 0 days give
    /// none. Playlist 30 holds 30 % 24 = 6 songs, while 0 and 24 are empty.
    /// </summary>
    public TirroModel AddTo(TirroModel model) => model with
    {
        ProgressionData = model.ProgressionData with
        {
            ProgressionEvents = Times(EventsOfDay).Select(Event).Concat(model.ProgressionData.ProgressionEvents)
                .ToTrie(),
        },
        ChordHistory = new() { HistoryDatapoints = [.. Times(PlaysOfDay).Select(Play)] },
        MySongs = model.MySongs with
        {
            PlayHistory = Songs.Take(days).ToTrie(static song => song, _ => today),
            Playlists = Enumerable.Range(0, (days + DaysForPlaylist - 1) / DaysForPlaylist)
                .ToTrie(static i => $"list{i}", i => new PlaylistData($"Evening {i}", today, null, Songs[..(i % 24)])),
        },
    };

    /// <summary>
    /// Oldest first, ending yesterday. With 2 days of 20, number 0 falls two days before today, and
    /// number 39 on yesterday, 19 minutes after the time of day in today.
    /// </summary>
    private IEnumerable<(int Number, DateTime Time)> Times(int ofDay) => Enumerable.Range(0, days * ofDay)
        .Select(i => (i, today.AddDays(i / ofDay - days).AddMinutes(i % ofDay)));

    private static KeyValuePair<string, ProgressionEvent> Event((int Number, DateTime Time) done)
    {
        // The number runs on across days. As 7 and 24 have no common divisor, a pair of activity
        // and song returns only after 168 events.
        var deed = Activities[done.Number % Activities.Length];
        return new($"{new DateTimeOffset(done.Time).ToUnixTimeMilliseconds()}", new()
        {
            id = $"{deed}/{Songs[done.Number % Songs.Length]}", progressionSubtype = deed, Timestamp = done.Time,
            streakItem = deed != ProgressionSubtype.AppLaunch,
        });
    }

    /// <summary>
    /// The lists run in parallel, one place for each chord: G7 has 1 repetition of 4, hence 0.25.
    /// </summary>
    private static ChordHistoryDatapoint Play((int Number, DateTime Time) played) => new()
    {
        songId = Songs[played.Number % Songs.Length], timeStamp = played.Time, labels = ["C", "F", "G7", "Am"],
        repetitions = [3, 4, 1, 2], totalChords = [4, 4, 4, 4], percentages = [0.75f, 1, 0.25f, 0.5f],
    };
}
