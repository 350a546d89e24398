using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;

namespace Tirro.Browser;

/// Finds the songs that one request asks for, the best first. Runs beside the main thread, on what never changes.
internal sealed class SongSearch(
    IMusicContentService content, MusicContentIndex index, SearchParameters parameters,
    IReadOnlyCollection<string> hiddenSongs)
{
    /// A word that is not typed to its end is found all the same.
    private const float LengthForWeight = 1.1f;

    /// A new song stands just before the most popular one.
    private const float BonusOfNewSongs = 1.01f;

    private const string NewSongs = "new";

    private readonly HashSet<string> _hidden = [.. hiddenSongs];
    private readonly HashSet<string> _keywords = [];
    private readonly HashSet<string> _chordRoots = [.. parameters.Chords.Select(MusicContentIndex.RootChord)];
    private List<Index<string>.Result> _matches = [];
    private List<string> _found = [];

    public required IReadOnlyDictionary<string, float> Popularity { get; init; }

    public required Func<string, bool> HasBeenOpened { get; init; }

    /// How much the most popular song gains.
    public float BiasStrength { get; init; } = 1;

    public float ExtendedChordBiasStrength { get; init; } = 0.5f;

    /// Stands for no tag.
    public string AllSongsTag { get; init; } = "All Songs";

    /// The tags asked for, and those of the category.
    public IReadOnlySet<string> Keywords => _keywords;

    private bool ShowsHidden => parameters.ShowHidden == "true";

    public IReadOnlyList<string> Run()
    {
        _keywords.UnionWith(parameters.RequireTags);
        if (parameters.BaseUrl.Length > 0)
            _keywords.UnionWith([.. index.TagsForCategory(parameters.BaseUrl), parameters.BaseUrl]);
        _keywords.Remove(AllSongsTag);
        var withChords = SongsWithTypedChords();
        var phrase = withChords is null ? parameters.Phrase : null;
        var threshold = (phrase?.Length ?? 0) / LengthForWeight;
        _matches =
        [
            .. index.Search(phrase, _keywords).Where(match =>
                match.Weight > threshold && withChords?.TrueForAll(songs => songs.Contains(match.Key)) != false),
        ];
        var newSongs = index.SongsByKeyword(NewSongs);
        _found =
        [
            .. _matches.OrderByDescending(match => Score(match, newSongs)).Select(static match => match.Key)
                .Where(song => _hidden.Contains(song) == ShowsHidden)
                .Where(song => parameters.Songs is not { Count: > 0 } songs || songs.Contains(song))
                .Where(HasChords).Where(HasTags).Where(HasVoices),
        ];
        return _found;
    }

    /// For a search that has found nothing.
    public string EmptyMessage()
    {
        var message = "No songs found";
        if (!string.IsNullOrEmpty(parameters.Phrase))
            message += $" for '{parameters.Phrase}'";
        if (!ShowsHidden && _hidden.Count > 0)
            message += $"; {_matches.Count(match => _hidden.Contains(match.Key))} songs in this search are hidden";
        if (parameters.Chords.Count > 0 || parameters.RequireTags.Count > 0)
            message += $"; your filters are hiding {_matches.Count - _found.Count} songs";
        return message + ".\n\nPlease try another search.";
    }

    /// For a phrase that names chords and nothing else, as "G7" or "Am F".
    private List<IReadOnlyCollection<string>>? SongsWithTypedChords()
    {
        List<IReadOnlyCollection<string>> found = [];
        foreach (var word in parameters.Phrase?.Split(' ', StringSplitOptions.RemoveEmptyEntries) ?? [])
        {
            // A word with a digit is none, however it is written.
            var chord = word.Any(char.IsDigit) ? char.ToUpperInvariant(word[0]) + word[1..] : word;
            if (index.SongsByFullChord(chord.Replace('\u266d', 'b').Replace('\u266f', '#')) is not { } songs)
                return null;
            found.Add(songs);
        }

        return found.Count > 0 ? found : null;
    }

    private float Score(Index<string>.Result match, IReadOnlyCollection<string> newSongs)
    {
        var score = match.Weight + Popularity.GetValueOrDefault(match.Key);
        if (newSongs.Contains(match.Key) && !HasBeenOpened(match.Key))
            score += BiasStrength * BonusOfNewSongs;
        return parameters.PreferExtendedChords == "True" ? score + ExtendedChordBias(match.Key) : score;
    }

    /// By the share of extended chords among those that the learner looks for, or among all.
    private float ExtendedChordBias(string song)
    {
        var chords = (AttributesOf(song)?.Chords ?? [])
            .Where(chord => _chordRoots.Count == 0 || _chordRoots.Contains(MusicContentIndex.RootChord(chord)))
            .ToArray();
        return chords.Length == 0
            ? 0
            : (float)chords.Count(SongSearchDynamicContent.IsExtendedChord) / chords.Length * ExtendedChordBiasStrength;
    }

    private bool HasChords(string song) => parameters.IsChordsExclusive == "true"
        ? AttributesOf(song)?.Chords.TrueForAll(parameters.Chords.Contains) ?? false
        : parameters.Chords.All(chord => index.SongsByChord(chord).Contains(song));

    /// A category alone only steers the search.
    private bool HasTags(string song) =>
        parameters.RequireTags.Count == 0 || _keywords.All(keyword => index.SongsByKeyword(keyword).Contains(song));

    private bool HasVoices(string song)
    {
        if (parameters.VocalsMode is not (VocalsMode.VocalsOnly or VocalsMode.NoVocalsOnly))
            return true;
        return IsOffered(song) && parameters.VocalsMode == VocalsMode.VocalsOnly ==
            content.StreamingOptionsForSong(content.SongForId(song)).Streams
                .Any(static stream => stream.SongStreamVersion == SongStreamVersion.BandFull);
    }

    private ISongMusicAttributes? AttributesOf(string song) =>
        IsOffered(song) ? content.MusicAttributesForSong(content.SongForId(song)) : null;

    /// The index knows the songs of all countries.
    private bool IsOffered(string song) => content.SongCatalog?.Contains(song) ?? false;
}
