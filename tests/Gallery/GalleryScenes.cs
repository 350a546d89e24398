namespace Gallery;

public static class GalleryScenes
{
    public static readonly IReadOnlyList<GalleryScene> All =
    [
        new("home", HomeScene.Build),
    ];
}
