using Backend;
using Modules.Init;
using Orvo.Remoting;

namespace Support;

/// <summary>A stage with its own cloud, which also answers all HTTP requests.</summary>
public abstract class CloudTest : StageTest
{
    static CloudTest() => Secrets.Iterations = 1000;

    /// <summary>The key of the onboarding's template in the remote configuration.</summary>
    protected const string WelcomeKey = "t3_template_onboarding_rc";

    protected CloudTest()
    {
        Host.IsAwaited = static () =>
            NetworkResource.RequestedDownloads.Value > NetworkResource.CompletedDownloads.Value
            || ServiceManager.RequestedServices.Value > ServiceManager.CompletedServices.Value;
        var folder = Host.Folders.Data;
        Cloud = new Cloud(new(Path.Combine(folder, "cloud.db"), folder) { ContentFolder = Host.Folders.Content });
        NetworkResource.CreateClient = timeout => Cloud.Web.CreateClient(timeout);
        // Whoever tests the onboarding publishes its template.
        Wait(Cloud.Configuration.PublishAsync(WelcomeKey, ""));
    }

    protected Cloud Cloud { get; }

    /// <summary>Returns the result of a task, or throws its exception.</summary>
    protected T Wait<T>(Task<T> task) => Host.Wait(task);

    protected void Wait(Task task) => Host.Wait(task);

    protected override void End()
    {
        // Whoever awaits what has failed hears of it now: later it would be told to the next test.
        if (Cloud.IsOffline || Cloud.Interceptor is not null)
        {
            Cloud.Interceptor = null;
            Wait(Cloud.SettleAsync());
            Host.Step();
        }

        Host.Stage.Dispose();
        Cloud.Dispose();
    }
}
