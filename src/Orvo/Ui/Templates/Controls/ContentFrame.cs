namespace Orvo.UI.Visual;

/// <summary>Marks where the content of a popup goes in its frame.</summary>
public sealed class ContentFrame : BasicBehaviour
{
    public SceneObject? PhoneRoot { get; set; }

    public SceneObject? TabletRoot { get; set; }

    public SceneObject? ContentRoot => LayoutManager.IsTabletLandscapeAny ? TabletRoot : PhoneRoot;
}
