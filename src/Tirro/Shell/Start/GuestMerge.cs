using Tirro.Model;

namespace Tirro.Shell;

/// <summary>Merges what a guest has done into the profile of the account that they log in to. The account may have
/// progress of its own, for example if its session was lost for a while. Of settings, the account's count.
/// <para>Every map and list of the model has to be merged here. Of one that isn't, the guest's entries are lost if the
/// account has any.</para></summary>
internal static class GuestMerge
{
    /// <summary>Returns the guest's model with the account's progress added.</summary>
    /// <param name="guest">The guest's model.</param>
    /// <param name="readAccount">Replaces the members of a model that are stored in the account's profile.</param>
    public static TirroModel Merge(TirroModel guest, Func<TirroModel, TirroModel> readAccount)
    {
        var account = readAccount(new());
        var merged = readAccount(guest);
        return merged with
        {
            ProfileData = merged.ProfileData with
            {
                UserProps = Join(merged.ProfileData.UserProps, guest.ProfileData.UserProps),
            },
            // An hour without days may be stored, and doesn't belong to the guest's days.
            NotificationData = account.NotificationData.ReminderDays is null
                ? guest.NotificationData : merged.NotificationData,
            ProgressionData = merged.ProgressionData with
            {
                ProgressionEvents = Join(
                    merged.ProgressionData.ProgressionEvents, guest.ProgressionData.ProgressionEvents),
                SongSelfAssessmentEvents = Join(
                    merged.ProgressionData.SongSelfAssessmentEvents, guest.ProgressionData.SongSelfAssessmentEvents,
                    static (own, guests) => own.Timestamp < guests.Timestamp),
                DiplomasEvents = Join(merged.ProgressionData.DiplomasEvents, guest.ProgressionData.DiplomasEvents),
                CategoryLevelData = Join(
                    merged.ProgressionData.CategoryLevelData, guest.ProgressionData.CategoryLevelData),
            },
            MySongs = merged.MySongs with
            {
                Favourites = Join(merged.MySongs.Favourites, guest.MySongs.Favourites),
                PlayHistory = Join(
                    merged.MySongs.PlayHistory, guest.MySongs.PlayHistory, static (own, guests) => own < guests),
                Playlists = Join(merged.MySongs.Playlists, guest.MySongs.Playlists),
                HiddenSongs = [.. merged.MySongs.HiddenSongs.Union(guest.MySongs.HiddenSongs)],
            },
            ChordLibraryData = merged.ChordLibraryData with
            {
                FavouriteChords =
                    [.. merged.ChordLibraryData.FavouriteChords.Union(guest.ChordLibraryData.FavouriteChords)],
            },
            ContentVisits = Join(merged.ContentVisits, guest.ContentVisits),
            EarTrainingProgress = merged.EarTrainingProgress with
            {
                Level = Math.Max(merged.EarTrainingProgress.Level, guest.EarTrainingProgress.Level),
                Progress = Join(merged.EarTrainingProgress.Progress, guest.EarTrainingProgress.Progress),
                Flashcards = Join(
                    merged.EarTrainingProgress.Flashcards, guest.EarTrainingProgress.Flashcards,
                    static (own, guests) => own.Repetitions < guests.Repetitions),
            },
            DailyChallengeData = Join(merged.DailyChallengeData, guest.DailyChallengeData),
            // Merged result by result, since the account's would otherwise replace the guest's.
            ChordHistory = guest.ChordHistory.HistoryDatapoints.Aggregate(
                account.ChordHistory, static (history, played) => history.With(played)),
        };
    }

    /// <summary>Adds the guest's chests of today. <see cref="DailyChallengeData.WithOneObjectivePerTier"/> has to be
    /// called afterwards, and keeps one of each tier. If the account's are of an earlier day, only full ones that
    /// weren't opened stay.</summary>
    private static DailyChallengeData Join(DailyChallengeData account, DailyChallengeData guest)
    {
        if (guest.ShouldGenerateNew)
            return account;
        if (!account.IsExpired)
            return account.WithObjectives([.. account.Objectives, .. guest.Objectives]);
        var unopened = account.Objectives.Where(static chest => chest is { IsCompleted: true, IsClaimed: false });
        return account.WithNewChallenge(guest.ChallengeDate, [.. unopened, .. guest.Objectives]);
    }

    /// <summary>Keeps the stars that either has claimed. The XP are computed from the events later.</summary>
    private static CategoryLevelData Join(CategoryLevelData account, CategoryLevelData guest) =>
        CategoryLevelData.Categories.Aggregate(account, (all, category) => all.With(category, all[category] with
        {
            Claimed = Math.Max(all[category].Claimed, guest[category].Claimed),
        }));

    private static ContentVisitData Join(ContentVisitData account, ContentVisitData guest)
    {
        var joined = account with
        {
            ContentVisitState = Join(
                account.ContentVisitState, guest.ContentVisitState, static (own, guests) => own < guests),
            CollectionsCompleted = Join(account.CollectionsCompleted, guest.CollectionsCompleted),
            // The module that is further on.
            CollectionModuleSelected = Join(
                account.CollectionModuleSelected, guest.CollectionModuleSelected,
                static (own, guests) => own < guests),
        };
        foreach (var module in guest.CollectionLessonsCompleted.Keys)
        {
            joined = guest.GetCompletedLessons(module).Aggregate(
                joined, (visits, lesson) => visits.WithCollectionLessonCompleted(module, lesson));
        }

        return joined;
    }

    /// <summary>Adds the guest's entries that the account doesn't have.</summary>
    /// <param name="isReplaced">Whether a guest's entry, the second argument, replaces the account's own.</param>
    private static IAssocable<string, T> Join<T>(
        IAssocable<string, T> account, IAssocable<string, T> guest, Func<T, T, bool>? isReplaced = null) =>
        guest.Aggregate(account, (all, entry) =>
            all.TryGetValue(entry.Key, out var own) && isReplaced?.Invoke(own, entry.Value) != true
                ? all : all.Assoc(entry.Key, entry.Value));
}
