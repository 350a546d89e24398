using Orvo.Remoting;

namespace Orvo.UI.Visual;

/// <summary>Loads a text once, from the web or from the remote configuration ("rcfg://KEY"), and passes it to another
/// component.</summary>
public sealed class RemoteConfigString : Component
{
    public string Url { get; set; } = "";

    /// <summary>The component whose property gets the text.</summary>
    public Component? TargetComponent { get; set; }

    public string TargetField { get; set; } = "";

    /// <summary>Raised with the text, but not if loading has failed.</summary>
    public EngineEventWithString OnConfigurationComplete { get; init; } = [];

    protected override void WakeStep() => NetworkResource.DownloadText(Url).Then(text =>
    {
        if (Exists && (TargetComponent is not { Exists: true } target || Write(target, text)))
            OnConfigurationComplete.Raise(text);
    });

    private bool Write(Component target, string text)
    {
        if (target.GetType().GetProperty(TargetField) is not { SetMethod.IsPublic: true } property)
        {
            Log.Warning($"{TargetField} not found in {target.GetType().Name}");
            return false;
        }

        property.SetValue(target, text);
        return true;
    }
}
