using Modules.Init;
using Orvo.Remoting;

namespace Tirro.Shell;

/// <summary>Asks the remote configuration which tutorials may run.</summary>
public sealed class TutorialOverlays : SingletonBehaviour<TutorialOverlays>
{
    private const string Prefix = "t3_tutorial_overlays";

    private IRemoteConfig? _remoteConfig;

    /// <summary>Whether a tutorial may run. The first list that contains it decides; without one it may not.</summary>
    public static bool IsTutorialAllowed(string tutorialKey) => Instance?._remoteConfig is { } config
        && config.GetKeysByPrefix(Prefix).Select(key => JsonNode.Parse(config.GetString(key)))
            .FirstOrDefault(list => list.Has(tutorialKey)) is { } named
        && named[tutorialKey].AsBool;

    protected override void OnAwake() =>
        ServiceManager.DependOn<IRemoteConfig>(typeof(TutorialOverlays)).Then(config => _remoteConfig = config);
}
