/*
 * Translates events of the ProgressionManager into typed analytics events. Subscribe attaches four
 * handlers to the manager; from then on each raise builds one event object and passes it to
 * Analytics.Track. The event classes hold only the fields to be sent, and no state is kept between
 * events.
 */
using Orvo.Remoting.Analytics;

namespace Tirro.Levels;

/// <summary>Reports XP that the learner has gained, as the value.</summary>
internal sealed class ProgressionXpGainedEvent : ITypedEvent
{
    public string? Category;
    public string? Subtype;
    public string? Value;
}

/// <summary>Reports claimed stars: the category as the subtype, and its level as the value.</summary>
internal sealed class UkelevelClaimedEvent : ITypedEvent
{
    public string? Subtype;
    public string? Value;
}

internal sealed class ProgressionFullScreenToastsToggledEvent : ITypedEvent
{
    public bool Value;
}

internal sealed class ProgressionTrackingToggledEvent : ITypedEvent
{
    public bool Value;
}

internal sealed class DiplomaClaimedEvent : ITypedEvent
{
    public string? Value;
}

internal sealed class DiplomaDownloadedEvent : ITypedEvent
{
    public string? Value;
}

internal sealed class DiplomaCheckboxesFilledEvent : ITypedEvent
{
    public string? Value;
}

internal static class ProgressionAnalytics
{
    /// <summary>
    /// Call it once for each manager, since nothing here detaches the handlers or checks whether
    /// they are attached.
    /// </summary>
    public static void Subscribe(ProgressionManager levels)
    {
        levels.OnProgressionXpGained.AddListener(OnProgressionXpGained);
        levels.OnUkelevelClaimed.AddListener(OnUkeLevelClaimed);
        levels.OnToggleFullScreenPopups.AddListener(OnProgressionFullScreenToastsToggled);
        levels.OnToggleProgressTracking.AddListener(OnProgressionTrackingToggled);
    }

    /// <summary>Reports gained XP. The source is the category and the kind of activity, such as
    /// "Chords,ChordPractice".</summary>
    public static void OnProgressionXpGained(string source, string xp)
    {
        // The source needs a comma, or names[1] throws: "Chords,ChordPractice" gives the Category
        // "Chords" and the Subtype "ChordPractice". GainProgress builds it in this form.
        var names = source.Split(',');
        Analytics.Track(new ProgressionXpGainedEvent { Category = names[0], Subtype = names[1], Value = xp });
    }

    /// <summary>
    /// ClaimCategoryLevels passes the level reached, not the number of stars just claimed: with 3
    /// levels claimed and 5 reached, the value is "5".
    /// </summary>
    public static void OnUkeLevelClaimed(string category, string stars) =>
        Analytics.Track(new UkelevelClaimedEvent { Subtype = category, Value = stars });

    public static void OnProgressionFullScreenToastsToggled(bool isOn) =>
        Analytics.Track(new ProgressionFullScreenToastsToggledEvent { Value = isOn });

    public static void OnProgressionTrackingToggled(bool isOn) =>
        Analytics.Track(new ProgressionTrackingToggledEvent { Value = isOn });

    /// <summary>
    /// Subscribe attaches neither this handler nor the two below, so they report only when called
    /// directly.
    /// </summary>
    public static void OnDiplomaClaimed(string diploma) => Analytics.Track(new DiplomaClaimedEvent { Value = diploma });

    public static void OnDiplomaDownloaded(string diploma) =>
        Analytics.Track(new DiplomaDownloadedEvent { Value = diploma });

    public static void OnDiplomaCheckboxesFilled(string diploma) =>
        Analytics.Track(new DiplomaCheckboxesFilledEvent { Value = diploma });
}
