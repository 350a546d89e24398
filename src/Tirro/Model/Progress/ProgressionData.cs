using Orvo.Persistence;
using static Orvo.Persistence.PersistencePolicy;

namespace Tirro.Model;

/// <summary>The learner's overall level, and the stars that they have earned for it.</summary>
[GenerateCursors]
public sealed record UkeLevelData(int UkeLevel, int TotalStars)
{
    public UkeLevelData() : this(0, 0) { }
}

/// <summary>The learner's events, levels, diplomas and daily goal.</summary>
[GenerateCursors]
public sealed record ProgressionData
{
    /// <summary>The learner's events. The key is the time in milliseconds, so that two devices don't overwrite each
    /// other's events.</summary>
    [Persist(UserProfile, EventTable.Key, typeof(PersistentTrie<string, ProgressionEvent>))]
    public IAssocable<string, ProgressionEvent> ProgressionEvents { get; init; } =
        new PersistentTrie<string, ProgressionEvent>();

    /// <summary>How the learner has assessed their own playing, keyed by song id.</summary>
    [Persist(UserProfile, "tirro.model.song_self_assessment", typeof(PersistentTrie<string, SongSelfAssessmentEvent>))]
    public IAssocable<string, SongSelfAssessmentEvent> SongSelfAssessmentEvents { get; init; } =
        new PersistentTrie<string, SongSelfAssessmentEvent>();

    /// <summary>The diplomas that were claimed, keyed by diploma id.</summary>
    [Persist(UserProfile, "tirro.model.diplomas", typeof(PersistentTrie<string, DiplomaEvent>))]
    public IAssocable<string, DiplomaEvent> DiplomasEvents { get; init; } = new PersistentTrie<string, DiplomaEvent>();

    /// <summary>The number of certificates that were requested in the last minutes, which is limited.</summary>
    [Persist(Device, "tirro.model.diplomas_requested")]
    public int DiplomasRequested { get; init; }

    [Persist(UserProfile, "tirro.model/progression_meta/ukulele_level_data")]
    public UkeLevelData UkuleleLevelData { get; init; } = new();

    [Persist(UserProfile, "tirro.model/progression_meta/category_level_data")]
    public CategoryLevelData CategoryLevelData { get; init; } = new();

    /// <summary>When the learner was last welcomed back after a pause.</summary>
    [Persist(UserProfile, "tirro.model/previous_welcome_back")]
    public DateTime PreviousWelcomeBack { get; init; }

    /// <summary>The number of activities that the learner wants to do each day.</summary>
    [Persist(UserProfile, "tirro.model.dailygoals/tasks_per_day")]
    public int SelectedTasksPerDay { get; init; } = 2;

    /// <summary>Whether the learner has reached a daily goal before. The first one is celebrated in another
    /// way.</summary>
    [Persist(UserProfile, "tirro.model.dailygoals/daily_goals_started")]
    public bool DailyGoalsStarted { get; init; }

    /// <summary>Whether milestone levels are shown in a popup, instead of a toast.</summary>
    [Persist(UserProfile, "tirro.model.progression_settings/use_full_screen_toasts")]
    public bool UseFullScreenToasts { get; init; }

    /// <summary>Whether progress is shown on pages other than the learner's own.</summary>
    [Persist(UserProfile, "tirro.model.progression_settings/use_progress_trackers")]
    public bool UseProgressTrackers { get; init; } = true;

    /// <summary>Whether the learner has seen the in-app message (IAM) on the page with the songs.</summary>
    [Persist(UserProfile, "tirro.model.progression_settings/seen_homepage_iam")]
    public bool HasSeenHomePageIAM { get; init; }
}
