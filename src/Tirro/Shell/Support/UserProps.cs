using Orvo.Core.Immutable;
using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Shell;

/// <summary>The learner's answers about themselves. Stored in the profile and reported to analytics.</summary>
public static class UserProps
{
    /// <summary>"True" if the learner wants to see songs with many extended chords first.</summary>
    public const string PrefersExtendedChords = "prefer_extended_chords";

    public static void SetUserProperty(string key, string value)
    {
        Analytics.SetProperty(key, value);
        CoreModelLocator.CoreModel.CursorProfileData().CursorUserProps().Swap(props => props.Assoc(key, value));
    }

    public static bool TryGetUserProperty(string key, out string? value) =>
        CoreModelLocator.CoreModel.Value.ProfileData.UserProps.TryGetValue(key, out value);

    /// <summary>Returns an observable of the learner's answer, which is null if there is none. The answer can be set
    /// here, too, but isn't reported to analytics.</summary>
    public static IMutableObservable<string?> Observe(string key) =>
        CoreModelLocator.CoreModel.CursorProfileData().CursorUserProps().Cursor(key).CursorGetSet(
            static property => property?.Value, static (_, value) => value is null ? null : new Ref<string>(value));
}
