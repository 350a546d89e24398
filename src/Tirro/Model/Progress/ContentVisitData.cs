using Orvo.Persistence;
using Tirro.Learning;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

public enum CompletionState
{
    Incompleted,
    Completed,
}

/// <summary>The learner's trail through pages, lessons and songs.</summary>
[GenerateCursors]
public sealed partial record ContentVisitData
{
    /// <summary>Ends the address of a song, but for what older profiles have behind it.</summary>
    private const string Player = "/player";

    public bool LearnPageFirstLoad { get; init; }

    /// <summary>By page.</summary>
    [Persist(
        UserProfile, "tirro.model/content_visit", typeof(PersistentTrie<string, ContentState>),
        splitSubKeys: true)]
    public IAssocable<string, ContentState> ContentVisitState { get; init; } =
        new PersistentTrie<string, ContentState>();

    [Persist(UserProfile, "tirro.model/completed", typeof(PersistentTrie<string, CompletionState>))]
    public IAssocable<string, CompletionState> CollectionsCompleted { get; init; } =
        new PersistentTrie<string, CompletionState>();

    /// <summary>The numbers of each collection's lessons, joined by commas as they were completed.</summary>
    [Persist(UserProfile, "tirro.model/lessons_completed", typeof(PersistentTrie<string, string>))]
    public IAssocable<string, string> CollectionLessonsCompleted { get; init; } = new PersistentTrie<string, string>();

    [Persist(UserProfile, "tirro.model/module_selected", typeof(PersistentTrie<string, int>))]
    public IAssocable<string, int> CollectionModuleSelected { get; init; } = new PersistentTrie<string, int>();

    /// <summary>The learn page has a newly completed lesson to show.</summary>
    [Persist(Device, "tirro.model/lesson_animated")]
    public bool CollectionAnimate { get; init; }

    public string RenderedUrl { get; init; } = "";

    /// <summary>What tells two visits of one page apart: its path, with the first of the query that names what it
    /// shows. A song is the same from every playlist, wherever it stands there. A profile can't hold a page beside the
    /// same one with a slash at its end, which some links have and others don't.</summary>
    public static string GetUrlKey(string url)
    {
        var parsed = Url.Parse(url);
        ActivityAddress address = new(parsed);
        if (address.IsPlayer)
            return parsed.Path.TrimEnd('/') + "/";
        if (address.IsNamedLesson)
            return parsed.Path.TrimEnd('/');
        var shown = parsed.GetQueryParameters().FirstOrDefault(static pair => pair.Name is "p" or "id" or "index");
        return shown.Name is null ? parsed.Path : $"{parsed.Path}/{shown.Value}";
    }

    public ContentState GetContentVisitState(string url) =>
        ContentVisitState.TryGetValue(GetUrlKey(url), out var state) ? state : ContentState.None;

    /// <summary>Of the page where the song is played.</summary>
    public ContentState GetSongVisitState(string songId) => GetContentVisitState(ActivityAddress.PlayerOf(songId));

    public ContentVisitData WithContentVisitState(string url, ContentState state) =>
        GetContentVisitState(url) == state
            ? this
            : this with { ContentVisitState = ContentVisitState.Assoc(GetUrlKey(url), state) };

    public ContentVisitData WithSongVisitState(string songId, ContentState state) =>
        WithContentVisitState(ActivityAddress.PlayerOf(songId), state);

    /// <summary>Songs were once kept without the slash, too, and those from a playlist by their place in it, as
    /// "karaoke/101/player//2". The profile can't hold such an entry beside the song's own, which takes its place as
    /// soon as it is written.</summary>
    public ContentVisitData WithWholeSongs() => this with
    {
        ContentVisitState = ContentVisitState.Aggregate(ContentVisitState, static (visits, entry) =>
            entry.Key.IndexOf(Player, StringComparison.Ordinal) is var end and > 0
            && entry.Key[..(end + Player.Length)] + "/" is var song && visits.GetValueOrDefault(song) < entry.Value
                ? visits.Assoc(song, entry.Value) : visits),
    };
}
