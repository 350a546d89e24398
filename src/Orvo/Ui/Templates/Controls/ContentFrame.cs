namespace Orvo.UI.Visual;

/// <summary>Says where a popup's content goes in its frame.</summary>
public sealed class ContentFrame : BasicBehaviour
{
    public SceneObject? PhoneRoot { get; set; }

    public SceneObject? TabletRoot { get; set; }

    public SceneObject? ContentRoot => LayoutManager.IsTabletLandscapeAny ? TabletRoot : PhoneRoot;
}
