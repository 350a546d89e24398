using Modules.CloudWorkflows;
using Modules.Geo;
using Modules.Init;
using Orvo.Remoting.Analytics;

namespace Tirro.Shell;

using Orvo.Core;

/// <summary>Whether the learner wants to get news by e-mail. It is kept as the address to which they are
/// sent.</summary>
internal static class EmailConsent
{
    public static async Task Store(bool isGiven, string url)
    {
        var (user, attributes) = await ServiceManager.ResolveFor<EmailOptinToggle>()
            .Async<IAuthenticatedUser, IMutableObservable<UserAttributes>>();
        attributes.Cursoremail().Swap(_ => isGiven ? user.Value?.Email : null);
        Analytics.Track(new EmailOptinToggle.EmailPermissionEvent { Value = isGiven, Url = url });
    }

    /// <summary>In some countries the switch may be on before anybody has touched it.</summary>
    public static bool IsPreticked(IReadOnlyList<string> countries) =>
        Geo.LastResolvedCountry is { } country && countries.Contains(country);
}
