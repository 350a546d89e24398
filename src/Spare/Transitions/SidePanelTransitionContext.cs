namespace Tirro.Shell;

/// <summary>What a side panel and the main panel have in common.</summary>
public sealed class SidePanelTransitionContext : BasicBehaviour
{
    /// <summary>Holds the main panel, and is what moves.</summary>
    public required SceneObject Container { get; init; }

    /// <summary>Shows what stays of a page that has gone aside.</summary>
    public required RawImage StripImage { get; init; }

    /// <summary>Around the image.</summary>
    public required SceneObject Wrapper { get; init; }

    /// <summary>The page that the strip shows.</summary>
    public View? StripView { get; set; }

    public void ShowStrip(View view, Texture? picture, Vector2 place, float scale)
    {
        StripView = view;
        StripImage.Texture = picture;
        Wrapper.Active = picture is not null;
        Wrapper.Rect.Position = place;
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
