/*
 * Lets a test run several devices against one cloud, one launched at a time. AddDevice creates a
 * device, Launch restarts the services on it and returns its user, and the Wait overloads run the
 * host until a result is there. CleanUp disposes the devices that were added.
 */
using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Support;

/// <summary>Tests several devices on one cloud. The services run on the device that was launched last.</summary>
public abstract class LaunchedDevicesTest : StageTest
{
    private readonly List<Cloud> _devices = [];

    protected override void CleanUp()
    {
        foreach (var device in _devices)
            device.Dispose();
    }

    protected Cloud AddDevice(string name)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Host.Folders.Data, name)).FullName;
        // Devices share cloud.db and the host's time but have a folder of their own, so a name
        // used twice in a test would share local data.
        _devices.Add(new(new CloudOptions(Path.Combine(Host.Folders.Data, "cloud.db"), folder) { Time = Host.Time }));
        return _devices[^1];
    }

    /// <summary>Starts the services on this device, as a new process would.</summary>
    protected IUserIdentity? Launch(Cloud cloud, bool signsIn = true)
    {
        // Clears what the previous launch left before the recipe and the cloud service are set up,
        // which in turn must precede ServiceManager.Initialize.
        Host.Stage.ClearStates();
        ServiceManager.AddRecipe(new Func<IAppIdentityConfiguration>(
            static () => new AppIdentityConfiguration("", "", "apps/t", "", "")));
        new FirebaseService(cloud)
        {
            AutomaticAnonymousLogin = signsIn, AutomaticAnonymousSignup = signsIn,
            WorkflowMode = WorkflowServiceMode.None,
        }.Initialize();
        ServiceManager.Initialize();
        return Wait(ServiceManager.Get<IAuthenticatedUser>()).Value;
    }

    protected T Wait<T>(Promise<T> promise)
    {
        Host.WaitUntil(() => !promise.IsPending);
        return promise.Value;
    }

    protected T Wait<T>(Task<T> task) => Host.Wait(task);

    protected void Wait(Task task) => Host.Wait(task);
}
