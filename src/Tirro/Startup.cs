using Backend;
using Modules.Audio.Tuner;
using Modules.CloudWorkflows;
using Modules.Deeplinks;
using Modules.Geo;
using Modules.Init;
using Orvo.Core.User;
using Orvo.Remoting;
using Orvo.Remoting.Analytics;
using Orvo.Templating;
using Orvo.UI;
using Orvo.UI.Visual;
using Orvo.Usage;
using Ostra.Cloud.Firebase;
using Tirro.Model;
using Tirro.Shell;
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
        EngineMainThread.Initialize();
        EngineThread.Begin();
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        stage.OpenWebMedia = static async address => await NetworkResource.StreamBytes(address);
        Modules.Audio.Cairnel.Begin();
        LogAnalytics.Initialize();
        TirroUsageModel.Initialize(
            static () => (
                TirroLogic.Instance
                    ?? throw new InvalidOperationException("The main scene is not there yet.")).Sync.ModelSyncReady,
            static () => CoreModelLocator.CoreModel.CursorUsageData());
        Geo.CreateRecipe();
        LayoutManager.Initialize();
        PopupManager.Initialize();
        TemplateHelper.Initialize();
        PopupManagerHelper.Initialize();
        AnalyticsEvent.DirectLogging = (name, parameters) => cloud.Records.LogEvent(name, parameters);
        stage.Scenes.Lasting.Add(BuildSystem());
        var configuration = Deployment.ConfigurationOf(cloud);
        stage.Scenes.Enlist(SplashIndex, "Splash", () => SplashScene.Build(configuration, MainIndex, AddRecipes));
        stage.Scenes.Enlist(MainIndex, "Main", () => MainScene.Build(configuration));
        stage.Scenes.Open(SplashIndex);
    }

    /// What outlives every scene.
    internal static SceneObject BuildSystem() => new("System")
    {
        new EngineFirst(), new EngineLast(), new FpsTracker(), new AppPerformance(), new DeviceManager(),
    };

    private static void AddRecipes()
    {
        Deeplinks.CreateRecipe();
        UserAttributesNode.CreateRecipe();
        LaunchUrlProvider.CreateRecipe();
        new DeeplinksConfig(CloudHosts.Links, [new(CloudLinks.Scheme)]).CreateRecipe();
    }

    /// Lets go of what still belongs to the process, for the next test.
    internal static void Reset() => RouterSingleton.Reset();
}
