using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// The learner's trail through pages, lessons and songs.
[GenerateCursors]
public sealed record ContentVisitData
{
    public bool LearnPageFirstLoad { get; init; }

    /// By page.
    [Persist(
        UserProfile, "tirro.model/content_visit", typeof(PersistentTrie<string, ContentState>),
        splitSubKeys: true)]
    public IAssocable<string, ContentState> ContentVisitState { get; init; } =
        new PersistentTrie<string, ContentState>();

    [Persist(UserProfile, "tirro.model/completed", typeof(PersistentTrie<string, CompletionState>))]
    public IAssocable<string, CompletionState> CollectionsCompleted { get; init; } =
        new PersistentTrie<string, CompletionState>();

    /// The numbers of each collection's lessons, joined by commas as they were completed.
    [Persist(UserProfile, "tirro.model/lessons_completed", typeof(PersistentTrie<string, string>))]
    public IAssocable<string, string> CollectionLessonsCompleted { get; init; } = new PersistentTrie<string, string>();

    [Persist(UserProfile, "tirro.model/module_selected", typeof(PersistentTrie<string, int>))]
    public IAssocable<string, int> CollectionModuleSelected { get; init; } = new PersistentTrie<string, int>();

    /// The learn page has a newly completed lesson to show.
    [Persist(Device, "tirro.model/lesson_animated")]
    public bool CollectionAnimate { get; init; }

    public string RenderedUrl { get; init; } = "";
}
