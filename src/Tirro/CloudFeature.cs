using Orvo.Remoting.Analytics;
using Tirro.Shell;

namespace Ostra.Cloud.Firebase;

/// <summary>Registers the services of the cloud: account and profile, remote configuration, messages and
/// analytics.</summary>
internal static class CloudFeature
{
    public static Feature Create(global::Backend.Cloud cloud) => new()
    {
        RegisterServices = () =>
        {
            LogAnalytics.Initialize();
            new FirebaseService(cloud).Initialize();
        },
    };
}
