namespace Gallery;

/// Something to look at and to try: its name in the list, and what it shows.
public sealed record GalleryScene(string Name, Func<SceneObject> Build)
{
    /// Has come to a state by itself that a copy would not have.
    public bool HasHistory { get; init; }
}
