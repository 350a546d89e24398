using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The state of the daily practice.</summary>
[GenerateCursors]
public sealed record PracticeSessionData
{
    /// <summary>Reserved for the completed sessions. Always empty.</summary>
    [Persist(UserProfile, "tirro.model/practice_session_completions", typeof(PersistentTrie<string, string>))]
    public IAssocable<string, string> PracticeSessionDailyCompletions { get; init; } =
        new PersistentTrie<string, string>();

    [Persist(UserProfile, "tirro.model/current_practice_session")]
    public PracticeSession CurrentPracticeSession { get; init; } = new();

    /// <summary>Whether the learner has played a song since the day's session was created.</summary>
    [Persist(UserProfile, "tirro.model/daily_song_completion")]
    public bool DailySongCompletion { get; init; }

    /// <summary>Whether the learner has tuned since the day's session was created.</summary>
    [Persist(UserProfile, "tirro.model/daily_tuning_completion")]
    public bool DailyTuningCompletion { get; init; }

    [Persist(Device, "tirro.model/show_practice_session_tooltip")]
    public bool ShowPracticeSessionTooltip { get; init; }

    public PracticeSessionData ResetPracticeSessionDailyCompletions() =>
        this with { PracticeSessionDailyCompletions = new PersistentTrie<string, string>() };
}
