using System.Text.RegularExpressions;
using Modules.Content.Music;
using Orvo.Core.Extensions.Promise;

namespace Modules.Content.Search;

/// <summary>Finds songs by their titles, artists, tags and chords.</summary>
public sealed partial class MusicContentIndex : Index<string>
{
    private const float TagWeight = 2;

    /// <summary>The ids of songs by their chords without extensions.</summary>
    private readonly Dictionary<string, HashSet<string>> _idsByChord = [];

    /// <summary>The ids of songs by their chords as they are written.</summary>
    private readonly Dictionary<string, HashSet<string>> _idsByFullChord = [];

    private readonly Dictionary<string, HashSet<string>> _idsByKeyword = [];
    private readonly OrderedDictionary<string, IEnumerable<string>> _categories = [];

    /// <summary>The tags of each category.</summary>
    public IReadOnlyDictionary<string, IEnumerable<string>> Categories => _categories;

    [GeneratedRegex("(maj)?[567913]*(b[913]+)?(/[69])?(sus4)?(sus2)?(add9)?(add2)?$")]
    private static partial Regex ChordSimplifier { get; }

    /// <summary>Returns the chord without extensions, such as "Am" for "Am7".</summary>
    public static string RootChord(string chord) => ChordSimplifier.Replace(chord, "");

    /// <summary>Resolves when the index is complete. It can't be searched before.</summary>
    public Promise<MusicContentIndex> Built { get; } = new();

    /// <summary>Fills the index on another thread.</summary>
    public Promise<MusicContentIndex> Begin(IMusicContentProvider contentProvider)
    {
        Built.ResolveOnCompletion(Task.Run(() =>
        {
            CreateIndex(contentProvider);
            return this;
        }));
        return Built;
    }

    public void CreateIndex(IMusicContentProvider provider)
    {
        if (provider is not { SongCatalog: { } catalog, SongBlacklist: { } blacklist })
            throw new InvalidOperationException("The song catalog and its blacklist have to be loaded first.");
        var withdrawn = blacklist["songs"].Items.Select(static id => id.AsText).ToHashSet();
        HashSet<string> songs = [];
        foreach (var (id, song) in catalog["songs"].Items.SelectMany(static entry => entry.Members))
        {
            if (!withdrawn.Contains(id))
            {
                AddSong(id, song);
                songs.Add(id);
            }
        }

        foreach (var artist in catalog["artists"].Items.SelectMany(static entry => entry.Items))
        {
            foreach (var id in artist["songs"].Items.Select(static song => song.AsText))
            {
                if (!withdrawn.Contains(id))
                    Add(id, artist["name"].AsText, 1);
            }
        }

        foreach (var category in (provider.GenreGroups ?? catalog)["categories"].Items)
        {
            if (category["tags"].Count > 0)
                _categories[category["title"].AsText] = [.. category["tags"].Items.Select(static tag => tag.AsText)];
        }

        foreach (var (tag, tagged) in provider.CatalogOverlay?["tags"].Members ?? [])
            AddTag(tag.ToLowerInvariant(), tagged.Items.Select(static id => id.AsText).Where(songs.Contains));
    }

    /// <summary>Returns the songs with a chord. "C" also matches its extensions, "C7" only itself.</summary>
    public IReadOnlyCollection<string> SongsByChord(string chordTag) =>
        _idsByChord.GetValueOrDefault(chordTag) ?? SongsByFullChord(chordTag) ?? [];

    /// <summary>Returns the songs with exactly this chord, or null if there are none.</summary>
    public IReadOnlyCollection<string>? SongsByFullChord(string chord) => _idsByFullChord.GetValueOrDefault(chord);

    /// <summary>Returns the songs with a tag, whatever its case.</summary>
    public IReadOnlyCollection<string> SongsByKeyword(string keyword) =>
        _idsByKeyword.GetValueOrDefault(keyword.ToLowerInvariant()) ?? [];

    /// <summary>Returns the songs with a tag in which a word begins with this text: "gospel" finds "Christian and
    /// Gospel".</summary>
    public IReadOnlyCollection<string> SongsByPartOfKeyword(string text)
    {
        var part = " " + text.ToLowerInvariant();
        return _idsByKeyword.Where(tag => $" {tag.Key}".Contains(part, StringComparison.Ordinal))
            .SelectMany(static tag => tag.Value).ToHashSet();
    }

    public IEnumerable<string> TagsForCategory(string category) => _categories.GetValueOrDefault(category) ?? [];

    private static HashSet<string> GetOrAddSet(Dictionary<string, HashSet<string>> sets, string name) =>
        sets.TryGetValue(name, out var set) ? set : sets[name] = [];

    private void AddSong(string id, JsonNode song)
    {
        Add(id, song["title"].AsText, 1);
        foreach (var tag in song["tags"].Items)
            AddTag(tag.AsText.ToLowerInvariant(), [id]);
        foreach (var chord in song["chords"].Items)
        {
            var root = RootChord(chord.AsText);
            Add(id, Trigram.FromKeyword(root), 1);
            GetOrAddSet(_idsByChord, root).Add(id);
            GetOrAddSet(_idsByFullChord, chord.AsText).Add(id);
        }
    }

    /// <summary>Adds a tag to these songs. The tag is known afterwards even if there are none.</summary>
    private void AddTag(string tag, IEnumerable<string> songs)
    {
        var tagged = GetOrAddSet(_idsByKeyword, tag);
        foreach (var id in songs)
        {
            Add(id, Trigram.FromKeyword(tag), TagWeight);
            tagged.Add(id);
        }
    }
}
