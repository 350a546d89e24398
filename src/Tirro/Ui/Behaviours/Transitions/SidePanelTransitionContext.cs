namespace Tirro.Shell;

/// What a side panel and the main panel have in common.
public sealed class SidePanelTransitionContext : BasicBehaviour
{
    /// Holds the main panel, and is what moves.
    public required SceneObject Container { get; init; }

    /// Shows what stays of a page that has gone aside.
    public required RawImage StripImage { get; init; }

    /// Around the image.
    public required SceneObject Wrapper { get; init; }

    /// The page that the strip shows.
    public View? StripView { get; set; }

    public void ShowStrip(View view, Texture? picture, Vector2 place, float scale)
    {
        StripView = view;
        StripImage.Texture = picture;
        Wrapper.Active = picture is not null;
        (Wrapper.Rect.Position, Wrapper.Rect.Scale) = (place, new(scale));
    }

    public void ReleaseStrip()
    {
        StripView = null;
        if (StripImage.Texture is not { } picture)
            return;
        StripImage.Texture = null;
        Wrapper.Active = false;
        picture.Destroy();
    }

    protected override void DestroyStep() => StripImage.Texture?.Destroy();
}
