using Backend;
using Modules.Init;
using Orvo.Remoting;
using Tirro;
using Tirro.Shell;

namespace Gallery;

/// <summary>The application on its first page, for a learner who has just begun.</summary>
public static class HomeScene
{
    public static SceneObject Build() => Services.Of("home", static () =>
    {
        var (configuration, features) = Stage.Of<Application>().Begin();
        return MainScene.Build(configuration, features).With(Startup.BuildSystem());
    });

    /// <summary>Lasts as long as the services, however often the scene is opened.</summary>
    private sealed class Application : IDisposable
    {
        private readonly Configuration _configuration = Deployment.Load();
        private Cloud? _cloud;
        private IReadOnlyList<Feature> _features = [];

        public (Configuration Configuration, IReadOnlyList<Feature> Features) Begin()
        {
            if (_cloud is null)
            {
                var folders = Stage.Running.Host.Folders;
                Cloud cloud = _cloud = new(new(Path.Combine(folders.Data, "cloud.db"), folders.Data)
                {
                    ContentFolder = folders.Content,
                });
                // Nobody is welcomed with questions.
                Task.Run(() => cloud.Configuration.PublishAsync("t3_template_onboarding_rc", "")).Wait();
                NetworkResource.CreateClient = timeout => cloud.Web.CreateClient(timeout);
                _features = Features.All(cloud, _configuration);
                foreach (var feature in _features)
                    feature.AddServices?.Invoke();
                _configuration.Initialize();
                ServiceManager.Initialize();
            }

            return (_configuration, _features);
        }

        public void Dispose() => _cloud?.Dispose();
    }
}
