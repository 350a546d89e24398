using Orvo.Core.Immutable;
using Orvo.Remoting.Analytics;
using Tirro.Model;

namespace Tirro.Shell;

/// What the learner has told about themselves, kept in the profile and told to analytics.
public static class UserProps
{
    public static void SetUserProperty(string key, string value)
    {
        Analytics.SetProperty(key, value);
        CoreModelLocator.CoreModel.CursorProfileData().CursorUserProps().Swap(props => props.Assoc(key, value));
    }

    public static bool TryGetUserProperty(string key, out string? value) =>
        CoreModelLocator.CoreModel.Value.ProfileData.UserProps.TryGetValue(key, out value);
}
