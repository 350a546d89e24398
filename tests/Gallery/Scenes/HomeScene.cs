using Backend;
using Modules.Init;
using Orvo.Remoting;
using Tirro;

namespace Gallery;

/// <summary>The application with its home page, for a new learner.</summary>
public static class HomeScene
{
    public static SceneObject Build() => Services.Of("home", BuildApplication, isOnce: true);

    private static SceneObject BuildApplication()
    {
        var cloud = Stage.GetState<OwnCloud>().Cloud;
        NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
        var configuration = Deployment.Load();
        var features = Features.All(cloud, configuration);
        foreach (var feature in features)
            feature.RegisterServices?.Invoke();
        configuration.Initialize();
        ServiceManager.Initialize();
        return MainScene.Build(configuration, features).With(Startup.BuildSystem());
    }

    /// <summary>The cloud of this scene, which lasts as long as the services.</summary>
    private sealed class OwnCloud : IDisposable
    {
        public OwnCloud()
        {
            var folders = Stage.Running.Host.Folders;
            Cloud = new(new(Path.Combine(folders.Data, "cloud.db"), folders.Data) { ContentFolder = folders.Content });
            // Disables the onboarding.
            Task.Run(() => Cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "")).Wait();
        }

        public Cloud Cloud { get; }

        public void Dispose() => Cloud.Dispose();
    }
}
