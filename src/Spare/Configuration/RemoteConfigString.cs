using Orvo.Remoting;

namespace Orvo.UI.Visual;

/// <summary>Fetches a text once, from the web or from the remote configuration ("rcfg://KEY"), for whoever shows
/// it.</summary>
public sealed class RemoteConfigString : Component
{
    public string Url { get; set; } = "";

    /// <summary>Gets the text, in the property that the name tells.</summary>
    public Component? TargetComponent { get; set; }

    public string TargetField { get; set; } = "";

    /// <summary>Not without the text.</summary>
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
