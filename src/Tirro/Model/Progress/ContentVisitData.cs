using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>Whether the learner has completed all lessons of a module.</summary>
public enum CompletionState
{
    Incompleted,
    Completed,
}

/// <summary>Which pages, lessons and songs the learner has visited or completed.</summary>
[GenerateCursors]
public sealed partial record ContentVisitData
{
    /// <summary>The end of a song's URL. In older profiles, more may follow.</summary>
    private const string Player = "/player";

    /// <summary>Whether the learn page has shown the learner's module in this run.</summary>
    public bool LearnPageFirstLoad { get; init; }

    /// <summary>The state of each page, by its <see cref="GetUrlKey"/>.</summary>
    [Persist(
        UserProfile, "tirro.model/content_visit", typeof(PersistentTrie<string, ContentState>),
        splitSubKeys: true)]
    public IAssocable<string, ContentState> ContentVisitState { get; init; } =
        new PersistentTrie<string, ContentState>();

    [Persist(UserProfile, "tirro.model/completed", typeof(PersistentTrie<string, CompletionState>))]
    public IAssocable<string, CompletionState> CollectionsCompleted { get; init; } =
        new PersistentTrie<string, CompletionState>();

    /// <summary>The numbers of the completed lessons by collection, joined by commas.</summary>
    [Persist(UserProfile, "tirro.model/lessons_completed", typeof(PersistentTrie<string, string>))]
    public IAssocable<string, string> CollectionLessonsCompleted { get; init; } = new PersistentTrie<string, string>();

    /// <summary>The selected module of each learning path, and with a prefix in the key, its <see cref="GetPlace"/>,
    /// <see cref="GetSkip"/> and <see cref="GetKnown"/>.</summary>
    [Persist(UserProfile, "tirro.model/module_selected", typeof(PersistentTrie<string, int>))]
    public IAssocable<string, int> CollectionModuleSelected { get; init; } = new PersistentTrie<string, int>();

    /// <summary>Whether the learn page still has to show a lesson that was just completed.</summary>
    [Persist(Device, "tirro.model/lesson_animated")]
    public bool CollectionAnimate { get; init; }

    /// <summary>The URL of the page whose cards were built last.</summary>
    public string RenderedUrl { get; init; } = "";

    /// <summary>The key under which visits of a page are stored: its path, and the parameter that says what it shows. A
    /// song has the same key in every playlist. URLs with and without a slash at the end get the same key too, since
    /// the profile can't store both.</summary>
    public static string GetUrlKey(string url)
    {
        var parsed = Url.Parse(url);
        ActivityUrl activityUrl = new(parsed);
        if (activityUrl.IsSongPlayer)
            return parsed.Path.TrimEnd('/') + "/";
        if (activityUrl.IsNamedLesson)
            return parsed.Path.TrimEnd('/');
        var contentParameter = parsed.GetQueryParameters().FirstOrDefault(
            static pair => pair.Name is "p" or "id" or "index");
        return contentParameter.Name is null ? parsed.Path : $"{parsed.Path}/{contentParameter.Value}";
    }

    public ContentState GetContentVisitState(string url) =>
        ContentVisitState.TryGetValue(GetUrlKey(url), out var state) ? state : ContentState.None;

    /// <summary>The state of the page on which the song is played.</summary>
    public ContentState GetSongVisitState(string songId) => GetContentVisitState(ActivityUrl.GetPlayerUrl(songId));

    public ContentVisitData WithContentVisitState(string url, ContentState state) =>
        GetContentVisitState(url) == state
            ? this
            : this with { ContentVisitState = ContentVisitState.Assoc(GetUrlKey(url), state) };

    public ContentVisitData WithSongVisitState(string songId, ContentState state) =>
        WithContentVisitState(ActivityUrl.GetPlayerUrl(songId), state);

    /// <summary>Adds the current keys of songs that were stored under older ones: without the slash at the end, or with
    /// the index in a playlist, as in "karaoke/101/player//2". The profile can't hold both, so the old entry goes when
    /// the new one is written.</summary>
    public ContentVisitData WithMigratedSongKeys()
    {
        var visits = ContentVisitState;
        foreach (var (oldKey, state) in ContentVisitState)
        {
            var index = oldKey.IndexOf(Player, StringComparison.Ordinal);
            if (index <= 0)
                continue;
            var key = oldKey[..(index + Player.Length)] + "/";
            if (visits.GetValueOrDefault(key) < state)
                visits = visits.Assoc(key, state);
        }

        return this with { ContentVisitState = visits };
    }
}
