using Orvo.Remoting.Analytics;
using Tirro.Shell;

namespace Ostra.Cloud.Firebase;

/// <summary>The learner's account and profile, the remote configuration, messages and reports.</summary>
internal static class CloudFeature
{
    public static Feature Of(global::Backend.Cloud cloud) => new()
    {
        AddServices = () =>
        {
            LogAnalytics.Initialize();
            new FirebaseService(cloud).Initialize();
        },
    };
}
