using Backend;
using Modules.Init;
using Ostra.Cloud.Firebase;

namespace Support;

/// <summary>Several devices with the same cloud. Services run on the device that was started last.</summary>
public abstract class LaunchedDevicesTest : StageTest
{
    private readonly List<Cloud> _devices = [];

    protected override void End()
    {
        foreach (var device in _devices)
            device.Dispose();
    }

    protected Cloud Device(string name)
    {
        var folder = Directory.CreateDirectory(Path.Combine(Host.Folders.Data, name)).FullName;
        _devices.Add(new(new CloudOptions(Path.Combine(Host.Folders.Data, "cloud.db"), folder) { Time = Host.Time }));
        return _devices[^1];
    }

    /// <summary>Starts the services of a device like a new process.</summary>
    protected IUserIdentity? Launch(Cloud cloud, bool signsIn = true)
    {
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
