using Modules.Init;
using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>Which screens may explain themselves, as the remote configuration says.</summary>
public sealed class TutorialOverlays : SingletonBehaviour<TutorialOverlays>
{
    private const string Prefix = "t3_tutorial_overlays";

    private IRemoteConfig? _remoteConfig;

    /// <summary>The first list that names the tutorial decides. One that nobody names does not run.</summary>
    public static bool IsTutorialAllowed(string tutorialKey) => Instance?._remoteConfig is { } config
        && config.GetKeysByPrefix(Prefix).Select(key => JsonNode.Parse(config.GetString(key)))
            .FirstOrDefault(list => list.Has(tutorialKey)) is { } named
        && named[tutorialKey].AsBool;

    protected override void OnAwake() =>
        ServiceManager.DependOn<IRemoteConfig>(typeof(TutorialOverlays)).Then(config => _remoteConfig = config);
}
