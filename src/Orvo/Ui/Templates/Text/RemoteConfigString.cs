using Orvo.Remoting;

namespace Orvo.UI.Visual;

/// Fetches a text once, from the web or from the remote configuration ("rcfg://KEY"), for whoever shows it.
public sealed class RemoteConfigString : Component
{
    public string Url { get; set; } = "";

    /// Not without the text.
    public EngineEventWithString OnConfigurationComplete { get; init; } = [];

    protected override void WakeStep() => NetworkResource.DownloadText(Url).Then(text =>
    {
        if (Exists)
            OnConfigurationComplete.Raise(text);
    });
}
