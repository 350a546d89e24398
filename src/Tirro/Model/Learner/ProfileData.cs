using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>What the learner has told about themselves.</summary>
[GenerateCursors]
public sealed record ProfileData
{
    /// <summary>What the learner has answered in the onboarding, by question. Several answers to one question are
    /// joined by commas.</summary>
    [Persist(UserProfile, "tirro.model/props", typeof(PersistentTrie<string, string>))]
    public IAssocable<string, string> UserProps { get; init; } = new PersistentTrie<string, string>();

    [Persist(UserProfile, "tirro.model/left_handedness")]
    public bool IsLeftHanded { get; init; }

    /// <summary>Whether the learner has opened a first page. From then on they count as returning.</summary>
    [Persist(UserProfile, "tirro.model/first_page_visited")]
    public bool FirstPageVisited { get; init; }
}
