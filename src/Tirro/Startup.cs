using Backend;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.UI.Visual;
using Orvo.Usage;
using Tirro.Splash;

namespace Tirro;

/// Joins the engine, the cloud and the application.
public static class Startup
{
    private const int SplashIndex = 0;
    private const int MainIndex = 1;

    /// Everything that has to be there before the first scene, in this order; then the splash.
    public static void Begin(Stage stage, Cloud cloud)
    {
        // If this device's own settings can't be read, nothing begins.
        _ = stage.Preferences;
        EngineMainThread.Initialize();
        EngineThread.Begin();
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        stage.OpenWebMedia = static async address => await NetworkResource.StreamBytes(address);
        // What leaves this computer waits until the learner's country is known.
        cloud.Records.IsAllowed = !cloud.IsServer;
        AnalyticsEvent.DirectLogging = (name, parameters) => cloud.Records.LogEvent(name, parameters);
        stage.Scenes.Lasting.Add(BuildSystem());
        var configuration = Deployment.Load();
        var features = Features.All(cloud, configuration);
        stage.Scenes.Enlist(
            SplashIndex, "Splash",
            () => SplashScene.Build(configuration, MainIndex, AddServices, cloud.CanBeginAloneAsync));
        stage.Scenes.Enlist(MainIndex, "Main", () => MainScene.Build(configuration, features));
        stage.Scenes.Open(SplashIndex);

        void AddServices()
        {
            foreach (var feature in features)
                feature.AddServices?.Invoke();
        }
    }

    /// What outlives every scene.
    internal static SceneObject BuildSystem() => new("System")
    {
        new EngineFirst(), new EngineLast(), new FpsTracker(), new AppPerformance(), new PerformanceTracker(),
        new DeviceManager(),
    };
}
