using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;
using Tirro.Shell;
using Tirro.Songs;

namespace Tirro.Home;

/// <summary>Chooses the songs of the day by what the learner likes, plays and can play. The choice stays the same all
/// day.</summary>
internal sealed class SelectionContext(IMusicContentService music, MusicContentIndex index)
{
    public const int SongCount = 3;

    /// <summary>The minimum number of songs by artists who aren't <see cref="HouseArtists"/>.</summary>
    private const int MinLicensed = 2;

    /// <summary>With fewer candidates than this, random songs are added.</summary>
    private const int FewCandidates = 50;

    /// <summary>With fewer candidates than this, songs that suit most learners are added, until there are
    /// <see cref="ManyCandidates"/>.</summary>
    private const int EnoughCandidates = 200;
    private const int ManyCandidates = 300;
    private const int MaxCandidates = 500;
    private const int MaxSongsPerGenre = 100;
    private const int MaxSongsPerChord = 50;
    private const int MaxSongsPerKeyword = 50;
    private const int MaxRandomSongs = 150;

    /// <summary>The number of the learner's chords for which songs are searched.</summary>
    private const int MaxSearchedChords = 5;

    /// <summary>Only genres that the learner has chosen weigh more than this.</summary>
    private const int MaxOtherGenreWeight = 10;

    /// <summary>The highest score of a song without stars, by an artist whom the learner hasn't played
    /// lately.</summary>
    private const int BaseScore = 5;

    /// <summary>How much the highest score grows with each star, and with each song by the artist that was
    /// played.</summary>
    private const int ScorePerStarOrPlay = 3;
    private const double GenreFactor = 1.2;
    private const double LicensedFactor = 2.5;

    /// <summary>Artists whose songs need no licence.</summary>
    private static readonly string[] HouseArtists = ["The Velmorans", "Traditional"];

    /// <summary>The genres with their weights, in the order in which they are searched.</summary>
    public required IReadOnlyList<(string Genre, int Weight)> GenrePreferences { get; init; }

    public IReadOnlyList<string> LearnedChords { get; init; } = [];

    /// <summary>Whether the learner can play most songs, so that new chords and strumming patterns don't matter.</summary>
    public bool IsExperienced { get; init; }

    /// <summary>The strumming patterns that the learner knows or learns soon, by the ids that lessons use.</summary>
    public IReadOnlyCollection<string> Strums { get; init; } = [];

    /// <summary>The songs that were shown last. The learner sees others first, even if there are few.</summary>
    public IReadOnlyCollection<string> LastShown { get; init; } = [];

    public IReadOnlyDictionary<string, int> ArtistPlayCount { get; init; } = new Dictionary<string, int>();

    public IReadOnlyList<SongSelfAssessmentEvent> AssessedSongs { get; init; } = [];

    /// <summary>The stars by song. If a song has several ratings, the first counts.</summary>
    private Dictionary<string, int> StarsBySong => field ??= AssessedSongs.DistinctBy(static rating => rating.songId)
        .ToDictionary(static rating => rating.songId, static rating => rating.starAmount);

    /// <summary>All songs except hidden ones.</summary>
    private IEnumerable<string> Catalogue =>
        music.SongCatalog?.Songs.Select(static song => song.Id).Except(HiddenSongs) ?? [];

    private static List<string> HiddenSongs => CoreModelLocator.CoreModel.Value.MySongs.HiddenSongs;

    /// <summary>The keywords of songs that suit most learners.</summary>
    private static IEnumerable<string> FallbackKeywords =>
        [.. SongGenre.All.Take(3).Select(static genre => genre.Title), "new", "beginner"];

    /// <summary>Returns the weights of all genres. The genres that the learner has chosen weigh much more.</summary>
    public static IReadOnlyList<(string Genre, int Weight)> GetGenrePreferences(string? chosenGenres) =>
        [.. SongGenre.All.Select(genre => (genre.Title, genre.WeightFor(chosenGenres)))];

    /// <summary>Selects the songs for a day: <see cref="SongCount"/>, and then the next best ones without new chords, if
    /// the page has space for more.</summary>
    public IReadOnlyList<string> SelectSongs(DateTime day, int count)
    {
        var random = DailyRandom.Create(day.Year * 10000 + day.Month * 100 + day.Day);
        var scored = ScoreAndSort(GetCandidates(random), random);
        var selected = SelectTodaysSongs(scored, random);
        return
        [
            .. selected,
            .. scored.Except(selected).Where(id => CountNewChords(music.SongForId(id)) == 0)
                .Take(count - selected.Count),
        ];
    }

    private IReadOnlyList<string> SelectTodaysSongs(IReadOnlyList<string> scored, Random random)
    {
        var selected = scored.Take(SongCount).ToList();
        EnsureThreeSongs(selected, random);
        EnsureLicensedSongs(selected, scored);
        return ArrangeSongs(selected, random);
    }

    private List<string> GetCandidates(Random random)
    {
        OrderedSet candidates = new();
        foreach (var (genre, _) in GenrePreferences.Where(static entry => entry.Weight > MaxOtherGenreWeight))
            candidates.Add(index.SongsByKeyword(genre).Take(MaxSongsPerGenre));
        foreach (var chord in LearnedChords.Take(MaxSearchedChords))
            candidates.Add(index.SongsByChord(chord).Take(MaxSongsPerChord));
        if (candidates.Ids.Count < EnoughCandidates)
        {
            foreach (var keyword in FallbackKeywords)
            {
                candidates.Add(index.SongsByKeyword(keyword).Take(MaxSongsPerKeyword));
                if (candidates.Ids.Count >= ManyCandidates)
                    break;
            }
        }

        if (candidates.Ids.Count < FewCandidates)
            candidates.Add(Catalogue.OrderBy(_ => random.Next()).Take(MaxRandomSongs));
        return [.. candidates.Ids.Where(music.IsOffered).Except(HiddenSongs).Take(MaxCandidates)];
    }

    /// <summary>Sorts songs by the number of new chords, and then by their score. Of those with equally many, the ones
    /// whose strumming comes much later on the path are the last, and before them those that were shown last.</summary>
    private string[] ScoreAndSort(IEnumerable<string> candidates, Random random) =>
    [
        .. candidates.Select(music.SongForId)
            .Select(song => (song.Id, New: CountNewChords(song), IsFar: HasFarStrum(song),
                Score: ScoreSong(song, random)))
            .OrderBy(static entry => entry.New).ThenBy(static entry => entry.IsFar)
            .ThenBy(entry => LastShown.Contains(entry.Id)).ThenByDescending(static entry => entry.Score)
            .Select(static entry => entry.Id),
    ];

    private static string[] ArrangeSongs(IEnumerable<string> selected, Random random) =>
        [.. selected.OrderBy(_ => random.Next())];

    private int CountNewChords(ISong song) =>
        IsExperienced ? 0 : music.MusicAttributesForSong(song).Chords.Except(LearnedChords).Count();

    /// <summary>Returns whether the path teaches the song's strumming much later. Songs use the ids of lessons with a
    /// prefix.</summary>
    private bool HasFarStrum(ISong song) =>
        !IsExperienced && !Strums.Any(strum => music.MusicAttributesForSong(song).Strum == "strum-" + strum);

    /// <summary>Scores a song. Chance plays a part, so that favourites don't appear every day.</summary>
    private double ScoreSong(ISong song, Random random)
    {
        var score = random.NextDouble() * (BaseScore + ScorePerStarOrPlay
            * (ArtistPlayCount.GetValueOrDefault(song.Artist) + StarsBySong.GetValueOrDefault(song.Id)));
        if (song.Categories.Exists(category => GenrePreferences.Any(entry => entry.Genre == category)))
            score *= GenreFactor;
        // Some of the day's songs have to be licensed, so these have priority.
        return IsLicensedSong(song.Id) ? LicensedFactor * score : score;
    }

    /// <summary>Whether the song needs a licence.</summary>
    private bool IsLicensedSong(string id) =>
        !HouseArtists.Contains(music.SongForId(id).Artist, StringComparer.OrdinalIgnoreCase);

    /// <summary>Adds random songs if there are fewer than three, as far as the catalogue has enough.</summary>
    private void EnsureThreeSongs(List<string> selected, Random random)
    {
        var remaining = Catalogue.Except(selected).ToList();
        while (selected.Count < SongCount && remaining.Count > 0)
        {
            var index = random.Next(remaining.Count);
            selected.Add(remaining[index]);
            remaining.RemoveAt(index);
        }
    }

    /// <summary>Replaces the last unlicensed songs until there are enough licensed ones.</summary>
    private void EnsureLicensedSongs(List<string> selected, IEnumerable<string> scored)
    {
        var missing = MinLicensed - selected.Count(IsLicensedSong);
        foreach (var candidate in scored.Except(selected).Where(IsLicensedSong).Take(Math.Max(0, missing)).ToArray())
        {
            if (selected.FindLastIndex(id => !IsLicensedSong(id)) is var index and >= 0)
                selected[index] = candidate;
        }
    }

    /// <summary>A list without duplicates, in the order of insertion.</summary>
    private sealed class OrderedSet
    {
        private readonly HashSet<string> _contained = [];

        public List<string> Ids { get; } = [];

        public void Add(IEnumerable<string> ids) => Ids.AddRange(ids.Where(_contained.Add));
    }
}
