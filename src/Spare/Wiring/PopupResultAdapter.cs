namespace Orvo.UI;

/// <summary>Raises an event with the result of each popup.</summary>
public sealed class PopupResultAdapter : Component
{
    /// <summary>The name of the object in a popup that has the popup's id.</summary>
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
        // The result comes first, in spite of the event's name.
        OnPopupIdAndResult.Raise(result ?? "", id);
    }
}
