using Backend;
using Modules.Init;
using Orvo.Remoting;

namespace Support;

/// <summary>A stage with a cloud of its own, which answers everything that is asked of the network.</summary>
public abstract class CloudTest : StageTest
{
    static CloudTest() => Secrets.Iterations = 1000;

    /// <summary>Names what welcomes a new learner.</summary>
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

    /// <summary>What the task ends with, or its failure.</summary>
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
