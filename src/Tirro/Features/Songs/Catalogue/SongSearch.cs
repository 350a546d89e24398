using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;

namespace Tirro.Browser;

/// <summary>Runs one search and returns the songs, the best first. It runs on another thread, on immutable
/// data.</summary>
internal sealed class SongSearch(
    IMusicContentService content, MusicContentIndex index, SearchParameters parameters,
    IReadOnlyCollection<string> hiddenSongs)
{
    /// <summary>The maximum length of the text for each matching trigram. A little above 1, so that an unfinished word
    /// matches, too.</summary>
    private const float MaxLengthPerWeight = 1.1f;

    /// <summary>Slightly above the largest bonus for popularity, so that new songs come first.</summary>
    private const float NewSongBonus = 1.01f;

    private const string NewTag = "new";

    /// <summary>The minimum share of the text's trigrams that a similar song must contain.</summary>
    private const float MinTrigramShare = 0.5f;

    /// <summary>The minimum weight of a similar song, relative to the best match.</summary>
    private const float MinShareOfBestMatch = 0.75f;

    private const int MinGuessLength = 4;

    private readonly HashSet<string> _hidden = [.. hiddenSongs];
    private readonly HashSet<string> _keywords = [];
    private readonly HashSet<string> _chordRoots = [.. parameters.Chords.Select(MusicContentIndex.RootChord)];
    private IReadOnlyList<Index<string>.Result> _matches = [];
    private List<string> _results = [];

    public required IReadOnlyDictionary<string, float> Popularity { get; init; }

    public required Func<string, bool> HasBeenOpened { get; init; }

    /// <summary>The bonus of the most popular song.</summary>
    public float BiasStrength { get; init; } = 1;

    /// <summary>The bonus of a song in which all chords are extended.</summary>
    public float ExtendedChordBiasStrength { get; init; } = 0.5f;

    /// <summary>A tag that doesn't filter.</summary>
    public string AllSongsTag { get; init; } = "All Songs";

    /// <summary>The required tags, with those of the category.</summary>
    public IReadOnlySet<string> Keywords => _keywords;

    /// <summary>Whether the results are only similar to the text, since nothing matches it.</summary>
    public bool IsGuess { get; private set; }

    private bool ShowsHidden => parameters.ShowHidden == "true";

    public IReadOnlyList<string> Run()
    {
        _keywords.UnionWith(parameters.RequireTags);
        if (parameters.BaseUrl.Length > 0)
            _keywords.UnionWith([.. index.TagsForCategory(parameters.BaseUrl), parameters.BaseUrl]);
        _keywords.Remove(AllSongsTag);
        _matches = Match();
        var newSongs = index.SongsByKeyword(NewTag);
        _results =
        [
            .. _matches.OrderByDescending(match => Score(match, newSongs)).Select(static match => match.Key)
                .Where(song => _hidden.Contains(song) == ShowsHidden)
                .Where(song => parameters.Songs is not { Count: > 0 } songs || songs.Contains(song))
                .Where(HasChords).Where(HasTags).Where(HasWantedVocals),
        ];
        return _results;
    }

    /// <summary>Explains why nothing was found.</summary>
    public string EmptyMessage()
    {
        if (ShowsHidden && _hidden.Count == 0)
            return "No song is hidden.\n\nThey are all back in the list.";
        var message = "No songs found";
        if (!string.IsNullOrEmpty(parameters.Phrase))
            message += $" for '{parameters.Phrase}'";
        if (!ShowsHidden && _hidden.Count > 0)
        {
            message += _matches.Count(match => _hidden.Contains(match.Key)) switch
            {
                0 => "",
                1 => "; 1 song in this search is hidden",
                var hidden => $"; {hidden:N0} songs in this search are hidden",
            };
        }

        if ((parameters.Chords.Count > 0 || parameters.RequireTags.Count > 0) && _matches.Count > _results.Count)
            message += $"; your filters are hiding {PlaylistCardRenderer.FormatSongCount(_matches.Count - _results.Count)}";
        return message + ".\n\nPlease try another search.";
    }

    /// <summary>Finds songs by the text: as chords, then by title and artist, as chords in small letters, as a genre,
    /// and at last by similarity.</summary>
    private IReadOnlyList<Index<string>.Result> Match()
    {
        if (parameters.Phrase is not { Length: > 0 } phrase)
            return [.. index.Search(null, _keywords)];
        if (SongsWithChords(phrase, static word => word) is { } withChords)
            return MatchesInAll(withChords);
        // One or two letters only match as they are indexed, in small letters. Required tags say nothing about the
        // text.
        var matches = index.Search(phrase.ToLowerInvariant(), _keywords.Except(parameters.RequireTags)).ToArray();
        Index<string>.Result[] byName = [.. matches.Where(match => match.Weight > phrase.Length / MaxLengthPerWeight)];
        if (byName.Length > 0)
            return byName;
        if (SongsWithChords(phrase, static word => char.ToUpperInvariant(word[0]) + word[1..]) is { } withSmallLetters)
            return MatchesInAll(withSmallLetters);
        if (index.SongsByKeyword(phrase.Trim()) is { Count: > 0 } ofGenre)
            return MatchesInAll([ofGenre]);
        var similar = FindSimilar(matches, phrase);
        IsGuess = similar.Count > 0;
        return similar;
    }

    /// <summary>Finds songs with a similar name, since a typing mistake leaves most trigrams as they are.</summary>
    private static IReadOnlyList<Index<string>.Result> FindSimilar(Index<string>.Result[] matches, string phrase)
    {
        if (phrase.Length < MinGuessLength || matches.Length == 0)
            return [];
        var minWeight = Math.Max(
            Trigram.FromString(phrase).Count() * MinTrigramShare,
            matches.Max(static match => match.Weight) * MinShareOfBestMatch);
        return [.. matches.Where(match => match.Weight >= minWeight)];
    }

    private IReadOnlyList<Index<string>.Result> MatchesInAll(List<IReadOnlyCollection<string>> songSets) =>
        [.. index.Search(null, _keywords).Where(match => songSets.TrueForAll(songs => songs.Contains(match.Key)))];

    /// <summary>The songs with each chord of the text, such as "G7" or "Am F". It is null unless the text consists of
    /// chords.</summary>
    private List<IReadOnlyCollection<string>>? SongsWithChords(string phrase, Func<string, string> normalise)
    {
        List<IReadOnlyCollection<string>> found = [];
        foreach (var word in phrase.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            if (index.SongsByFullChord(normalise(word).Replace('\u266d', 'b').Replace('\u266f', '#')) is not { } songs)
                return null;
            found.Add(songs);
        }

        return found.Count > 0 ? found : null;
    }

    private float Score(Index<string>.Result match, IReadOnlyCollection<string> newSongs)
    {
        var score = match.Weight + Popularity.GetValueOrDefault(match.Key);
        if (newSongs.Contains(match.Key) && !HasBeenOpened(match.Key))
            score += BiasStrength * NewSongBonus;
        return parameters.PreferExtendedChords == "True" ? score + ExtendedChordBias(match.Key) : score;
    }

    /// <summary>The bonus for the share of extended chords, among those searched for or all.</summary>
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

    /// <summary>Whether the song has the required tags. A category alone only affects the order.</summary>
    private bool HasTags(string song) =>
        parameters.RequireTags.Count == 0 || _keywords.All(keyword => index.SongsByKeyword(keyword).Contains(song));

    private bool HasWantedVocals(string song)
    {
        if (parameters.VocalsMode is not (VocalsMode.VocalsOnly or VocalsMode.NoVocalsOnly))
            return true;
        return content.IsOffered(song) &&
            parameters.VocalsMode == VocalsMode.VocalsOnly == SongVocals.HasVocals(content, content.SongForId(song));
    }

    private ISongMusicAttributes? AttributesOf(string song) =>
        content.IsOffered(song) ? content.MusicAttributesForSong(content.SongForId(song)) : null;
}
