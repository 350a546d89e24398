using Backend;
using Modules.Init;
using Orvo.Remoting;

namespace Support;

/// <summary>Tests the application with a cloud of its own, which answers all requests to the network.</summary>
public abstract class CloudTest : StageTest
{
    static CloudTest() => Secrets.Iterations = 1000;

    /// <summary>The configuration key of the template that welcomes a new learner.</summary>
    protected const string WelcomeKey = "t3_template_onboarding_rc";

    protected CloudTest()
    {
        Host.HasPendingWork = () =>
            NetworkResource.RequestedDownloads.Value > NetworkResource.CompletedDownloads.Value
            || ServiceManager.RequestedServices.Value > ServiceManager.CompletedServices.Value
            || Host.Stage.OpeningMediaCount > 0;
        var folder = Host.Folders.Data;
        Cloud = new Cloud(new(Path.Combine(folder, "cloud.db"), folder) { ContentFolder = Host.Folders.Content });
        NetworkResource.CreateClient = timeout => Cloud.Web.CreateClient(timeout);
        // Tests of the onboarding publish its template themselves.
        Wait(Cloud.Configuration.PublishAsync(WelcomeKey, ""));
    }

    protected Cloud Cloud { get; }

    /// <summary>Runs frames until the task has completed, and returns its result or throws its exception.</summary>
    protected T Wait<T>(Task<T> task) => Host.Wait(task);

    protected void Wait(Task task) => Host.Wait(task);

    protected override void CleanUp()
    {
        // Let pending calls fail now. Later their errors would be counted against the next test.
        if (Cloud.SimulatesOffline || Cloud.Interceptor is not null)
        {
            Cloud.Interceptor = null;
            Wait(Cloud.SettleAsync());
            Host.Step();
        }

        Host.Stage.Dispose();
        // The cloud closes its file only if it is done within two seconds, and Windows deletes no open file.
        Cloud.SettleAsync().Wait();
        Cloud.Dispose();
    }
}
