using Modules.CloudWorkflows;
using Modules.Geo;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

/// <summary>Stores whether the learner wants news by e-mail. If so, their profile has the e-mail address for it, and
/// otherwise null.</summary>
internal static class EmailConsent
{
    /// <summary>Stores the learner's choice, and reports it.</summary>
    /// <param name="url">The page on which they have made it.</param>
    public static async Task Store(bool isGiven, string url)
    {
        var (user, attributes) = await ServiceManager.ResolveFor<EmailOptinToggle>()
            .Async<IAuthenticatedUser, IMutableObservable<UserAttributes>>();
        attributes.Cursoremail().Swap(_ => isGiven ? user.Value?.Email : null);
        Analytics.Track(new EmailOptinToggle.EmailPermissionEvent { Value = isGiven, Url = url });
    }

    /// <summary>Whether the switch may be on before the learner has touched it, which some countries allow.</summary>
    public static bool IsPreticked(IReadOnlyList<string> countries) =>
        Geo.LastResolvedCountry is { } country && countries.Contains(country);
}
