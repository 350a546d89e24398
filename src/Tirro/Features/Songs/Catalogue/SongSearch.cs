using Modules.Content.Music;
using Modules.Content.Search;
using Tirro.Model;
using Tirro.UI;

namespace Tirro.Songs;

/// <summary>Runs one search for songs, and returns them with the best first. It runs on another thread, and only reads
/// data that don't change.</summary>
internal sealed class SongSearch(
    IMusicContentService content, MusicContentIndex index, SearchParameters parameters,
    IReadOnlyCollection<string> hiddenSongs)
{
    /// <summary>A trigram is a group of three letters. A title matches if it contains at least one trigram of the text
    /// for this many letters of the text. It is more than 1, so that an unfinished word matches, too.</summary>
    private const float MaxLettersPerTrigram = 1.1f;

    /// <summary>The bonus of a new song, relative to the most popular one's. It is slightly larger, so that new songs
    /// come first.</summary>
    private const float NewSongBonus = 1.01f;

    /// <summary>The bonus of a title that begins with the text, which is more than those of a new and popular song
    /// together. Otherwise "The B" would first find others whose artist is "The …".</summary>
    private const float TitleStartBonus = 3;

    private const string NewTag = "new";

    /// <summary>The share of the text's trigrams that a song must contain to count as similar.</summary>
    private const float MinTrigramShare = 0.5f;

    /// <summary>The same for a single word, which is too often like another one: "train" like "traditional".</summary>
    private const float MinTrigramShareOfWord = 0.7f;

    /// <summary>The weight that a song must have to count as similar, relative to the best match.</summary>
    private const float MinShareOfBestMatch = 0.75f;

    /// <summary>The weight of a song with the chords that the text names in small letters. It is larger than that of
    /// any name that contains them.</summary>
    private const float ChordWeight = 100;

    /// <summary>With fewer letters, no similar songs are looked for.</summary>
    private const int MinLettersToGuess = 4;

    /// <summary>With fewer letters, only the whole name of a tag matches.</summary>
    private const int MinLettersOfTag = 3;

    /// <summary>The endings without which a word is looked up as well: "waltzes" finds waltzes, too.</summary>
    private static readonly string[] PluralEndings = ["", "s", "es"];

    /// <summary>The numbers in the names of tags, such as "Two chords".</summary>
    private static readonly Dictionary<string, string> Numbers =
        new() { ["1"] = "one", ["2"] = "two", ["3"] = "three", ["4"] = "four" };

    private readonly HashSet<string> _hidden = [.. hiddenSongs];

    /// <summary>The required tags, and those of the category in the URL.</summary>
    private readonly HashSet<string> _keywords = [];
    private readonly HashSet<string> _chordRoots = [.. parameters.Chords.Select(MusicContentIndex.RootChord)];

    /// <summary>The songs that match the text, before the filters, with and without the hidden ones.</summary>
    private List<string> _textMatches = [];
    private List<string> _visibleMatches = [];

    public required IReadOnlyDictionary<string, float> Popularity { get; init; }

    /// <summary>Whether the learner has opened a song, by its id.</summary>
    public required Func<string, bool> HasBeenOpened { get; init; }

    /// <summary>The bonus of the most popular song, in matching trigrams.</summary>
    public float BiasStrength { get; init; } = 1;

    /// <summary>The bonus of a song in which all chords are extended.</summary>
    public float ExtendedChordBiasStrength { get; init; } = 0.5f;

    /// <summary>The tag that stands for all songs, and so doesn't filter.</summary>
    public string AllSongsTag { get; init; } = "All Songs";

    /// <summary>Whether nothing matched the text, and the results are only similar to it.</summary>
    public bool IsGuess { get; private set; }

    /// <summary>Whether songs match the text, but the filters leave all of them out. Songs that the learner has hidden
    /// don't count.</summary>
    public bool IsEmptiedByFilters { get; private set; }

    /// <summary>Returns the ids of the songs that were found, the best first. A list such as "New songs" keeps its
    /// order.</summary>
    public IReadOnlyList<string> Run()
    {
        _keywords.UnionWith(parameters.RequireTags);
        if (parameters.BaseUrl.Length > 0)
            _keywords.UnionWith([.. index.TagsForCategory(parameters.BaseUrl), parameters.BaseUrl]);
        _keywords.Remove(AllSongsTag);
        var newSongs = index.SongsByKeyword(NewTag);
        var ranked =
            FindByText().OrderByDescending(match => Score(match, newSongs)).Select(static match => match.Key);
        _textMatches = [.. parameters.ShownList?.Intersect(ranked) ?? ranked];
        _visibleMatches = [.. _textMatches.Where(song => _hidden.Contains(song) == parameters.ShowsHiddenSongs)];
        var tagged = FindSongsWithTags();
        string[] found =
        [
            .. _visibleMatches.Where(HasChords).Where(song => tagged.TrueForAll(songs => songs.Contains(song)))
                .Where(HasWantedVocals),
        ];
        IsEmptiedByFilters = found.Length == 0 && _visibleMatches.Count > 0;
        return found;
    }

    /// <summary>Explains why nothing was found.</summary>
    public string ExplainEmptyResult()
    {
        if (parameters.ShowsHiddenSongs && _hidden.Count == 0)
            return "No song is hidden.\n\nThey are all back in the list.";
        var message = parameters.ShowsHiddenSongs ? "No hidden songs found" : "No songs found";
        if (!string.IsNullOrEmpty(parameters.Phrase))
            message += $" for '{parameters.Phrase}'";
        if (IsEmptiedByFilters)
            message += $"; your filters are hiding {PlaylistCardRenderer.FormatSongCount(_visibleMatches.Count)}";
        else if (!parameters.ShowsHiddenSongs && _textMatches.Count > 0)
            return message + ExplainHiddenSongs(_textMatches.Count);
        return message + ".\n\nPlease try another search.";
    }

    private static string ExplainHiddenSongs(int count) =>
        (count == 1 ? "; 1 song in this search is hidden" : $"; {count:N0} songs in this search are hidden")
        + ".\n\nHidden songs are at the end of the Songs tab.";

    /// <summary>Finds songs by the text, which can be chords, a title or artist, or a genre. If nothing matches, songs
    /// with a similar title or artist are found.</summary>
    private IReadOnlyList<Index<string>.Result> FindByText()
    {
        // The space behind a word that isn't finished yet changes nothing.
        if (parameters.Phrase?.Trim() is not { Length: > 0 } phrase)
            return FindMatchesInAll([]);
        if (SongsWithChords(ChordNames.WriteSpokenNames(phrase), static word => word) is { } withChords)
            return FindMatchesInAll(withChords);
        // A text of one or two letters only matches in small letters, as the index has it. The required tags are left
        // out, since they say nothing about the text.
        var matches = index.Search(phrase.ToLowerInvariant(), _keywords.Except(parameters.RequireTags)).ToArray();
        var byName = matches.Where(match => match.Weight > phrase.Length / MaxLettersPerTrigram);
        // Small letters such as "am" can be a chord, but also a part of a name.
        var byChord = FindMatchesInAll(
            SongsWithChords(phrase, static word => char.ToUpperInvariant(word[0]) + word[1..]) ?? [[]]);
        Index<string>.Result[] found =
        [
            .. byChord.Select(static match => match with { Weight = ChordWeight }).Concat(byName)
                .Concat(FindMatchesInAll([FindByTag(phrase)])).DistinctBy(static match => match.Key),
        ];
        if (found.Length > 0)
            return found;
        if (FindMatchesInAll(FindByWordsOfTags(phrase)) is { Count: > 0 } tagged)
            return tagged;
        var similar = FindSimilar(matches, phrase);
        IsGuess = similar.Count > 0;
        return similar;
    }

    /// <summary>Finds songs by a genre or another tag. Its name may be unfinished, but not so short that it fits
    /// many.</summary>
    private IReadOnlyCollection<string> FindByTag(string phrase) => phrase.Length < MinLettersOfTag
        ? index.SongsByKeyword(phrase) : index.SongsByPartOfKeyword(phrase);

    /// <summary>Finds songs by several tags, such as "slow blues", "rock songs" or "2 chords". Returns a set of songs
    /// for each word.</summary>
    private List<IReadOnlyCollection<string>> FindByWordsOfTags(string phrase) =>
    [
        .. phrase.Split(' ', StringSplitOptions.RemoveEmptyEntries)
            .Where(static word => word.ToLowerInvariant() is not ("song" or "songs"))
            .Select(static word => Numbers.GetValueOrDefault(word, word))
            .Select(word => PluralEndings.Where(ending => word.EndsWith(ending, StringComparison.Ordinal))
                .Select(ending => FindByTag(word[..^ending.Length]))
                .FirstOrDefault(static songs => songs.Count > 0) ?? []),
    ];

    /// <summary>Finds songs whose title or artist is similar to the text: with the same words, or else with most of the
    /// same trigrams.</summary>
    private IReadOnlyList<Index<string>.Result> FindSimilar(Index<string>.Result[] matches, string phrase)
    {
        if (phrase.Length < MinLettersToGuess)
            return [];
        if (FindMatchesInAll([FindByWords(phrase)]) is { Count: > 0 } byWords)
            return byWords;
        if (matches.Length == 0)
            return [];
        var minWeight = Math.Max(
            Trigram.FromString(phrase).Count() * (phrase.Contains(' ') ? MinTrigramShare : MinTrigramShareOfWord),
            matches.Max(static match => match.Weight) * MinShareOfBestMatch);
        return [.. matches.Where(match => match.Weight >= minWeight)];
    }

    /// <summary>Finds the songs in whose title or artist each word of the text stands, maybe with typing mistakes, and
    /// those whose tune the text names and goes on: "When the Saints" by "when the saints go marching in".</summary>
    private HashSet<string> FindByWords(string phrase)
    {
        var typed = Spelling.SplitIntoWords(phrase);
        return typed.Length == 0 ? [] :
        [
            .. (content.SongCatalog?.Songs ?? []).Where(song =>
            {
                var words = Spelling.SplitIntoWords($"{song.Title} {song.Artist}");
                var tune = Spelling.SplitIntoWords(song.Title.Split(SongCardText.WordsSeparator)[0]);
                return typed.All(text => words.Any(word => Spelling.IsSimilar(text, word)))
                    || (tune.Length > 0 && tune.All(word => typed.Any(text => Spelling.IsSimilar(text, word))));
            }).Select(static song => song.Id),
        ];
    }

    /// <summary>Finds the songs that are in each of the sets. The required tags are left to the filters.</summary>
    private IReadOnlyList<Index<string>.Result> FindMatchesInAll(List<IReadOnlyCollection<string>> songSets) =>
    [
        .. index.Search(null, _keywords.Except(parameters.RequireTags))
            .Where(match => songSets.TrueForAll(songs => songs.Contains(match.Key))),
    ];

    /// <summary>Reads the text as chords, such as "G7", "Am, F" or "C and G7", and returns the songs with each of
    /// them.</summary>
    /// <param name="phrase">The text that the learner has typed.</param>
    /// <param name="normalise">Changes a word before it is looked up.</param>
    /// <returns>A set of songs for each chord; null if a word isn't a chord.</returns>
    private List<IReadOnlyCollection<string>>? SongsWithChords(string phrase, Func<string, string> normalise)
    {
        List<IReadOnlyCollection<string>> found = [];
        foreach (var word in phrase.Split([' ', ','], StringSplitOptions.RemoveEmptyEntries))
        {
            if (word is "and" or "&")
                continue;
            if (index.SongsByFullChord(normalise(word).Replace('\u266d', 'b').Replace('\u266f', '#')) is not { } songs)
                return null;
            found.Add(songs);
        }

        return found.Count > 0 ? found : null;
    }

    private float Score(Index<string>.Result match, IReadOnlyCollection<string> newSongs)
    {
        var score = match.Weight + Popularity.GetValueOrDefault(match.Key);
        if (IsStartOfTitle(match.Key))
            score += TitleStartBonus;
        if (newSongs.Contains(match.Key) && !HasBeenOpened(match.Key))
            score += BiasStrength * NewSongBonus;
        return parameters.PreferExtendedChords == "True" ? score + GetExtendedChordBias(match.Key) : score;
    }

    private bool IsStartOfTitle(string song) => parameters.Phrase?.Trim() is { Length: > 0 } phrase
        && content.IsOffered(song)
        && content.SongForId(song).Title.StartsWith(phrase, StringComparison.OrdinalIgnoreCase);

    /// <summary>Returns the bonus of a song for its share of extended chords, such as "C7". If the learner searches for
    /// chords, only chords with the same roots count.</summary>
    private float GetExtendedChordBias(string song)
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

    /// <summary>Finds the songs for each required tag. Most songs have one genre, so of several genres one is enough,
    /// and they give one set together. A category that only the URL names affects the order, but leaves out no
    /// song.</summary>
    private List<IReadOnlyCollection<string>> FindSongsWithTags()
    {
        if (parameters.RequireTags.Count == 0)
            return [];
        var allGenres = index.Categories.Values.SelectMany(static tags => tags)
            .ToHashSet(StringComparer.OrdinalIgnoreCase);
        string[] genres = [.. _keywords.Where(allGenres.Contains)];
        return
        [
            .. _keywords.Except(genres).Select(index.SongsByKeyword),
            .. genres.Length > 0 ? [genres.SelectMany(index.SongsByKeyword).ToHashSet()]
                : Array.Empty<IReadOnlyCollection<string>>(),
        ];
    }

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
