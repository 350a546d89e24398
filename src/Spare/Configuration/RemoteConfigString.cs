using Orvo.Remoting;

namespace Orvo.UI.Visual;

/// <summary>Loads a text once, from the web or from the remote configuration ("rcfg://KEY"), and passes it to another
/// component.</summary>
public sealed class RemoteConfigString : Component
{
    public string Url { get; set; } = "";

    /// <summary>The component that gets the text, or null if only the event is needed.</summary>
    public Component? TargetComponent { get; set; }

    /// <summary>The name of the component's property that is set to the text.</summary>
    public string TargetField { get; set; } = "";

    /// <summary>Raised with the text, but not if loading has failed.</summary>
    public EngineEventWithString OnConfigurationComplete { get; init; } = [];

    protected override void WakeStep() => NetworkResource.DownloadText(Url).Then(text =>
    {
        if (Exists && (TargetComponent is not { Exists: true } target || SetTargetProperty(target, text)))
            OnConfigurationComplete.Raise(text);
    });

    private bool SetTargetProperty(Component target, string text)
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
