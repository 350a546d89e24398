using Backend;
using Modules.Init;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;
using Orvo.Usage;
using Ostra.Cloud.Firebase;
using Tirro.Shell;
using Tirro.Splash;

namespace Tirro;

/// <summary>Starts the application on an engine and a cloud.</summary>
public static class Startup
{
    private const int SplashIndex = 0;
    private const int MainIndex = 1;

    /// <summary>Opens the cloud and starts loading the learner's profile. Runs on another thread while the window
    /// opens, which takes as long.</summary>
    public static Cloud OpenCloud(CloudOptions options)
    {
        Task.Run(WarmUpRecords).LogErrors();
        Cloud cloud = new(options);
        FirebaseService.PrefetchProfile(cloud, Deployment.StoragePath, ProfileSync.HistoryCollections);
        return cloud;
    }

    /// <summary>Shows the splash screen, and starts the application. Meant for hosts without a window, which have no
    /// reason to show the splash screen earlier.</summary>
    public static void Begin(Stage stage, Cloud cloud)
    {
        var splash = SplashScene.Build(stage.Host.Folders.DeviceId);
        ShowSplash(stage, splash);
        PrepareStage(stage);
        Begin(stage, cloud, splash);
    }

    /// <summary>Shows the splash screen from the next frame on. It stays until the application has started.</summary>
    public static void ShowSplash(Stage stage, SplashVariantConfig splash)
    {
        stage.Scenes.Register(SplashIndex, "Splash", () => splash.SplashScreen.Object);
        stage.Scenes.Open(SplashIndex);
    }

    /// <summary>Prepares the stage. This part needs no cloud, which may still be opening.</summary>
    public static void PrepareStage(Stage stage)
    {
        // Creating stack traces takes longer than writing the messages.
        LogOutput.SetStackTraces(LogLevel.Message, on: false);
        // Read the preferences now, so that the start fails if they can't be read.
        _ = stage.Preferences;
        EngineMainThread.Initialize();
        EngineThread.Begin();
        stage.OpenWebMedia = static async url => await NetworkResource.StreamBytes(url);
        stage.Scenes.Persistent.Add(BuildSystem());
    }

    /// <summary>Sets up the services and the main scene, which the splash screen then loads.</summary>
    /// <param name="restartOffline">Restarts the program without the server if that doesn't answer; null if it can't
    /// be restarted.</param>
    public static void Begin(Stage stage, Cloud cloud, SplashVariantConfig splash, Action? restartOffline = null)
    {
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        // Records for a server wait until the learner's country is known.
        cloud.Recorder.IsEnabled = !cloud.IsServer;
        // The usual texts speak of a connection, which a local cloud doesn't have.
        if (!cloud.IsServer)
        {
            splash = splash with
            {
                StatusTextFormat = "Getting ready ({0})...",
                ErrorMessage = "Tirro could not begin.",
            };
        }

        SetupDirectLogging(cloud);
        cloud.HasGuest = GuestProgress.HasGuest(stage.Preferences);
        var configuration = Deployment.Load();
        var features = Features.All(cloud, configuration);
        stage.Scenes.Register(MainIndex, "Main", () => MainScene.Build(configuration, features));
        splash.SplashScreen.Object.Add(new TirroSplashController
        {
            AppConfig = configuration, SceneIdToLoad = MainIndex, ExtraRecipes = AddServices,
            CanBeginOffline = cloud.CanStartOfflineAsync, Splash = splash,
        });
        if (cloud.IsServer && restartOffline is not null)
        {
            splash.SplashScreen.Object.Add(
                new MissingServerNotice
                {
                    Splash = splash, Reason = DescribeFailure, StartWithoutServer = restartOffline,
                });
        }

        string? DescribeFailure() => cloud.ConnectionError switch
        {
            // The server lets new learners in one by one if a device creates thousands of accounts.
            null when cloud is { IsConnected: true, Accounts.CurrentUser: null } =>
                "The server is busy: many are starting there at once.\nYour turn comes in a minute or so.",
            null => null,
            var error when cloud.Outdated.IsCompleted && cloud.Outdated.Result == error => error,
            var error => $"The server can't be reached.\n{error}",
        };

        void AddServices()
        {
            foreach (var feature in features)
                feature.RegisterServices?.Invoke();
        }
    }

    /// <summary>Converts records to JSON and back once, since the first conversion of each type is slow, and the main
    /// thread would wait for it.</summary>
    private static void WarmUpRecords()
    {
        object[] records = [new UserIdentityConnector.PrivateUserIdentity(), new SessionDescriptor()];
        foreach (var record in records)
            JsonRecord.FromJson(JsonRecord.ToJson(record), record.GetType());
    }

    /// <summary>Sends events directly to the cloud while the services aren't registered yet.</summary>
    private static void SetupDirectLogging(Cloud cloud) => AnalyticsEvent.DirectLogging =
        (name, parameters) => FirebaseAnalytics.LogEventDirectly(cloud.Recorder, name, parameters);

    /// <summary>Builds the objects that stay when scenes change.</summary>
    internal static SceneObject BuildSystem() => new("System")
    {
        new EngineFirst(), new EngineLast(), new FpsTracker(), new AppPerformance(), new PerformanceTracker(),
        new DeviceManager(),
    };
}
