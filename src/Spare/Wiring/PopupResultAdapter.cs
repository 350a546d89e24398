namespace Orvo.UI;

/// <summary>Tells what each popup ended with.</summary>
public sealed class PopupResultAdapter : Component
{
    /// <summary>The object in a popup that knows the popup's name.</summary>
    public string PopupIdObjectName { get; init; } = "";

    public EngineEventWithString OnPopupResult { get; } = new();

    public EngineEventWithStringPair OnPopupIdAndResult { get; } = new();

    public void OnPopupDismissed(SceneObject popup)
    {
        if (popup.GetBelow<IDismissible>(withInactive: true) is not { } dismissible)
            return;
        var id = popup.GetAllBelow<IStringGenerator>(withInactive: true)
            .FirstOrDefault(g => g is Component c && c.Object.Name == PopupIdObjectName)?.Value ?? popup.Name;
        var result = dismissible.Resolved ? dismissible.Dismissed.Value : null;
        OnPopupResult.Raise(result);
        OnPopupIdAndResult.Raise(result ?? "", id);
    }
}
