using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Ostra.Cloud.Firebase;

namespace Tamsil.MVP;

/// <summary>Sets up the cloud and the services of a separate scene, but not the workflows that the server runs for
/// learners.</summary>
public abstract class PrototypeCore : Behaviour, IFirebaseConfiguration, IServicePlugin
{
    /// <summary>The cloud. If none is given, the game opens its own.</summary>
    public Cloud Cloud { get => field ??= Stage.GetState<State>().Open(CloudLocation, EnablePersistence); init; }

    /// <summary>The location of the game's own cloud: the URL of a server, or a file in the player's data
    /// folder.</summary>
    public string CloudLocation { get; init; } = "game.db";

    public string Url => Cloud.Database.Root.Url;

    public string WorkflowUrl => Cloud.Workflows.Root.Url;

    public bool EnablePersistence { get; init; } = true;

    /// <summary>The first part of all paths in the database.</summary>
    public string SchemaVersion => "v1";

    public string SchedulerPath => "queue-v1";

    /// <summary>False, since accounts are only created on request.</summary>
    public bool AutomaticAnonymousLogin => false;

    public bool AutomaticAnonymousSignup => false;

    public void Initialize() => ServiceManager.OverrideRecipe(new Func<IFirebaseConfiguration>(() => this));

    protected override void AttachedStep()
    {
        Object.GetOrAdd<EngineFirst>();
        Object.GetOrAdd<EngineLast>();
    }

    protected void AddServices(StagingConfiguration staging)
    {
        NetworkResource.CreateClient = timeout => Cloud.Web.CreateClient(timeout);
        new FirebaseService(Cloud) { WorkflowMode = WorkflowServiceMode.DummyWorkflows }.Initialize();
        Initialize();
        ServiceManager.AddRecipe(static () => new DeveloperConfiguration());
        ServiceManager.OverrideRecipe(() => (IStagingConfiguration)staging);
    }

    protected static void StartServices()
    {
        ServiceManager.Initialize();
        Analytics.Track("begin_session");
    }

    /// <summary>The game's own cloud. It exists as long as the services, even if the scene is opened several
    /// times.</summary>
    private sealed class State : IDisposable
    {
        private Cloud? _cloud;
        private DirectoryInfo? _temporaryFolder;

        public Cloud Open(string location, bool persists)
        {
            if (_cloud is not null)
                return _cloud;
            var folder = persists ? Stage.Running.Host.Folders.Data
                : (_temporaryFolder = Directory.CreateTempSubdirectory("game")).FullName;
            return _cloud = new(new(location.Contains("://") ? location : Path.Combine(folder, location), folder)
            {
                EnablePersistence = persists,
            });
        }

        public void Dispose()
        {
            _cloud?.Dispose();
            _temporaryFolder?.Delete(recursive: true);
        }
    }
}
