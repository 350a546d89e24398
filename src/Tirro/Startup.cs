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

/// <summary>Joins the engine, the cloud and the application.</summary>
public static class Startup
{
    private const int SplashIndex = 0;
    private const int MainIndex = 1;

    /// <summary>Beside the window, which takes as long. The learner's progress is on its way then.</summary>
    public static Cloud OpenCloud(CloudOptions options)
    {
        Task.Run(WarmUpRecords).LogErrors();
        Cloud cloud = new(options);
        FirebaseService.PrefetchProfile(cloud, Deployment.StoragePath, ProfileSync.Years);
        return cloud;
    }

    public static void Begin(Stage stage, Cloud cloud)
    {
        var splash = SplashScene.Build(stage.Host.Folders.DeviceId);
        ShowSplash(stage, splash);
        Prepare(stage);
        Begin(stage, cloud, splash);
    }

    /// <summary>The first picture, from the next frame on. It stands while everything else begins.</summary>
    public static void ShowSplash(Stage stage, SplashVariantConfig splash)
    {
        stage.Scenes.Register(SplashIndex, "Splash", () => splash.SplashScreen.Object);
        stage.Scenes.Open(SplashIndex);
    }

    /// <summary>What needs no cloud, which may still be on its way.</summary>
    public static void Prepare(Stage stage)
    {
        // They cost more than the lines themselves.
        LogOutput.SetStackTraces(LogLevel.Message, on: false);
        // If this device's own settings can't be read, nothing begins.
        _ = stage.Preferences;
        EngineMainThread.Initialize();
        EngineThread.Begin();
        stage.OpenWebMedia = static async address => await NetworkResource.StreamBytes(address);
        stage.Scenes.Persistent.Add(BuildSystem());
    }

    /// <summary>Everything else that has to be there before the main scene, in this order; then the splash loads
    /// that.</summary>
    /// <param name="goOnAlone">Starts anew without the server, which doesn't answer; none if nobody can.</param>
    public static void Begin(Stage stage, Cloud cloud, SplashVariantConfig splash, Action? goOnAlone = null)
    {
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        // What leaves this computer waits until the learner's country is known.
        cloud.Records.IsAllowed = !cloud.IsServer;
        // Nothing is connected to anything where the cloud is a file.
        if (!cloud.IsServer)
        {
            splash = splash with
            {
                StatusTextFormat = "Getting ready ({0})...",
                ErrorMessage = "Tirro could not begin.",
            };
        }

        SetupDirectLogging(cloud);
        var configuration = Deployment.Load();
        var features = Features.All(cloud, configuration);
        stage.Scenes.Register(MainIndex, "Main", () => MainScene.Build(configuration, features));
        splash.SplashScreen.Object.Add(new TirroSplashController
        {
            AppConfig = configuration, SceneIdToLoad = MainIndex, ExtraRecipes = AddServices,
            CanBeginOffline = cloud.CanStartOfflineAsync, Splash = splash,
        });
        if (cloud.IsServer && goOnAlone is not null)
        {
            splash.SplashScreen.Object.Add(
                new MissingServerNotice { Splash = splash, Reason = WhyAlone, StartWithoutServer = goOnAlone });
        }

        string? WhyAlone() => cloud.ConnectionError is not { } trouble ? null
            : cloud.Outdated.IsCompleted && cloud.Outdated.Result == trouble ? trouble
            : $"The server can't be reached.\n{trouble}";

        void AddServices()
        {
            foreach (var feature in features)
                feature.AddServices?.Invoke();
        }
    }

    /// <summary>The first one of a kind takes longest, and the main thread would wait for it.</summary>
    private static void WarmUpRecords()
    {
        object[] records = [new UserIdentityConnector.PrivateUserIdentity(), new SessionDescriptor()];
        foreach (var record in records)
            JsonRecord.FromJson(JsonRecord.ToJson(record), record.GetType());
    }

    /// <summary>For what happens before the services are there.</summary>
    private static void SetupDirectLogging(Cloud cloud) => AnalyticsEvent.DirectLogging =
        (name, parameters) => FirebaseAnalytics.LogEventDirectly(cloud.Records, name, parameters);

    /// <summary>What outlives every scene.</summary>
    internal static SceneObject BuildSystem() => new("System")
    {
        new EngineFirst(), new EngineLast(), new FpsTracker(), new AppPerformance(), new PerformanceTracker(),
        new DeviceManager(),
    };
}
