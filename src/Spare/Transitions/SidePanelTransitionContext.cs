namespace Spare;

/// <summary>The objects that a side panel and the main panel share.</summary>
public sealed class SidePanelTransitionContext : BasicBehaviour
{
    /// <summary>The container of the main panel, which is moved.</summary>
    public required SceneObject Container { get; init; }

    /// <summary>Shows the visible strip of a page that was moved aside.</summary>
    public required RawImage StripImage { get; init; }

    /// <summary>The parent of the image.</summary>
    public required SceneObject Wrapper { get; init; }

    /// <summary>The page that is shown in the strip.</summary>
    public View? StripView { get; set; }

    public void ShowStrip(View view, Texture? picture, Vector2 position, float scale)
    {
        StripView = view;
        StripImage.Texture = picture;
        Wrapper.Active = picture is not null;
        Wrapper.Rect.Position = position;
        Wrapper.Rect.Scale = new(scale);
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
